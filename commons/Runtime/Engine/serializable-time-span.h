// A length of time as designers write it: {"Days": 1, "Hours": 12}, or in short [1, 12, 0, 0].
#pragma once

#include "commons/talvero.h"
#include "engine/time.h"

namespace Talvero::Commons {

struct SerializableTimeSpan {
  int Days = 0, Hours = 0, Minutes = 0, Seconds = 0;

  SerializableTimeSpan() = default;
  SerializableTimeSpan(TimeSpan span);  // parts of a second are dropped
  operator TimeSpan() const;
};

}  // namespace Talvero::Commons
