// Remote configuration to try the game with: its values stand in "trial-remote-config.json" in the player's data
// folder, which holds records by the names of their classes:
//
//   {"AbTestConfig": {"testId": "b"}}
//
// A record takes the place of the whole one that the game ships: what it doesn't name has no value, or the class's own.
// The file is read at each start, and when the player comes back to the game's window.
#pragma once

#include "commons/Runtime/RemoteConfigs/cloud-remote-config.h"

namespace Talvero::Platform {

class TrialRemoteConfig final : public virtual Service, public IRemoteConfigService, public IInitializable {
 public:
  void Initialize() override;
  Task<> SetDefaultsAsync(std::map<std::string, std::string> defaults) override;
  Task<> FetchAsync(TimeSpan) override;
  Task<> ActivateAsync() override;
  const RemoteConfigValues& AllValues() const override { return active; }
  Event<const std::vector<std::string>&>& Updated() override { return updated; }

 private:
  void FetchAgain();
  RemoteConfigValues active, fetched;
  Event<const std::vector<std::string>&> updated;
};

}  // namespace Talvero::Platform
