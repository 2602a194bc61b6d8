// Gadgets: bodies with an ability of their own, which stand in the room or are thrown into it by heroes. They fire when
// something hits them hard enough, a few times, or as soon as they are there.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Abilities/ability.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

class Gadget : public Caster {
 public:
  Commons::AbilityEffects abilityEffects;
  float cooldown = 0;  // seconds
  float RemovalTime() const override { return 0; }
  DESCRIBE(Gadget, (Caster), abilityEffects, cooldown)
};

class GadgetPool final : public PoolableTemplatePool<Gadget> {};

// Jumps when something touches it.
class Plinky : public Gadget {
 public:
  Ref<Animator> hitAnimator;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(Plinky, (Gadget), hitAnimator)
};

struct ActiveGadgetContext {
  Ref<Gameplay::Gadget> Gadget;
  int SkillActivationCount = 0;
  float RemainingCooldown = 0;  // seconds
};
using ActiveGadgetsQueue = ReferenceContextCollectionBase<ActiveGadgetContext>;

}  // namespace Talvero::Ottrel::Gameplay
