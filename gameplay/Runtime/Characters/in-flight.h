// A thrown hero from the moment it is in play until it is back in its pool: what it hits, when its ability fires, and
// when it leaves.
//
// It is in flight until its first real contact, a kill zone or its last tap; then it waits to be discarded until it has
// come to rest, and is taken away.
#pragma once

#include "gameplay/Runtime/Abilities/abilities.h"

namespace Talvero::Ottrel::Gameplay {

using CasterCollisionQueue = ValueContextCollectionBase<CollisionContext>;
float TakeContacts(CasterCollisionQueue& collisions, const Caster& caster);  // fastest one's speed, squared; -1: none

struct InFlightCharacterContext {
  Ref<Gameplay::Character> Character;
  float FireTime = 0;            // game time of the throw
  bool SkillActivated = false;   // asked to fire its ability
  int SkillActivationCount = 0;  // how often it has
  float RestTime = 0;            // seconds that it lies still
};
using InFlightCharacterQueue = ReferenceContextCollectionBase<InFlightCharacterContext>;

// An ability that an impact has set off, and that waits a moment.
struct DelayedSkillTriggerContext {
  Ref<Gameplay::Caster> Caster;
  float Duration = 0;
  AbilityEffectList Effects;
  float ElapsedTime = 0, Delay = 0;
};
using DelayedAbilityTriggerQueue = ReferenceContextCollectionBase<DelayedSkillTriggerContext>;

struct AbilityFired {  // news
  bool ByTap = false;  // not by an impact
};

enum class CasterDiscardReason { KillZone, Ability, Delayed };
struct CasterDiscardContext {
  Ref<Gameplay::Caster> Caster;
  CasterDiscardReason Reason = CasterDiscardReason::Delayed;
  float DiscardDelay = 2;  // seconds at rest
  float InactiveTime = 0;
};
using CasterDiscardQueue = ReferenceContextCollectionBase<CasterDiscardContext>;

// For a while, a caster doesn't count as having hit something: what it has just made.
struct IgnoreCasterCollision {
  Ref<Gameplay::Caster> Caster;
  Ref<::Engine::Collider> Collider;
  float RemainingTime = 0;
};
using IgnoreCasterCollisions = ReferenceContextCollectionBase<IgnoreCasterCollision>;

// On things that a hero may touch in passing: its flight goes on.
class DoesNotDisableCaster : public Component {
 public:
  DESCRIBE(DoesNotDisableCaster, (Component))
};

struct ICasterCollisionReceiver {
  virtual void ReceiveCollision(const CollisionContext& collision) = 0;  // every one, whether it counts or not
};
struct ICasterDiscardListener {
  virtual void OnCasterDiscarded(const Caster& caster) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
