// Chance, for variety that nobody needs to repeat. Headless runs seed it.
#pragma once

#include <random>

#include "engine/math.h"

namespace Engine {

class Dice {
 public:
  Dice();  // each time others, until they are seeded
  void Seed(uint64_t seed);

  float Value();                      // 0..1, both included
  float Range(float min, float max);  // both included
  int Range(int min, int max);        // max is never drawn; min when there is nothing between
  Vec2 InCircle();                    // a point within the unit circle
  Vec2 OnCircle();                    // a point on the unit circle

 private:
  std::mt19937 generator;  // the standard fixes what it gives for a seed
};

}  // namespace Engine

namespace Engine::Random {

// What is only seen or heard draws from dice of its own: a prettier explosion doesn't change how a room goes.
Dice& ForShow();

// The game's own.
void Seed(uint64_t seed);  // these and those for show
float Value();
float Range(float min, float max);
int Range(int min, int max);
Vec2 InCircle();
Vec2 OnCircle();

}  // namespace Engine::Random
