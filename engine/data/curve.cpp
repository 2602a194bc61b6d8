/*
 * Evaluates curves and colour gradients from their keys, and registers both with the fields of
 * those keys. Each looks up the two keys around a time by binary search, so keys must be sorted by
 * time. Curves follow a cubic with slopes, gradients a straight line.
 */
#include "engine/data/curve.h"

#include "engine/data/describe.h"

namespace Engine {

REGISTER(Curve)
REGISTER(Gradient)
REGISTER_PLAIN("time, value, slopeIn, slopeOut", &CurveKey::time, &CurveKey::value, &CurveKey::slopeIn,
               &CurveKey::slopeOut)
REGISTER_PLAIN("time, color", &ColorKey::time, &ColorKey::color)
REGISTER_PLAIN("time, alpha", &AlphaKey::time, &AlphaKey::alpha)

Curve Curve::Constant(float value) { return {{{0, value}}}; }
Curve Curve::Linear(float from, float to) { return Linear(Vec2(0, from), Vec2(1, to)); }
Curve Curve::EaseInOut(float from, float to) { return {{{0, from}, {1, to}}}; }

Curve Curve::Linear(Vec2 from, Vec2 to) {
  // Two keys at the same time get slope 0 instead of a division by zero.
  const float slope = from.x == to.x ? 0 : (to.y - from.y) / (to.x - from.x);
  return {{{from.x, from.y, slope, slope}, {to.x, to.y, slope, slope}}};
}

// The first key later than a time.
template <class Key>
static auto After(const std::vector<Key>& keys, float time) {
  // Strictly later: for keys at 0, 1, 1, 2 and time 1 it finds the one at 2. So the span between
  // neighbours is never 0.
  return std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
}

float Curve::operator()(float time) const {
  const auto to = After(keys, time);
  if (keys.empty()) return 0;
  if (to == keys.begin()) return to->value;
  const auto from = to - 1;
  if (to == keys.end()) return from->value;

  const float span = to->time - from->time;
  const float t = (time - from->time) / span, t2 = t * t, t3 = t2 * t;
  // Slopes are per unit of time, hence the span. From (0, 1) to (2, 5) with slopes 2, time 1 gives
  // 0.5 + 0.5 + 2.5 - 0.5 = 3.
  return (2 * t3 - 3 * t2 + 1) * from->value + (t3 - 2 * t2 + t) * span * from->slopeOut +  //
         (3 * t2 - 2 * t3) * to->value + (t3 - t2) * span * to->slopeIn;
}

// Straight between keys, held outside them.
template <class Key, class Value>
static Value Between(const std::vector<Key>& keys, float time, Value Key::*value, Value none) {
  if (keys.empty()) return none;
  const auto to = After(keys, time);
  if (to == keys.begin()) return (*to).*value;
  const auto from = to - 1;
  if (to == keys.end()) return (*from).*value;
  return Lerp((*from).*value, (*to).*value, (time - from->time) / (to->time - from->time));
}

// Colours and alphas have separate keys; without alpha keys it is opaque.
Color Gradient::operator()(float t) const {
  return Between(colors, t, &ColorKey::color, Color()).WithAlpha(Between(alphas, t, &AlphaKey::alpha, 1.0f));
}

}  // namespace Engine
