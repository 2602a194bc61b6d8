#include "gameplay/Runtime/Mechanics/held-bodies.h"

#include "engine/drawing/particles.h"
#include "gameplay/Runtime/Mechanics/joints.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

static void ShowEffects(const Body& body, bool on) {
  for (const Ref<TrailRenderer>& trail : body.object->GetAllInChildren<TrailRenderer>()) trail->SetEnabled(on);
  for (const Ref<ParticleSystem>& particles : body.object->GetAllInChildren<ParticleSystem>())
    particles->SetEnabled(on);
}

void Capture(Body& body) {
  KillAllJoints(body);
  body.SetSimulated(false);
  ShowEffects(body, false);
}

void LetPlay(Body& body) {
  body.SetSimulated(true);
  ShowEffects(body, true);
}

void Release(Body& body, Vec2 place, Vec2 velocity) {
  SceneObject& object = *body.object;
  object.SetActive(true);
  object.SetPosition(place);
  object.SetRight(velocity);
  LetPlay(body);
  body.SetAngularVelocity(0);
  body.SetVelocity(velocity);
  if (const Ref<Character> hero = object.Get<Character>()) hero->OnThrow();
  if (const Ref<BoundedBody> bounded = object.Get<BoundedBody>()) bounded->ResetOutOfBounds();
}

}  // namespace Talvero::Ottrel::Gameplay
