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

struct RoomShieldContext {
  std::vector<Ref<TowerShield>> Shields;
};

}  // namespace Talvero::Ottrel::Gameplay
