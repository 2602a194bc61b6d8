#include "commons/Runtime/WebClient/web-client.h"

#include <regex>

namespace Talvero::Commons::inline WebClients {

Task<std::string> WebClient::SendAsync(Http::Request request) {
  const std::string token = co_await tokens->GetTokenAsync();
  if (token.empty()) throw std::runtime_error("Client has no auth token. If online, check for earlier server errors.");
  request.authorization = fmt::format("{} {}", JwtAuthenticationScheme, token);
  request.url = Http::Resolve(settings->Get()->BaseUrl(), request.url);
  const Http::Response response = co_await Http::Send(request);
  if (response.status == 500 || response.status == 401) Report(request, response.status);
  if (!response.IsSuccess()) throw std::runtime_error(response.reason);
  co_return response.body;
}

Task<WebResult> WebClient::Check(Task<std::string> answer) {
  try {
    co_await answer;
    co_return WebResult::Ok();
  } catch (const std::exception& problem) {
    co_return WebResult::Error(problem.what());
  }
}

// "https://example.org/1/leaderboards/single/abc" in pieces: what comes after the version of the server's interface.
static void ReportPieces(ICrashReportKeySetter& report, const std::string& url) {
  std::smatch version;
  if (!std::regex_search(url, version, std::regex("/(\\d+)/"))) return;
  report.SetKey("api_version", version[1].str());
  std::istringstream rest(version.suffix());
  int number = 0;
  for (std::string piece; std::getline(rest, piece, '/');) report.SetKey(fmt::format("param_{}", number++), piece);
}

void WebClient::Report(const Http::Request& request, int status) const {
  constexpr size_t LongestContent = 985;
  if (request.method == "POST" && !request.body.empty())
    crashReports->SetKey("request_content", request.body.substr(0, LongestContent));
  if (request.method == "GET") ReportPieces(*crashReports, request.url);
  crashReports->SetKey("request_url", request.url);
  exceptions->LogException(status == 500 ? "Got Internal Server Error" : "Unauthorized player");
}

REGISTER(ServerSettings)

}  // namespace Talvero::Commons::inline WebClients
