#include "engine/random.h"

#include <cmath>
#include <random>

namespace Engine::Random {

// The standard fixes what this generator gives for a seed, but not what its distributions make of it.
// New ids come from it too, so it starts with more chance than one number holds.
static std::mt19937 generator = [] {
  std::random_device device;
  std::seed_seq seeds{device(), device(), device(), device(), device(), device()};
  return std::mt19937(seeds);
}();

void Seed(uint64_t seed) { generator.seed(static_cast<uint32_t>(seed ^ (seed >> 32))); }

float Value() { return static_cast<float>(generator() >> 8) / 0xffffff; }

float Range(float min, float max) { return min + (max - min) * Value(); }

int Range(int min, int max) {
  if (max <= min) return min;
  const uint64_t choices = static_cast<int64_t>(max) - min;
  return static_cast<int>(min + static_cast<int64_t>(generator() * choices >> 32));
}

Vec2 InCircle() { return OnCircle() * std::sqrt(Value()); }

Vec2 OnCircle() { return Rotated({1, 0}, Range(0.0f, 360.0f)); }

}  // namespace Engine::Random
