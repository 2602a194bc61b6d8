// Vibration: desktops have nothing that shakes.
#pragma once

#include "commons/Runtime/Haptics/haptics.h"
#include "engine/container.h"

namespace Talvero::Platform {

class NoHaptics final : public virtual Service, public Commons::Haptics::IHapticsDevice {
 public:
  void SetEnabled(bool enabled) override {}
  void Play(Commons::Haptics::HapticType type, float amplitude, float frequency, float seconds) override {}
  void PlayClip(const Commons::Haptics::HapticClip& clip, float level) override {}
  void PlayPreset(int preset) override {}
};

}  // namespace Talvero::Platform
