// Reads and writes the leaderboards of the game's server. Nothing of the game shows any yet.
#pragma once

#include <map>

#include "commons/Runtime/WebClient/web-client.h"

namespace Talvero::Commons::inline Leaderboards {

struct LeaderboardEntry {
  std::string PlayerId;
  uint32_t Score = 0;
  std::string NameSeed;
  DESCRIBE(LeaderboardEntry, (), PlayerId, Score, NameSeed)
};
using LeaderboardEntries = std::vector<LeaderboardEntry>;
using LeaderboardsById = std::map<std::string, LeaderboardEntries>;

struct LeaderboardScore {
  std::string LeaderboardId;
  uint32_t Score = 0;
  DESCRIBE(LeaderboardScore, (), LeaderboardId, Score)
};

class LeaderboardsClient final : public virtual Service {
 public:
  // Nothing when the server doesn't know it, or doesn't answer.
  Task<std::optional<LeaderboardEntries>> GetLeaderboardAsync(std::string leaderboardId);
  Task<LeaderboardsById> BatchGetLeaderboardsAsync(std::vector<std::string> leaderboardIds);
  Task<LeaderboardsById> SubmitScores(std::vector<LeaderboardScore> scores);
  Task<bool> CollectRewardsAsync(std::string leaderboardId);  // whether the server has done it

 private:
  Needs<WebClient> client;
  Needs<ServerSettingsProvider> settings;
};

}  // namespace Talvero::Commons::inline Leaderboards
