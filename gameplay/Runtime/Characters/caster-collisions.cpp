#include "gameplay/Runtime/Characters/caster-collisions.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class VfxSettings : public Settings {
 public:
  float MinCollisionEffectVelocity = 5;  // slower hits aren't seen or heard
  DESCRIBE(VfxSettings, (), MinCollisionEffectVelocity)
};

class CharacterCollisionMessageCollector final : public GameplaySystemBase {
 public:
  void Initialize() override;

 private:
  void OnCollision(const CollisionContext& collision);
  bool Counts(const CollisionContext& collision) const;
  void Thud(float speed);

  Needs<CasterCollisionQueue> collisions;
  Needs<VfxPoolManager> vfxPools;
  Needs<VfxSettings> settings;
  NeedsAll<ICasterCollisionReceiver> receivers;
  Needs<IgnoreCasterCollisions> ignored;
  Needs<IFeedbackController> feedback;
  float lastThud = -INFINITY, lastStrength = 0;  // its game time, and how hard it was
};

class IgnoreCasterCollisionsSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    ignored->RemoveAll([=](IgnoreCasterCollision& pair) { return (pair.RemainingTime -= deltaTime) <= 0; });
  }

 private:
  Needs<IgnoreCasterCollisions> ignored;
};

float TakeContacts(CasterCollisionQueue& collisions, const Caster& caster) {
  float fastest = -1;
  for (const CollisionContext& collision : collisions.Values()) {
    if (collision.Caster.TryGet() != &caster) continue;
    fastest = std::max(fastest, glm::dot(collision.RelativeVelocity, collision.RelativeVelocity));
    collisions.SafeRemove(collision);
  }
  return fastest;
}

void CharacterCollisionMessageCollector::Initialize() {
  MessageBus<CollisionContext>::RegisterListener(*this,
                                                 [this](const CollisionContext& collision) { OnCollision(collision); });
}

void CharacterCollisionMessageCollector::OnCollision(const CollisionContext& collision) {
  if (Counts(collision)) {
    collisions->Create(collision);
    collision.Caster->Collided = true;
    if (const auto hero = As<Character>(collision.Caster)) hero->visuals->SetCollided(true);
  }
  for (const auto& receiver : receivers) receiver->ReceiveCollision(collision);
  const float speed = glm::length(collision.RelativeVelocity);
  if (collision.HideVfx || speed < settings->MinCollisionEffectVelocity) return;
  vfxPools->Show("CharacterHit", Vec3(collision.Position, -2));
  Thud(speed);
}

bool CharacterCollisionMessageCollector::Counts(const CollisionContext& collision) const {
  return !collision.Other->Get<DoesNotDisableCaster>() && !ignored->Any([&](const IgnoreCasterCollision& pair) {
    return pair.Caster == collision.Caster && pair.Collider == collision.OtherCollider;
  });
}

// The harder the hit, the louder. A hero that tumbles through a tower hits ten things at once: right after a hard hit,
// softer ones aren't heard.
void CharacterCollisionMessageCollector::Thud(float speed) {
  constexpr float Covered = 0.25f, Softest = 0.15f, Hardest = 25;
  const float strength =
      Clamp01((speed - settings->MinCollisionEffectVelocity) / (Hardest - settings->MinCollisionEffectVelocity));
  if (Time::Now() - lastThud < Covered && strength <= lastStrength) return;
  lastThud = Time::Now();
  lastStrength = strength;
  feedback->PlayFeedbackCustom("hero_hit", std::lerp(Softest, 1.0f, strength));
}

REGISTER(DoesNotDisableCaster)
REGISTER(VfxSettings)

ROOM_SYSTEMS(CharacterCollisionMessageCollector, IgnoreCasterCollisionsSystem)
ROOM_QUEUE(CasterCollisionQueue, 32)
ROOM_QUEUE(IgnoreCasterCollisions, 5)

}  // namespace Talvero::Ottrel::Gameplay
