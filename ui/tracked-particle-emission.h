// Counts particles on their way to something, so that code can wait for the last one, or for a timeout.
#pragma once

#include <functional>

namespace Talvero::UI {

struct TrackedParticleEmission {
  float RunningTime = 0, Timeout = 0;       // seconds
  int RunningCount = 0, ParticleCount = 0;  // still under way, and of all
  std::function<void()> OnComplete;
};

}  // namespace Talvero::UI
