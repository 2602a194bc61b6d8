// Random numbers that come out the same for the same seed: rooms, decks, prizes. What nobody needs to repeat draws from
// engine/random.h.
#pragma once

#include <optional>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/math.h"

namespace Talvero::Commons::inline Utilities::inline Numerics {

struct IRandom {
  virtual uint32_t Seed() const = 0;   // what it was made from
  virtual uint32_t State() const = 0;  // changes with every draw; who stores it can go on with the same numbers later

  virtual int Next(int min, int max) = 0;        // max is never drawn, unless it is also min
  virtual float Next(float min, float max) = 0;  // the same
  virtual Vec3 Next(Vec3 min, Vec3 max) = 0;
  virtual uint32_t NextUInt() = 0;
};

class RandomFactory final : public virtual Service {
 public:
  // Without a seed: one that nobody knows. Seed 0 gives a generator that always draws the smallest number.
  std::shared_ptr<IRandom> Create(std::optional<uint32_t> seed = std::nullopt);
  // Goes on where another generator was when its state was stored.
  std::shared_ptr<IRandom> CreateWithSeedAndState(uint32_t seed, uint32_t state);
};

}  // namespace Talvero::Commons::inline Utilities::inline Numerics
