#include "commons/Runtime/Leaderboards/leaderboards.h"

#include "commons/Runtime/Engine/urls.h"

namespace Talvero::Commons::inline Leaderboards {

// --- what the server is sent, and what it answers

struct SubmitScoreRequest {
  std::vector<LeaderboardScore> Scores;
  DESCRIBE(SubmitScoreRequest, (), Scores)
};
struct SubmitScoreResponse {
  bool Submitted = false;
  LeaderboardsById Leaderboards;
  DESCRIBE(SubmitScoreResponse, (), Submitted, Leaderboards)
};
struct GetLeaderboardsResponse {
  LeaderboardsById Leaderboards;
  DESCRIBE(GetLeaderboardsResponse, (), Leaderboards)
};

// --- the requests

Task<std::optional<LeaderboardEntries>> LeaderboardsClient::GetLeaderboardAsync(std::string leaderboardId) {
  const auto answer = co_await client->GetAsync<GetLeaderboardsResponse>(
      fmt::format("{}/single/{}", settings->Get()->LeaderboardUrl(), EscapeString(leaderboardId)));
  if (answer.IsError()) co_return std::nullopt;
  const LeaderboardsById& all = answer.Value().Leaderboards;
  const auto found = all.find(leaderboardId);
  if (found == all.end()) co_return std::nullopt;
  co_return found->second;
}

Task<LeaderboardsById> LeaderboardsClient::BatchGetLeaderboardsAsync(std::vector<std::string> leaderboardIds) {
  const auto server = settings->Get();
  std::vector<std::string> wanted;
  for (const std::string& id : leaderboardIds)
    wanted.push_back(fmt::format("{}={}", server->leaderboardsUrlKey, EscapeString(id)));
  const auto answer = co_await client->GetAsync<GetLeaderboardsResponse>(
      fmt::format("{}/?{}", server->LeaderboardUrl(), fmt::join(wanted, "&")));
  if (answer.IsError()) co_return LeaderboardsById();
  co_return answer.Value().Leaderboards;
}

// The server names the boards of a period "d_week", "d_month".
static std::string WithoutMark(std::string id) {
  for (size_t at; (at = id.find("d_")) != std::string::npos;) id.erase(at, 2);
  return id;
}

Task<LeaderboardsById> LeaderboardsClient::SubmitScores(std::vector<LeaderboardScore> scores) {
  LeaderboardsById boards;
  if (scores.empty()) co_return boards;
  const auto answer = co_await client->PostAsync<SubmitScoreResponse>(settings->Get()->LeaderboardUrl(),
                                                                      SubmitScoreRequest{std::move(scores)});
  if (answer.IsOk())
    for (const auto& [id, entries] : answer.Value().Leaderboards) boards[WithoutMark(id)] = entries;
  co_return boards;
}

Task<bool> LeaderboardsClient::CollectRewardsAsync(std::string leaderboardId) {
  const WebResult answer = co_await client->DeleteAsync(
      fmt::format("{}/{}", settings->Get()->LeaderboardUrl(), EscapeString(leaderboardId)));
  co_return answer.IsOk();
}

REGISTER(LeaderboardEntry)
REGISTER(LeaderboardScore)
REGISTER(SubmitScoreRequest)
REGISTER(SubmitScoreResponse)
REGISTER(GetLeaderboardsResponse)

}  // namespace Talvero::Commons::inline Leaderboards
