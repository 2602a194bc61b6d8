// What the player feels, on a machine whose game controllers tremble. Without one, nothing is felt.
#pragma once

#include "commons/Runtime/Haptics/haptics.h"
#include "engine/container.h"

namespace Talvero::Platform {

class ControllerHaptics final : public virtual Service, public IHapticsDevice {
 public:
  void SetEnabled(bool enabled) override;
  void Play(HapticType type, float amplitude, float frequency, float seconds) override;
  void PlayClip(const HapticClip& clip, float level) override;
  void PlayPreset(int preset) override;

 private:
  Task<> Follow(Curve strength, float level);

  bool isEnabled = false;
  Task<> clip;  // the one that is being felt
};

}  // namespace Talvero::Platform
