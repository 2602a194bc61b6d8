// What a run brings when it ends. With what was found on the way it becomes the player's.
#pragma once

#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Runs/run-progress.h"

namespace Talvero::Ottrel::Gameplay {

// What a kind of run brings when it ends, beside what was found on the way.
struct IRunTypeRewardHandler {
  virtual std::optional<std::vector<ResourceAmount>> TryGetRewards(RunType type, bool win) = 0;  // none: not my kind
};

// For how far it came: rooms count from 0.
int CalculateGold(const WorldRewardConfiguration& rewards, int worldIndex, int roomIndex);

// Told once what a run has earned is the player's.
struct IRunRewardsListener {
  virtual void OnRunRewardsGranted(bool win) = 0;
};

class RunRewardHandler final : public virtual Service {
 public:
  std::vector<ResourceAmount> RewardsFor(bool win) const;  // what the end of the run brings
  void PrepareRunRewards(bool win);                        // adds it to what the run has earned; once
  void GiveRunRewards(bool win, bool dueToRewardedAd);
  void Give(const ActiveRun& run, bool win);  // what it has earned by now, and later only what has come since

 private:
  Needs<ActiveRun> run;
  Needs<ResourceAccumulator> accumulator;
  Needs<RunCloser> closer;
  NeedsAll<IRunTypeRewardHandler> handlers;
  NeedsAll<IRunRewardsListener> listeners;
  bool prepared = false, hasToldListeners = false;
  EarnedResources given;
};

}  // namespace Talvero::Ottrel::Gameplay
