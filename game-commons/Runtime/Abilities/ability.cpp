#include "game-commons/Runtime/Abilities/ability.h"

namespace Talvero::Ottrel::Commons {

void Ability::OnLoaded() {
  for (const AbilityEffect& entry : abilityEffects.effects)
    if (!entry.effect) throw std::runtime_error("Each entry of an ability needs an effect");
}

REGISTER(AbilityEffect)
REGISTER(AbilityEffects)
REGISTER(Ability)
REGISTER(CastedAbility)

}  // namespace Talvero::Ottrel::Commons
