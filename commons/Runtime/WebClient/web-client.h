// Speaks with the game's own server: JSON over https, with the token of the player who is signed in. An error comes
// back as a result with a message. Nothing of the game asks the server for anything yet.
#pragma once

#include <stdexcept>

#include "commons/Runtime/CloudServices/auth.h"
#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/CrashReports/exception-logger.h"
#include "commons/Runtime/Json/json-serializer.h"
#include "commons/Runtime/WebClient/server-settings.h"
#include "engine/data/http.h"

namespace Talvero::Commons::inline WebClients {

class WebResult {
 public:
  static WebResult Ok() { return {}; }
  static WebResult Error(std::string message) { return WebResult(false, std::move(message)); }
  bool IsOk() const { return ok; }
  bool IsError() const { return !ok; }
  const std::string& ErrorMessage() const { return message; }  // empty when all is well

 protected:
  WebResult() = default;
  WebResult(bool ok, std::string message) : ok(ok), message(std::move(message)) {}

 private:
  bool ok = true;
  std::string message;
};

template <class T>
class WebResultOf : public WebResult {
 public:
  static WebResultOf Ok(T value) { return WebResultOf(WebResult::Ok(), std::move(value)); }
  static WebResultOf Error(std::string message) { return WebResultOf(WebResult::Error(std::move(message)), T{}); }
  // Fails when there is none.
  const T& Value() const {
    if (IsError()) throw std::runtime_error(ErrorMessage());
    return value;
  }

 private:
  WebResultOf(WebResult result, T value) : WebResult(std::move(result)), value(std::move(value)) {}
  T value;
};

class WebClient final : public virtual Service {
 public:
  static constexpr std::string_view JwtAuthenticationScheme = "Bearer";

  // Addresses are relative to that of the server.
  template <class TResponse>
  Task<WebResultOf<TResponse>> GetAsync(std::string url) {
    return Read<TResponse>(SendAsync({.method = "GET", .url = std::move(url)}));
  }
  template <class TResponse>
  Task<WebResultOf<TResponse>> GetWithTimeoutAsync(std::string url, float seconds) {
    return Read<TResponse>(SendAsync({.method = "GET", .url = std::move(url), .timeout = seconds}));
  }
  template <class TResponse, class TRequest>
  Task<WebResultOf<TResponse>> PostAsync(std::string url, const TRequest& content) {
    return Read<TResponse>(SendAsync(PostOf(std::move(url), content)));
  }
  template <class TRequest>
  Task<WebResult> PostAsync(std::string url, const TRequest& content) {  // what the answer says doesn't matter
    return Check(SendAsync(PostOf(std::move(url), content)));
  }
  Task<WebResult> DeleteAsync(std::string url) { return Check(SendAsync({.method = "DELETE", .url = std::move(url)})); }

 private:
  template <class TRequest>
  Http::Request PostOf(std::string url, const TRequest& content) const {
    return {.method = "POST",
            .url = std::move(url),
            .body = serializer->Serialize(content),
            .mediaType = "application/json"};
  }
  Task<std::string> SendAsync(Http::Request request);  // gives the text of a good answer, and fails otherwise
  void Report(const Http::Request& request, int status) const;

  template <class TResponse>
  Task<WebResultOf<TResponse>> Read(Task<std::string> answer) const {
    try {
      co_return WebResultOf<TResponse>::Ok(serializer->Deserialize<TResponse>(co_await answer));
    } catch (const std::exception& problem) {
      co_return WebResultOf<TResponse>::Error(problem.what());
    }
  }
  static Task<WebResult> Check(Task<std::string> answer);

  Needs<IAuthTokenProvider> tokens;
  Needs<ConfiguredJsonSerializer> serializer;
  Needs<ServerSettingsProvider> settings;
  Needs<ICrashReportKeySetter> crashReports;
  Needs<IExceptionLogger> exceptions;
};

}  // namespace Talvero::Commons::inline WebClients
