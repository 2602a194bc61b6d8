/*
 * Draws random numbers and points from two sets of dice, one for the game and one for show, which
 * are seeded together.
 */
#include "engine/random.h"

#include <cmath>

namespace Engine {

Dice::Dice() : generator(std::random_device()()) {}

void Dice::Seed(uint64_t seed) { generator.seed(static_cast<uint32_t>(seed ^ (seed >> 32))); }

float Dice::Value() { return static_cast<float>(generator() >> 8) / 0xffffff; }

float Dice::Range(float min, float max) { return min + (max - min) * Value(); }

int Dice::Range(int min, int max) {
  if (max <= min) return min;
  const uint64_t choices = static_cast<int64_t>(max) - min;
  // Scales a 32-bit draw to the number of choices: from 2 to 5 there are 3, so a draw of
  // 0x80000000 gives 1 and the result is 3.
  return static_cast<int>(min + static_cast<int64_t>(generator() * choices >> 32));
}

// The root spreads points evenly over the area; without it they would crowd at the centre.
Vec2 Dice::InCircle() { return OnCircle() * std::sqrt(Value()); }

Vec2 Dice::OnCircle() { return Rotated({1, 0}, Range(0.0f, 360.0f)); }

}  // namespace Engine

namespace Engine::Random {

static Dice game, show;

Dice& ForShow() { return show; }

void Seed(uint64_t seed) {
  game.Seed(seed);
  show.Seed(seed);
}

float Value() { return game.Value(); }
float Range(float min, float max) { return game.Range(min, max); }
int Range(int min, int max) { return game.Range(min, max); }
Vec2 InCircle() { return game.InCircle(); }
Vec2 OnCircle() { return game.OnCircle(); }

}  // namespace Engine::Random
