/*
 * Sends web requests through libcurl without blocking: Send applies the token rule, builds a
 * Transfer and asks it once a frame whether it is done. The transfers hang on one shared multi
 * handle, so whichever flow asks moves the others on too and files their results with them.
 * Answers gather piece by piece in callbacks. There is no lock around the shared handle, so flows
 * that send must run on one thread.
 */
#include "engine/data/http.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <memory>
#include <stdexcept>

namespace Engine::Http {

namespace {

template <class T, void (*End)(T*)>
struct Ender {
  void operator()(T* thing) const { End(thing); }
};
using List = std::unique_ptr<curl_slist, Ender<curl_slist, curl_slist_free_all>>;
using Address = std::unique_ptr<CURLU, Ender<CURLU, curl_url_cleanup>>;

// All transfers share one of these, and so its open connections.
CURLM* Transfers() {
  // Built at the first call and torn down at exit. The global setup must come before the multi
  // handle, and its cleanup after it.
  struct Library {
    Library() {
      curl_global_init(CURL_GLOBAL_DEFAULT);
      transfers = curl_multi_init();
    }
    ~Library() {
      curl_multi_cleanup(transfers);
      curl_global_cleanup();
    }
    CURLM* transfers;
  };
  static const Library library;
  return library.transfers;
}

// A part that the address lacks gives an empty text. The text found is curl's own allocation, so
// it is copied before curl_free.
std::string Part(CURLU* address, CURLUPart part) {
  char* text = nullptr;
  if (curl_url_get(address, part, &text, 0) != CURLUE_OK) return "";
  const std::string copy = text;
  curl_free(text);
  return copy;
}

Address Parse(const std::string& text) {
  Address address(curl_url());
  if (curl_url_set(address.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK)
    throw std::runtime_error(fmt::format("\"{}\" is no web address", text));
  return address;
}

void CheckAuthorization(const Request& request) {
  if (request.authorization.empty()) return;
  const Address address = Parse(request.url);
  const std::string host = Part(address.get(), CURLUPART_HOST);
  const bool isHere = host == "localhost" || host == "127.0.0.1" || host == "[::1]";
  if (!isHere && Part(address.get(), CURLUPART_SCHEME) != "https")
    throw std::runtime_error("a token is only sent over https");
}

// One request on its way. It is given up when the flow that waits for it ends.
class Transfer {
 public:
  // Curl keeps pointers to this object, the body and the header list without copying them, so they
  // must stay in place until the handle is gone. A timeout of 2.5 seconds is passed as 2500.
  explicit Transfer(Request wanted) : request(std::move(wanted)), easy(curl_easy_init()) {
    Set(CURLOPT_URL, request.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    Set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_WRITEFUNCTION, &TakeBody);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    Set(CURLOPT_HEADERDATA, this);
    if (!request.authorization.empty()) Add("Authorization: " + request.authorization);
    if (!request.mediaType.empty()) {
      Set(CURLOPT_POSTFIELDSIZE, long(request.body.size()));
      Set(CURLOPT_POSTFIELDS, request.body.data());
      Add(fmt::format("Content-Type: {}; charset=utf-8", request.mediaType));
    }
    Set(CURLOPT_HTTPHEADER, headers.get());
    curl_multi_add_handle(Transfers(), easy);
  }
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;
  ~Transfer() {
    // Taking the handle out also breaks off a transfer that is still running.
    curl_multi_remove_handle(Transfers(), easy);
    curl_easy_cleanup(easy);
  }

  // Moves all transfers on, and tells whether this one is done.
  bool MoveOn() const {
    int count;
    curl_multi_perform(Transfers(), &count);
    // Curl reports a finished transfer just once, perhaps while another one is asking, so the
    // result goes to the owner found through CURLOPT_PRIVATE.
    while (const CURLMsg* message = curl_multi_info_read(Transfers(), &count)) {
      Transfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      transfer->result = message->data.result;
      transfer->done = true;
    }
    return done;
  }

  Response Take() {
    // Asked first, because stopping in TakeBody also makes curl report a write error, which would
    // say less. The response is moved out, so this works once.
    if (isTooLarge) throw std::runtime_error("the answer is too large");
    if (result != CURLE_OK) throw std::runtime_error(curl_easy_strerror(result));
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    response.status = int(status);
    if (response.reason.empty()) response.reason = fmt::format("status {}", status);
    return std::move(response);
  }

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    // The value passes through variadic arguments, so T must be exactly what curl expects: 1L, not
    // 1.
    if (curl_easy_setopt(easy, option, value) != CURLE_OK) throw std::runtime_error("a request can't be made");
  }
  void Add(const std::string& header) { headers.reset(curl_slist_append(headers.release(), header.c_str())); }

  static size_t TakeBody(char* data, size_t, size_t size, void* self) {
    Transfer& transfer = *static_cast<Transfer*>(self);
    std::string& body = transfer.response.body;
    // With 10 bytes allowed and 8 there, 2 more fit and 3 set the flag. Returning less than was
    // offered makes curl stop.
    transfer.isTooLarge = body.size() + size > transfer.request.maxSize;
    if (transfer.isTooLarge) return 0;
    body.append(data, size);
    return size;
  }
  // "HTTP/1.1 404 Not Found" is the only line that matters.
  static size_t TakeHeader(char* data, size_t, size_t size, void* self) {
    std::string_view line(data, size);
    while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
    // "HTTP/1.1 404 " is 13 characters long. "HTTP/2 404" has no reason, so it stays empty for
    // Take to fill. A later status line replaces an earlier one.
    if (line.starts_with("HTTP/"))
      static_cast<Transfer*>(self)->response.reason = line.size() > 13 ? line.substr(13) : std::string_view();
    return size;
  }

  const Request request;
  CURL* const easy;
  List headers;
  Response response;
  CURLcode result = CURLE_OK;
  bool done = false, isTooLarge = false;
};

}  // namespace

Task<Response> Send(Request request) {
  CheckAuthorization(request);
  Transfer transfer(std::move(request));
  while (!transfer.MoveOn()) co_await NextFrame();
  co_return transfer.Take();
}

std::string Resolve(const std::string& base, const std::string& address) {
  const Address url = Parse(base);
  // A handle that already holds an address takes the new one relative to it; a complete address
  // replaces it.
  if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK)
    throw std::runtime_error(fmt::format("\"{}\" is no web address", address));
  return Part(url.get(), CURLUPART_URL);
}

}  // namespace Engine::Http
