// Order and choice by chance. With an IRandom they are the same again for the same state; without one they are for what
// nobody needs to repeat.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/random.h"

namespace Talvero::Commons::inline Utilities {

template <class List, class Draw>
void ShuffleBy(List& list, Draw draw) {
  for (int n = std::size(list); n > 1; --n) std::swap(list[n - 1], list[draw(n)]);
}
template <class List>
void Shuffle(List& list, IRandom& random) {
  ShuffleBy(list, [&](int count) { return random.Next(0, count); });
}
template <class List>
void Shuffle(List& list) {
  ShuffleBy(list, [](int count) { return Random::Range(0, count); });
}

// One of them; fails when there is none.
template <class List>
auto& Random(List& list, IRandom& random) {
  return list.at(random.Next(0, std::size(list)));
}
template <class List>
auto& Random(List& list) {
  return list.at(Random::Range(0, std::size(list)));
}

// One of them, more often the more it weighs; nullptr when nothing weighs anything.
template <class List, class Weight>
auto* WeightedChoice(IRandom& random, List& items, Weight weightOf) {
  float total = 0;
  for (auto& item : items) total += weightOf(item);
  decltype(std::data(items)) chosen = nullptr;
  if (!(total > 0)) return chosen;

  float left = random.Next(0.0f, total), sum = 0;
  for (auto& item : items) {
    chosen = &item;
    sum += weightOf(item);
    if (left <= sum) break;
  }
  return chosen;
}

// Anywhere in a box that reaches so far from its centre, at least the padding away from its edges.
inline Vec3 RandomPoint(Vec3 center, Vec3 extents, float padding = 0) {
  Vec3 point;
  for (int axis = 0; axis < 3; ++axis)
    point[axis] = Random::Range(center[axis] - extents[axis] + padding, center[axis] + extents[axis] - padding);
  return point;
}

}  // namespace Talvero::Commons::inline Utilities
