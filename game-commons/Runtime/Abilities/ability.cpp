#include "game-commons/Runtime/Abilities/ability.h"

namespace Talvero::Ottrel::Commons {

REGISTER(AbilityEffect)
REGISTER(AbilityEffects)
REGISTER(Ability)

}  // namespace Talvero::Ottrel::Commons
