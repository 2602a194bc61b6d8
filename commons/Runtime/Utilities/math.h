// Small sums that the standard library and engine/math.h lack.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "commons/talvero.h"
#include "engine/math.h"

namespace Talvero::Commons::inline Utilities {

namespace MathUtil {

// The smallest one that isn't below the number; 0 for 0.
inline int NextPowerOfTwo(int number) { return number == 0 ? 0 : int(std::bit_ceil(unsigned(std::max(number, 1)))); }

}  // namespace MathUtil

namespace MathExtensions {

inline int MoveTowards(int current, int target, int most) {
  if (std::abs(target - current) <= most) return target;
  return target > current ? current + most : current - most;
}

// The remainder that is never negative: -1 of 5 gives 4.
inline int Mod(int number, int divisor) { return (number % divisor + divisor) % divisor; }

}  // namespace MathExtensions

namespace Bezier {

// From start to end, drawn towards the control point on the way.
inline Vec3 Quadratic(Vec3 start, Vec3 control, Vec3 end, float t) {
  const Vec3 a = start + (control - start) * t, b = control + (end - control) * t;
  return a + (b - a) * t;
}

}  // namespace Bezier
}  // namespace Talvero::Commons::inline Utilities
