// What abilities throw: bodies from pools that fly, hit, come to rest and go back.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Bodies/bodies.h"

namespace Talvero::Ottrel::Gameplay {

class ProjectilePool final : public PoolableTemplatePool<Projectile> {
 public:
  using PoolableTemplatePool::PoolableTemplatePool;
};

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
