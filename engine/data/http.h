// Requests to web servers. They never hold up the game: the answer comes some frames later.
#pragma once

#include <string>
#include <string_view>

#include "engine/task.h"

namespace Engine::Http {

struct Request {
  std::string method = "GET", url;
  std::string authorization = {};         // "Bearer abc"; sent over https only, or to this very machine
  std::string body = {}, mediaType = {};  // "application/json"
  float timeout = 100;                    // seconds, until the answer is complete
  size_t maxSize = 4 << 20;               // bytes of the answer
};

struct Response {
  int status = 0;
  std::string reason, body;  // "Not Found"
  bool IsSuccess() const { return status >= 200 && status < 300; }
};

// Fails with what went wrong when there is no complete answer: no network, a certificate that isn't in order, too slow,
// too much. Redirections are answers like any other: nobody is sent on with a token in his hands.
Task<Response> Send(Request request);

// An address as seen from another one: "1/time" from "https://example.org/api/" is "https://example.org/api/1/time".
std::string Resolve(const std::string& base, const std::string& address);

}  // namespace Engine::Http
