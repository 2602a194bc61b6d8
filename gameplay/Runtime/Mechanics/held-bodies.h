// What launchers and tubes hold is out of the game until they let it go: it can't be hurt, can't act and isn't seen.
#pragma once

#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Physics/captors.h"

namespace Talvero::Ottrel::Gameplay {

// Cuts a body free and stops it, with its trail and particles. Its speed is kept, so that it doesn't count as lying
// still.
void Capture(Body& body);
void LetPlay(Body& body);  // again
void Release(Body& body, Vec2 place, Vec2 velocity);

// Contexts that each have a Body.
template <class TContext>
class HeldBodies : public ReferenceContextCollectionBase<TContext>,
                   public IRigidbodyCaptor,
                   public ICharacterAbilityDisabler,
                   public IEnemyFireRequirement,
                   public ICasterDiscardListener {
 public:
  using ReferenceContextCollectionBase<TContext>::ReferenceContextCollectionBase;
  bool IsRigidbodyCaptured(const Ref<Body>& body) const override {
    return this->Any([&](const TContext& held) { return held.Body == body; });
  }
  bool IsCharacterAbilityDisabled(const Character& hero) const override {
    return IsRigidbodyCaptured(hero.characterRigidbody);
  }
  bool CanFire(const Enemy& enemy) const override { return !IsRigidbodyCaptured(enemy.GetBody()); }
  void Forget(const Ref<Body>& body) override {
    for (const TContext& held : this->Values()) {
      if (held.Body != body) continue;
      LeaveNoTrace(held);
      this->SafeRemove(held);
    }
  }
  void OnCasterDiscarded(const Caster& caster) override { Forget(caster.characterRigidbody); }

 protected:
  // Its pool will hand it out again.
  virtual void LeaveNoTrace(const TContext& held) { LetPlay(*held.Body); }
};

}  // namespace Talvero::Ottrel::Gameplay
