#include "platform/controller-haptics.h"

#include "engine/rumble.h"
#include "engine/time.h"

namespace Talvero::Platform {

constexpr float Tick = 0.06f;  // seconds: shorter ones aren't felt

void ControllerHaptics::SetEnabled(bool enabled) {
  if (std::exchange(isEnabled, enabled) == enabled) return;
  if (enabled) return Rumble::Open();
  clip.Stop();
  Rumble::Play(0, 0, 0);
}

void ControllerHaptics::Play(HapticType type, float amplitude, float frequency, float seconds) {
  if (!isEnabled) return;
  clip.Stop();
  Rumble::Play(amplitude * (1 - frequency), amplitude * frequency, type == HapticType::Continuous ? seconds : Tick);
}

void ControllerHaptics::PlayClip(const HapticClip& wanted, float level) {
  if (!isEnabled) return;
  clip.Stop();
  clip = Follow(wanted.strength, level);
}

Task<> ControllerHaptics::Follow(Curve strength, float level) {
  for (float passed = 0; passed < strength.Duration(); passed += Time::UnscaledDelta()) {
    const float now = strength(passed) * level;
    Rumble::Play(now, now, Tick);
    co_await NextFrame();
  }
}

// Light, medium and heavy.
void ControllerHaptics::PlayPreset(int preset) {
  Play(HapticType::Emphasis, Clamp01(static_cast<float>(preset + 1) / 3), 0.5f, 0);
}

}  // namespace Talvero::Platform
