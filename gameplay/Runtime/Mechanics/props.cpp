#include "gameplay/Runtime/Mechanics/props.h"

#include "engine/random.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Mechanics/mechanic-vfx.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"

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
  DESCRIBE(BalloonSpawnRandom, (Balloon), templatesToSpawn)

 protected:
  void OnPopped() override;
};

// A lamp that goes out when it is hit, and on again.
class TurnOffChildOnHit : public Component {
 public:
  Ref<SceneObject> childToTurnOff;
  float minHitVelocity = 0.1f, hitCooldownSeconds = 0.5f;
  std::vector<HitSource> reactTo{HitSource::Characters, HitSource::Projectiles, HitSource::Blocks};
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(TurnOffChildOnHit, (Component), childToTurnOff, minHitVelocity, hitCooldownSeconds, reactTo)

 private:
  float lastToggle = -INFINITY;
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
  lastToggle = Time::Now();
  childToTurnOff->SetActive(!childToTurnOff->ActiveSelf());
}

// --- balloons

void Balloon::OnTriggerEnter(Collider& other) {
  const Ref<Body> body = other.GetBody();
  if ((triggered && oneShot) || !body || !SourceOf(*body->object)) return;
  triggered = true;
  if (childToTurnOff) childToTurnOff->SetActive(false);
  ShowVfx(vfxKey, object->Position());
  OnPopped();
}

void BalloonGold::OnPopped() {
  if (gold.Amount > 0) MessageBus<ResourceFoundContext>::SendMessage({gold, Flat(object->Position())});
}

void BalloonSpawnRandom::OnPopped() {
  if (templatesToSpawn.empty()) return;
  const SceneObject& chosen = *templatesToSpawn[Random::Range(0, static_cast<int>(templatesToSpawn.size()))];
  const SceneObject& spawned = Clone(chosen, object->Position(), 0);
  if (const Ref<Block> block = spawned.Get<Block>()) block->Initialize();
}

bool BalloonGravity::Floats(const Ref<Body>& body) {
  for (const Ref<BalloonGravity>& balloon : FindAll<BalloonGravity>())
    for (const Floating& each : balloon->floating)
      if (each.body == body) return true;
  return false;
}

void BalloonGravity::OnPopped() {
  std::array<Ref<Collider>, 64> buffer;
  for (const Ref<Collider>& near : Physics::OverlapCircle(Flat(object->Position()), effectRadius, {}, buffer)) {
    const Ref<Body> body = near->GetBody();
    if (!body || !SourceOf(*body->object) || Floats(body)) continue;
    const float seconds = Random::Range(minDurationSeconds, std::max(minDurationSeconds, maxDurationSeconds));
    floating.push_back({body, body->GravityScale(), seconds, nullptr});
    if (attachedEffect) floating.back().effect = &Clone(*attachedEffect, body->object);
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

}  // namespace Talvero::Ottrel::Gameplay
