// The game's one unseeded generator, for variety that nobody needs to repeat. Headless runs seed it.
#pragma once

#include "engine/math.h"

namespace Engine::Random {

void Seed(uint64_t seed);

float Value();                      // 0..1, both included
float Range(float min, float max);  // both included
int Range(int min, int max);        // max is never drawn; min when there is nothing between
Vec2 InCircle();                    // a point within the unit circle
Vec2 OnCircle();                    // a point on the unit circle

}  // namespace Engine::Random
