#include "gameplay/Runtime/Blocks/block.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Geometry/colliders.h"
#include "engine/data/describe.h"
#include "gameplay/Runtime/Blocks/fragments.h"

namespace Talvero::Ottrel::Gameplay {

void Block::OnCreated() {
  if (!meshRenderer) meshRenderer = object->GetInChildren<ShapeRenderer>();
  Breakable::OnCreated();
}

void Block::OnDamageTaken() {
  if (shatters) Breakable::OnDamageTaken();
}

void Block::OnDie(bool outOfBounds) {
  if (std::exchange(destroyed, true)) return;
  MessageBus<ObjectDestroyedContext>::SendMessage({.Subject = object, .OutOfBounds = outOfBounds});
}

void Block::DestroyBlock(bool outOfBounds) {
  if (shatters && !outOfBounds) Shatter(true);
  Destroy(*object);
}

void Block::Shatter(bool inheritVelocity) {
  const Ref<ShapeRenderer> shape = Shape();
  if (!shape || std::exchange(shattered, true)) return;
  const Ref<Body> body = GetBody();
  const bool moves = inheritVelocity && body;
  MessageBus<FragmentBlockContext>::SendMessage({.BlockMesh = shape->mesh,
                                                 .BlockMaterial = blockMaterial,
                                                 .Position = shape->object->Position(),
                                                 .Rotation = shape->object->Rotation(),
                                                 .Scale = Flat(object->LocalScale()),
                                                 .InheritVelocity = inheritVelocity,
                                                 .LinearVelocity = moves ? body->Velocity() : Vec2(0),
                                                 .AngularVelocity = moves ? body->AngularVelocity() : 0,
                                                 .ExplosiveForce = fragmentExplosiveForce,
                                                 .Splatter = splatterAmount,
                                                 .SplatterColor = splatterColor});
}

float GetArea(const Block& block) {
  float area = 0;
  for (const Ref<Collider>& collider : block.object->GetAllInChildren<Collider>())
    area += std::abs(Talvero::Commons::GetArea(*collider));
  return area;
}

REGISTER(Block)

}  // namespace Talvero::Ottrel::Gameplay
