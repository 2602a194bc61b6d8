#include "commons/Runtime/Utilities/Numerics/random.h"

#include <bit>

#include "engine/random.h"

namespace Talvero::Commons::inline Utilities::inline Numerics {

// The next state after one (Marsaglia's xorshift). 0 stays 0.
static uint32_t Step(uint32_t state) {
  state ^= state << 13;
  state ^= state >> 17;
  return state ^ state << 5;
}

// The upper bits as a number from 0 up to, but never, 1.
static float Fraction(uint32_t bits) { return std::bit_cast<float>(0x3f800000 | bits >> 9) - 1; }

namespace {

class EngineRandomAdapter final : public IRandom {
 public:
  EngineRandomAdapter(uint32_t seed, uint32_t state) : seed(seed), state(state) {}

  uint32_t Seed() const override { return seed; }
  uint32_t State() const override { return state; }

  int Next(int min, int max) override {
    const uint32_t range = uint32_t(max) - uint32_t(min);
    return int(uint32_t(min) + uint32_t(uint64_t(Draw()) * range >> 32));
  }
  float Next(float min, float max) override { return (max - min) * Fraction(Draw()) + min; }
  Vec3 Next(Vec3 min, Vec3 max) override {
    const float x = Next(min.x, max.x), y = Next(min.y, max.y), z = Next(min.z, max.z);
    return {x, y, z};
  }
  uint32_t NextUInt() override { return Draw() - 1; }

 private:
  uint32_t Draw() { return std::exchange(state, Step(state)); }

  const uint32_t seed;
  uint32_t state;
};

}  // namespace

std::shared_ptr<IRandom> RandomFactory::Create(std::optional<uint32_t> seed) {
  if (!seed) seed = uint32_t(std::min<double>(Random::Range(1.0f, 0x1p32f), UINT32_MAX));
  return CreateWithSeedAndState(*seed, Step(*seed));
}

std::shared_ptr<IRandom> RandomFactory::CreateWithSeedAndState(uint32_t seed, uint32_t state) {
  return std::make_shared<EngineRandomAdapter>(seed, state);
}

}  // namespace Talvero::Commons::inline Utilities::inline Numerics
