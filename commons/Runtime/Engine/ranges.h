// Intervals, as authored and stored. Authored files may write them in short: [1, 3].
#pragma once

#include "commons/talvero.h"
#include "engine/math.h"

namespace Talvero::Commons::inline Utilities::inline Numerics {
struct IRandom;
}

namespace Talvero::Commons {

struct IntRange {
  int Min = 0, Max = 0;

  bool Contains(int number) const { return Min <= number && number <= Max; }
  bool operator==(const IntRange&) const = default;
};

struct FloatRange {
  float Min = 0, Max = 0;

  bool Contains(float number) const { return Min <= number && number <= Max; }
  float Random(Utilities::IRandom& random) const;  // Max is never drawn, unless it is also Min
  bool operator==(const FloatRange&) const = default;
};

}  // namespace Talvero::Commons
