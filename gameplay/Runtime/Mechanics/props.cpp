#include "gameplay/Runtime/Mechanics/props.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Gameplay {

// Swings a little as the room begins.
class PropSwayOnStart : public Component {
 public:
  float minSwayForce = 1, maxSwayForce = 2;
  Vec2 minSwayDirection{-1, 0}, maxSwayDirection{1, 0};
  void OnStart() override;
  DESCRIBE(PropSwayOnStart, (Component), minSwayForce, maxSwayForce, minSwayDirection, maxSwayDirection)
};

class BalloonSpawnRandom : public Balloon {
 public:
  std::vector<Ref<SceneObject>> templatesToSpawn;  // one of them, by lot
  Ref<SceneObject> customSpawnPoint;               // none: where the balloon was
  DESCRIBE(BalloonSpawnRandom, (Balloon), templatesToSpawn, customSpawnPoint)

 protected:
  void OnPopped() override;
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

// --- who hits things

static std::optional<HitSource> SourceOf(const SceneObject& object) {
  if (object.Get<Character>()) return HitSource::Characters;
  if (object.Get<Projectile>()) return HitSource::Projectiles;
  if (object.Get<Breakable>()) return HitSource::Blocks;
  return std::nullopt;
}

void TurnOffChildOnHit::OnContactBegin(const Contact& contact) {
  const std::optional<HitSource> source = SourceOf(*contact.otherObject);
  if (!source || std::find(reactTo.begin(), reactTo.end(), *source) == reactTo.end() ||
      glm::length(contact.relativeVelocity) < minHitVelocity || Time::Now() - lastToggle < hitCooldownSeconds)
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

// --- balloons

bool Balloon::IsPoppedBy(const Body& body) const {
  return SourceOf(*body.object).has_value() && !body.object->Get<Fragment>();
}

void Balloon::OnTriggerEnter(Collider& other) {
  const Ref<Body> body = other.GetBody();
  if ((triggered && oneShot) || !body || !IsPoppedBy(*body)) return;
  triggered = true;
  if (childToTurnOff) childToTurnOff->SetActive(false);
  Ask<VfxPoolManager>(*this)->Show(vfxKey, object->Position());
  OnPopped();
}

void BalloonGold::OnPopped() {
  if (goldAmount <= 0) return;
  const std::string& gold = Ask<ResourceSettings>(*this)->goldResourceId;
  MessageBus<ResourceFoundContext>::SendMessage({{gold, goldAmount}, Flat(object->Position())});
}

void BalloonSpawnRandom::OnPopped() {
  if (templatesToSpawn.empty()) return;
  const SceneObject& chosen = *templatesToSpawn[Random::Range(0, static_cast<int>(templatesToSpawn.size()))];
  const SceneObject& place = customSpawnPoint ? *customSpawnPoint : *object;
  const SceneObject& spawned = Clone(chosen, place.Position(), 0);
  if (const Ref<Block> block = spawned.Get<Block>()) block->Initialize();
}

BalloonGravity::Floating* BalloonGravity::Find(const Ref<Body>& body) {
  for (const Ref<BalloonGravity>& balloon : FindAll<BalloonGravity>())
    for (Floating& each : balloon->floating)
      if (each.body == body) return &each;
  return nullptr;
}

void BalloonGravity::OnPopped() {
  object->Get<Collider>()->SetEnabled(false);  // once is enough, whatever else it does
  std::array<Ref<Collider>, 64> buffer;
  for (const Ref<Collider>& near : Physics::OverlapCircle(Flat(object->Position()), effectRadius, {}, buffer)) {
    const Ref<Body> body = near->GetBody();
    if (!body || !SourceOf(*body->object)) continue;
    const float seconds = Random::Range(minDurationSeconds, std::max(minDurationSeconds, maxDurationSeconds));
    if (Floating* known = Find(body)) {
      known->seconds += seconds;
    } else {
      floating.push_back({body, body->GravityScale(), seconds, nullptr});
      if (attachedEffect) floating.back().effect = &Clone(*attachedEffect, body->object);
    }
    body->SetGravityScale(std::min(body->GravityScale(), gravityScaleDuringEffect));
  }
}

void BalloonGravity::Floating::Land() const {
  if (effect) Destroy(*effect);
  if (body) body->SetGravityScale(gravityScale);
}

void BalloonGravity::Update() {
  std::erase_if(floating, [](Floating& each) {
    const bool lands = (each.seconds -= Time::Delta()) <= 0 || !each.body;
    if (lands) each.Land();
    return lands;
  });
}

void BalloonGravity::OnDisabled() {
  for (const Floating& each : floating) each.Land();
  floating.clear();
}

REGISTER(PropSwayOnStart)
REGISTER(BalloonGold)
REGISTER(BalloonGravity)
REGISTER(BalloonSpawnRandom)
REGISTER(TurnOffChildOnHit)
REGISTER(PlayableBlock)
REGISTER(PlayableEnemy)

}  // namespace Talvero::Ottrel::Gameplay
