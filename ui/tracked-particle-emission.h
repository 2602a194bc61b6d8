// Particles that are on their way to something, for whoever waits until all of them have arrived, but not for ever.
#pragma once

#include <functional>

namespace Talvero::UI {

struct TrackedParticleEmission {
  float RunningTime = 0, Timeout = 0;       // seconds
  int RunningCount = 0, ParticleCount = 0;  // still under way, and of all
  std::function<void()> OnComplete;
};

}  // namespace Talvero::UI
