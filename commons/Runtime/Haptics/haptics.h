// Vibration: what the player feels in the hand, on machines that can shake.
#pragma once

#include <boost/describe/enum.hpp>

#include "commons/talvero.h"
#include "engine/data/curve.h"

namespace Talvero::Commons::inline Haptics {

BOOST_DEFINE_ENUM_CLASS(HapticType, None, Emphasis, Clip, Continuous)

// A tremble of its own shape: how strong it is, over its seconds.
class HapticClip : public Asset {
 public:
  Curve strength;
  DESCRIBE(HapticClip, (), strength)
};

struct IHapticsDevice {
  virtual void SetEnabled(bool enabled) = 0;
  virtual void Play(HapticType type, float amplitude, float frequency, float seconds) = 0;
  virtual void PlayClip(const HapticClip& clip, float level) = 0;
  virtual void PlayPreset(int preset) = 0;
};

}  // namespace Talvero::Commons::inline Haptics
