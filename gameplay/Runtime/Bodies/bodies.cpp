#include "gameplay/Runtime/Bodies/bodies.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

void Projectile::OnReset() {
  rigidbody2d->SetAngularVelocity(0);
  rigidbody2d->SetVelocity(Vec2(0));
  rigidbody2d->SetSimulated(true);
  ResetOutOfBounds();
}

void Projectile::OnContactBegin(const Contact& contact) {
  MessageBus<ProjectileCollisionContext>::SendMessage({.Projectile = this,
                                                       .Other = contact.otherObject,
                                                       .RelativeVelocity = contact.relativeVelocity,
                                                       .Position = contact.pointCount ? contact.points[0] : Vec2(0)});
}

void Pickup::OnCreated() {
  if (!prePlacedPickupId.empty()) PickupId = prePlacedPickupId;
}

void Pickup::OnTriggerEnter(Collider& other) {
  if (!std::exchange(available, false)) return;
  MessageBus<PickupCollectedContext>::SendMessage({.PickupId = PickupId, .Position = Flat(object->Position())});
  Destroy(*object);
}

void JointedSegment::OnReset() {
  for (const Ref<Joint>& joint : object->GetAll<Joint>()) Destroy(*joint);
  rigidbody2d->SetMaterial(nullptr);
  rigidbody2d->SetVelocity(Vec2(0));
  rigidbody2d->SetAngularVelocity(0);
}

REGISTER(Projectile)
REGISTER(Pickup)
REGISTER(Gadget)
REGISTER(JointedSegment)

}  // namespace Talvero::Ottrel::Gameplay
