// A hero's ability: how long it lasts, how often it can be fired in one throw, and what it does.
#pragma once

#include "engine/data/assets.h"
#include "engine/drawing/render.h"
#include "game-commons/Runtime/Effects/effect.h"

namespace Talvero::Ottrel::Commons {

BOOST_DEFINE_ENUM_CLASS(AbilityLifecycle, Activation, Update, End)

struct AbilityEffect {
  AbilityLifecycle when = AbilityLifecycle::Activation;
  std::shared_ptr<const EffectConfigurationBase> effect;
  DESCRIBE(AbilityEffect, (), when, effect)
};

// Also of gadgets, and of skills that act when they are picked.
struct AbilityEffects {
  Parameter<float, "ability_duration"> duration;  // seconds
  Parameter<int, "ability_max_charges"> maxCharges = 1;
  std::vector<AbilityEffect> effects;  // in the order in which they act

  template <class TEffect>
  const TEffect* Find() const {  // the first of its kind; nullptr: none
    for (const AbilityEffect& entry : effects)
      if (const auto* effect = dynamic_cast<const TEffect*>(entry.effect.get())) return effect;
    return nullptr;
  }
  DESCRIBE(AbilityEffects, (), duration, maxCharges, effects)
};

class Ability : public Settings {
 public:
  std::string displayName;
  AbilityEffects abilityEffects;
  void OnLoaded() override;
  DESCRIBE(Ability, (), displayName, abilityEffects)
};

// An ability's name, picture and description, for players.
class CastedAbility : public Settings {
 public:
  std::string Id, Name, Description;
  std::shared_ptr<Sprite> Icon;
  AbilityEffects Effects;
  DESCRIBE(CastedAbility, (), Id, Name, Description, Icon, Effects)
};

}  // namespace Talvero::Ottrel::Commons
