#include "game-commons/Runtime/Roulette/roulette-rewards.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Ottrel::Commons::inline Roulette {

void RootRouletteBindings::Configure(Builder& builder) { RegisterJsonConfig<BaseWorldRouletteRewards>(builder); }

REGISTER(BaseWorldRouletteReward)
REGISTER(BaseWorldRouletteRewards)
REGISTER(WorldRouletteMultiplier)
REGISTER(WorldRouletteMultipliers)

}  // namespace Talvero::Ottrel::Commons::inline Roulette
