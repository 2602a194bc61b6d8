// What the player feels in the hand, on machines that can shake.
#pragma once

#include <boost/describe/enum.hpp>

#include "commons/talvero.h"

namespace Talvero::Commons::inline Haptics {

enum class HapticType { None, Emphasis, Clip, Continuous };
BOOST_DESCRIBE_ENUM(HapticType, None, Emphasis, Clip, Continuous)

struct IHapticsDevice {
  virtual void SetEnabled(bool enabled) = 0;
  virtual void Play(HapticType type, float amplitude, float frequency, float seconds) = 0;
  virtual void PlayPreset(int preset) = 0;
};

}  // namespace Talvero::Commons::inline Haptics
