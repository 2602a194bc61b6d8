// What heroes and gadgets touch, gathered in the physics steps for the next frame. The system that acts on a contact
// takes it out.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

using CasterCollisionQueue = ValueContextCollectionBase<CollisionContext>;
float TakeContacts(CasterCollisionQueue& collisions, const Caster& caster);  // fastest one's speed, squared; -1: none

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

}  // namespace Talvero::Ottrel::Gameplay
