#include "gameplay/Runtime/Mechanics/held-bodies.h"

#include "gameplay/Runtime/Mechanics/joints.h"

namespace Talvero::Ottrel::Gameplay {

void Capture(Body& body) {
  KillAllJoints(body);
  body.SetSimulated(false);
}

void Release(Body& body, Vec2 place, Vec2 velocity) {
  SceneObject& object = *body.object;
  object.SetActive(true);
  object.SetPosition(place);
  object.SetRight(velocity);
  body.SetSimulated(true);
  body.SetAngularVelocity(0);
  body.SetVelocity(velocity);
  if (const Ref<Character> hero = object.Get<Character>()) hero->OnThrow();
  if (const Ref<BoundedBody> bounded = object.Get<BoundedBody>()) bounded->ResetOutOfBounds();
}

}  // namespace Talvero::Ottrel::Gameplay
