// Thrown heroes. One is in flight until its first real contact, a kill zone or its last tap; then it waits to leave
// (caster-discards.h).
#pragma once

#include "gameplay/Runtime/Abilities/abilities.h"

namespace Talvero::Ottrel::Gameplay {

struct InFlightCharacterContext {
  Ref<Gameplay::Character> Character;
  float FireTime = 0;            // game time of the throw
  bool SkillActivated = false;   // asked to fire its ability
  int SkillActivationCount = 0;  // how often it has
  float RestTime = 0;            // seconds that it lies still
};
class InFlightCharacterQueue final : public ReferenceContextCollectionBase<InFlightCharacterContext> {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  bool Has(const Caster& caster) const;
  void TakeOut(const Caster& caster);  // if it flies
};

// An ability that an impact has set off, and that waits a moment.
struct DelayedSkillTriggerContext {
  Ref<Gameplay::Caster> Caster;
  float Duration = 0;
  AbilityEffectList Effects;
  float ElapsedTime = 0, Delay = 0;
};
class DelayedAbilityTriggerQueue final : public ReferenceContextCollectionBase<DelayedSkillTriggerContext> {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  void FireNow();  // all of them: the player has tapped
};

struct AbilityFired {  // news
  bool ByTap = false;  // not by an impact
};
struct ICharacterActivationListener {
  virtual void OnCharacterActivated(const Character& character, Vec3 position) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
