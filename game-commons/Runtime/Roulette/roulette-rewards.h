// What the wheel at the start of a run can give. A world multiplies all of it.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"

namespace Talvero::Ottrel::Commons::inline Roulette {

struct BaseWorldRouletteReward {
  float weight = 0;
  std::vector<ResourceReward> resourceRewards;
  std::vector<GachaReward> gachaRewards;
  DESCRIBE(BaseWorldRouletteReward, (), weight, resourceRewards, gachaRewards)
};
class BaseWorldRouletteRewards : public Object {  // a document
 public:
  std::vector<BaseWorldRouletteReward> rewards;
  DESCRIBE(BaseWorldRouletteRewards, (), rewards)
};

struct WorldRouletteMultiplier {
  int WorldNumber = 0;  // from 1
  int Multiplier = 0;
  DESCRIBE(WorldRouletteMultiplier, (), WorldNumber, Multiplier)
};
class WorldRouletteMultipliers : public Settings {
 public:
  std::vector<WorldRouletteMultiplier> multipliers;
  DESCRIBE(WorldRouletteMultipliers, (), multipliers)
};

struct RootRouletteBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Roulette
