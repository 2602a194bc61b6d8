// Values over time: authored curves and colour gradients.
#pragma once

#include <vector>

#include "engine/data/types.h"
#include "engine/math.h"

namespace Engine {

struct CurveKey {  // authored in short: [time, value, slopeIn, slopeOut]
  float time = 0, value = 0;
  float slopeIn = 0, slopeOut = 0;
};

// Smooth between its keys, held constant outside them.
struct Curve {
  std::vector<CurveKey> keys;

  static Curve Constant(float value);
  static Curve Linear(float from, float to);  // over 0..1
  static Curve Linear(Vec2 from, Vec2 to);    // time and value of both ends
  static Curve EaseInOut(float from = 0, float to = 1);
  float operator()(float time) const;  // 0 without keys
  float Duration() const { return keys.empty() ? 0 : keys.back().time; }
  DESCRIBE(Curve, (), keys)
};

struct ColorKey {
  float time = 0;
  Color color;
};
struct AlphaKey {
  float time = 0, alpha = 1;
};

// Colour and alpha change apart from each other, over 0..1.
struct Gradient {
  std::vector<ColorKey> colors;
  std::vector<AlphaKey> alphas;
  Color operator()(float t) const;  // white without keys
  DESCRIBE(Gradient, (), colors, alphas)
};

}  // namespace Engine
