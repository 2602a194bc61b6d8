// Where the game's own server is. Its address can change from afar, and counts from the next request on.
#pragma once

#include <fmt/format.h>

#include "commons/Runtime/RemoteConfigs/remote-config.h"

namespace Talvero::Commons::inline WebClients {

class ServerSettings : public RemoteConfigBase {
 public:
  std::string baseUrl;             // without its scheme
  std::string prototol = "https";  // the scheme
  int timeApiVersion = 1, leaderboardApiVersion = 1;
  std::string leaderboardsUrlKey = "ids";
  float initialCallTimeoutSeconds = 3;

  std::string BaseUrl() const { return prototol + "://" + baseUrl; }
  std::string TimeUrl() const { return fmt::format("{}/time", timeApiVersion); }
  std::string LeaderboardUrl() const { return fmt::format("{}/leaderboards", leaderboardApiVersion); }
  DESCRIBE(ServerSettings, (RemoteConfigBase), baseUrl, prototol, timeApiVersion, leaderboardApiVersion,
           leaderboardsUrlKey, initialCallTimeoutSeconds)
};

class ServerSettingsProvider final : public CachedRemoteConfigProvider<ServerSettings> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

}  // namespace Talvero::Commons::inline WebClients
