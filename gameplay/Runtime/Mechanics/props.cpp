// Small things that make a room livelier.
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/names.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/lists.h"
#include "engine/log.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "gameplay/Runtime/Mechanics/hit-source.h"

namespace Talvero::Ottrel::Gameplay {

// Swings a little as the room begins.
class PropSwayOnStart : public Component {
 public:
  float minSwayForce = 1, maxSwayForce = 2;
  Vec2 minSwayDirection{-1, 0}, maxSwayDirection{1, 0};
  void OnStart() override;
  DESCRIBE(PropSwayOnStart, (Component), minSwayForce, maxSwayForce, minSwayDirection, maxSwayDirection)
};

// A lamp that goes out when it is hit, and on again. Animations may say "TurnOnChild", "ToggleChild" or
// "ResetObject", too.
class TurnOffChildOnHit : public Component {
 public:
  Ref<SceneObject> childToTurnOff;
  float minHitVelocity = 0.1f, hitCooldownSeconds = 0.5f;
  std::vector<HitSource> reactTo{HitSource::Characters, HitSource::Projectiles, HitSource::Blocks};
  bool canBeTurnedBackOn = false;  // by animations; hits always can
  FeedbackName onFeedback, offFeedback;
  void TurnOnChild();
  void ToggleChild();
  void ResetObject() { childToTurnOff->SetActive(true); }
  void OnContactBegin(const Contact& contact) override;
  void OnAnimationEvent(std::string_view name) override;
  DESCRIBE(TurnOffChildOnHit, (Component), childToTurnOff, minHitVelocity, hitCooldownSeconds, reactTo,
           canBeTurnedBackOn, onFeedback, offFeedback)

 private:
  float lastToggle = -INFINITY;
};

// Plain pieces for scenes in which physics is tried out.
class PlayableBlock : public Component {
 public:
  Ref<Renderer> blockRenderer;
  Ref<BoxCollider> boxCollider;
  Ref<Body> body;
  DESCRIBE(PlayableBlock, (Component), blockRenderer, boxCollider, body)
};

class PlayableEnemy : public Component {  // gets back up: its weight lies at the bottom
 public:
  Ref<Renderer> enemyRenderer;
  Ref<CircleCollider> circleCollider;
  Ref<Body> body;
  void OnStart() override { body->SetCenterOfMass(circleCollider->Offset() - Vec2(0, circleCollider->Radius())); }
  DESCRIBE(PlayableEnemy, (Component), enemyRenderer, circleCollider, body)
};

void PropSwayOnStart::OnStart() {
  const Ref<Body> body = object->Get<Body>();
  if (!body) return;
  const float force = Random::Range(minSwayForce, maxSwayForce);
  const float x = Random::Range(minSwayDirection.x, maxSwayDirection.x);
  const float y = Random::Range(minSwayDirection.y, maxSwayDirection.y);
  body->Push(Normalized(Vec2(x, y)) * force, Force::Impulse);
}

void TurnOffChildOnHit::OnContactBegin(const Contact& contact) {
  const std::optional<HitSource> source = SourceOf(*contact.otherObject);
  if (!source || !IsIn(*source, reactTo) || glm::length(contact.relativeVelocity) < minHitVelocity ||
      Time::Now() - lastToggle < hitCooldownSeconds)
    return;
  ToggleChild();
}

void TurnOffChildOnHit::ToggleChild() {
  lastToggle = Time::Now();
  const bool goesOn = !childToTurnOff->ActiveSelf();
  childToTurnOff->SetActive(goesOn);
  const FeedbackName& heard = goesOn ? onFeedback : offFeedback;
  if (!heard.empty()) Ask<IFeedbackController>(*this)->PlayFeedback(heard);
}

void TurnOffChildOnHit::TurnOnChild() {
  if (canBeTurnedBackOn) return ResetObject();
  Log::Warning("Cannot turn child back on: {} (canBeTurnedBackOn is false)", object->name);
}

void TurnOffChildOnHit::OnAnimationEvent(std::string_view name) {
  if (name == "TurnOnChild") TurnOnChild();
  if (name == "ToggleChild") ToggleChild();
  if (name == "ResetObject") ResetObject();
}

REGISTER(PropSwayOnStart)
REGISTER(TurnOffChildOnHit)
REGISTER(PlayableBlock)
REGISTER(PlayableEnemy)

}  // namespace Talvero::Ottrel::Gameplay
