// What happens on the board, for those who count it.
#pragma once

#include "commons/Runtime/News/news.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"

namespace Talvero::Ottrel::Gameplay {

// Counts along with a visit.
struct PlinkoAnalyticsContext {
  int Wave = 1;
  int BallsSpent = 0;
  float RunAccumulatedTime = 0;  // seconds
  EarnedResources WaveRewards;   // of the last wave
};

struct PlinkoRunStarted {};
// Rewards are always all that the visit has brought so far.
struct PlinkoBallsShot {
  EarnedResources Rewards;
  int Wave = 0, BallsSpent = 0;
};
struct PlinkoWaveResolved {
  EarnedResources Rewards, WaveRewards;
  int Wave = 0;  // the next one
};
struct PlinkoRunFinished {
  float RunActiveTime = 0;  // seconds
  EarnedResources Rewards;
};

struct PlinkoAnalyticsBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Gameplay
