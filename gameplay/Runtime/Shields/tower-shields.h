// Shields over towers. A physical one is in the way; a bubble throws back whatever comes in. Either breaks in the end.
#pragma once

#include "commons/names.h"
#include "engine/data/curve.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

class TowerShield : public Damageable {
 public:
  Commons::TowerType towerType = Commons::TowerType::Medium;  // that it covers
  Curve hpToTransparencyCurve = Curve::Linear(0, 1);          // how solid it looks, by the part of its health left
  float damageAnimationRate = 2;                              // how fast that changes, a second
  EffectName impactVfxKey;

  Vec2 Size() const { return meshRenderer->Bounds().Size(); }
  Task<> Grow(float delay, float duration);  // from nothing; from then on it protects

  void OnCreated() override;
  void Update() override;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(TowerShield, (Damageable), towerType, hpToTransparencyCurve, damageAnimationRate, impactVfxKey)

 protected:
  virtual void EnableCollider(bool on) = 0;
  void SendImpactEvent(Body& body, float damage, Vec2 position);
  void OnDamageTaken() override;
  void OnDie(bool outOfBounds) override;

 private:
  float currentHpFactor = 1, targetHpFactor = 1;
};

class TowerPhysicalShield : public TowerShield {
 public:
  DESCRIBE(TowerPhysicalShield, (TowerShield))

 protected:
  void EnableCollider(bool on) override;
};

// What stands in it when it appears is what it protects, and may come and go.
class TowerBubbleShield : public TowerShield {
 public:
  float minBounceVelocity = 0;
  float repulsionForce = 20, repulsionThreshold = -0.5f;  // pushes out what has got in deeper than that

  void OnCreated() override;
  void FixedUpdate() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  DESCRIBE(TowerBubbleShield, (TowerShield), minBounceVelocity, repulsionForce, repulsionThreshold)

 protected:
  void EnableCollider(bool on) override;

 private:
  struct Captured {
    Ref<Body> body;
    Ref<Collider> collider;
  };
  void Bounce(Body& body, const Separation& touch);
  void PushOut(const Captured& captured);

  Ref<Collider> triggerCollider;
  std::vector<Ref<Body>> sheltered;
  std::vector<Captured> captured;
};

struct RoomShieldContext {
  std::vector<Ref<TowerShield>> Shields;
};

class BubbleShieldSettings : public Settings {
 public:
  float spawnAnimationDelay = 0.2f, spawnTargetDuration = 0.3f;  // seconds
  float shieldZPosition = -5, shieldYOffset = -0.1f;
  DESCRIBE(BubbleShieldSettings, (), spawnAnimationDelay, spawnTargetDuration, shieldZPosition, shieldYOffset)
};

// --- what they tell

struct ShieldImpactContext {
  Ref<TowerShield> Shield;
  Ref<Body> CollidingBody;
  float ImpactDamage = 0;
  Vec2 ImpactPoint{0};
  std::string VfxKey;
};
struct ShieldDestroyedContext {
  Ref<TowerShield> Shield;
};

}  // namespace Talvero::Ottrel::Gameplay
