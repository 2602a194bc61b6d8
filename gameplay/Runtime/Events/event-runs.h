// Runs that belong to an event. Whoever starts one injects these into all its rooms.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

// What the player gets for winning it.
struct GameplayEventRewards final : IInjectedRunObject {
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
};

// The event Zovez Iduza goes from stage to stage, one for each run that is won.
struct DeathAlleyInjectedRunObject final : IInjectedRunObject {
  std::string EventId;
};
struct DeathAlleyEventProgress {
  std::string EventId;
  int CurrentStageIndex = 0;
};
struct IDeathAlleyProgressProvider {
  virtual DeathAlleyEventProgress GetProgress(std::string_view eventId) = 0;
  virtual void SaveProgress(const DeathAlleyEventProgress& progress) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
