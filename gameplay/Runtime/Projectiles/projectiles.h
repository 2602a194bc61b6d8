// What abilities throw: bodies from pools that fly, hit, come to rest and go back.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Pools/scene-object-pool.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

class Projectile : public BoundedBody, public IStringPoolableObject {
 public:
  std::string id;  // of its pool
  Ref<Body> rigidbody2d;

  std::string Id() const override { return id; }
  void OnReset() override;
  void OnOutOfBounds() override { rigidbody2d->SetSimulated(false); }  // its system then takes it back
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

class ProjectilePool final : public PoolableTemplatePool<Projectile> {};

struct ActiveProjectileContext {
  Ref<Gameplay::Projectile> Projectile;
  float InactiveTime = 0;  // seconds at rest
  int CollisionCount = 0;
  std::function<void(ActiveProjectileContext&)> OnCollisionCallback;
};
using ActiveProjectilesQueue = ReferenceContextCollectionBase<ActiveProjectileContext>;

// Two of a volley, which don't count as hits to each other for a moment.
struct IgnoreProjectileCollision {
  Ref<Projectile> Projectile1, Projectile2;
  float RemainingTime = 0;
};
using IgnoreProjectileCollisions = ReferenceContextCollectionBase<IgnoreProjectileCollision>;

}  // namespace Talvero::Ottrel::Gameplay
