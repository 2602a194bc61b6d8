// For tests of what abilities do: a hero who casts any effects, in a room to put things into.
#pragma once

#include "gameplay/Runtime/Abilities/abilities.h"
#include "tests/room.h"

namespace Talvero::Ottrel::Gameplay {

struct AbilityTest : RoomTest {
  template <class TEffect>
  static AbilityEffect Effect(AbilityLifecycle when, const std::function<void(TEffect&)>& fill = nullptr) {
    const auto effect = std::make_shared<TEffect>();
    if (fill) fill(*effect);
    return {when, effect};
  }

  // The ability begins in the step after the next frame.
  static void Cast(Character& hero, float seconds, std::vector<AbilityEffect> effects) {
    The<AbilityActivationQueue>().Create(
        {.Effects = std::make_shared<const std::vector<AbilityEffect>>(std::move(effects)),
         .Duration = seconds,
         .Caster = &hero,
         .Position = hero.characterRigidbody->Position()});
    Run(0);
  }
  static void StopAll() {
    for (const AbilityExecutionContext& ability : The<AbilityExecutionQueue>().Values())
      The<AbilityDeactivationQueue>().Create({ability.Serial});
    Run(0);
  }

  Character& hero = PutHero("coconut", {0, 8});
  Body& body = *hero.characterRigidbody;
};

}  // namespace Talvero::Ottrel::Gameplay
