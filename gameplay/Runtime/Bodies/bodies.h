// Bodies that a room's systems make, move and take back: projectiles, pickups, gadgets, the segments of bamboo.
#pragma once

#include "game-commons/Runtime/Abilities/ability.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

class Projectile : public BoundedBody, public IStringPoolableObject {
 public:
  std::string id;  // of its pool
  Ref<Body> rigidbody2d;

  std::string Id() const override { return id; }
  void OnReset() override;
  void OnOutOfBounds() override { rigidbody2d->SetSimulated(false); }  // whoever runs it then takes it back
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(Projectile, (BoundedBody), id, rigidbody2d)
};
struct ProjectileCollisionContext {
  Ref<Gameplay::Projectile> Projectile;
  Ref<SceneObject> Other;
  Vec2 RelativeVelocity{0};
  Vec2 Position{0};
  int Key = 0;
};

// Collected by whatever touches it first.
class Pickup : public Component {
 public:
  std::string prePlacedPickupId;  // of one that stands in the room from the start
  std::string PickupId;

  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Pickup, (Component), prePlacedPickupId)

 private:
  bool available = true;
};
struct PickupCollectedContext {
  std::string PickupId;
  Vec2 Position{0};
};

// Carries an ability of its own.
class Gadget : public Caster {
 public:
  Commons::AbilityEffects abilityEffects;
  float cooldown = 0;  // seconds
  float RemovalTime() const override { return 0; }
  DESCRIBE(Gadget, (Caster), abilityEffects, cooldown)
};

class JointedSegment : public Component, public IStringPoolableObject {
 public:
  std::string poolId = "bamboo_segment";
  Ref<Body> rigidbody2d;
  Ref<SortingGroup> sortingGroup;

  std::string Id() const override { return poolId; }
  void OnReset() override;
  DESCRIBE(JointedSegment, (Component), poolId, rigidbody2d, sortingGroup)
};

}  // namespace Talvero::Ottrel::Gameplay
