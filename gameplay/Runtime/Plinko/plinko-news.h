// What the makers want to know of a visit to the board.
#pragma once

#include "commons/Runtime/News/news.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"

namespace Talvero::Ottrel::Gameplay {

// Counts along with a visit.
struct PlinkoAnalyticsContext {
  int Wave = 1;
  int BallsSpent = 0;
  float RunAccumulatedTime = 0;  // seconds
  EarnedResources WaveRewards;   // of the last wave
};

struct PlinkoRunStarted {
  DESCRIBE(PlinkoRunStarted, ())
};
// Rewards are always all that the visit has brought so far.
struct PlinkoBallsShot {
  EarnedResources Rewards;
  int Wave = 0, BallsSpent = 0;
  DESCRIBE(PlinkoBallsShot, (), Rewards, Wave, BallsSpent)
};
struct PlinkoWaveResolved {
  EarnedResources Rewards, WaveRewards;
  int Wave = 0;  // the next one
  DESCRIBE(PlinkoWaveResolved, (), Rewards, WaveRewards, Wave)
};
struct PlinkoRunFinished {
  float RunActiveTime = 0;  // seconds
  EarnedResources Rewards;
  DESCRIBE(PlinkoRunFinished, (), RunActiveTime, Rewards)
};

}  // namespace Talvero::Ottrel::Gameplay
