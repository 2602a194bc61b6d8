// What abilities throw: bodies from pools that fly, hit, come to rest and go back.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Pools/deck-templates.h"
#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Explosions/explosions.h"

namespace Talvero::Ottrel::Gameplay {

class DeckProjectileTemplateProvider final : public DeckPoolableTemplateProvider<Projectile> {
 public:
  using DeckPoolableTemplateProvider::DeckPoolableTemplateProvider;

 protected:
  std::vector<std::string> AddressesIn(const EffectConfigurationBase& effect) const override;
};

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
using ProjectileCollisionQueue = ValueContextCollectionBase<ProjectileCollisionContext>;

struct DiscardProjectileContext {
  Ref<Gameplay::Projectile> Projectile;
};
using ProjectileDiscardQueue = ReferenceContextCollectionBase<DiscardProjectileContext>;

// Two of a volley, which don't count as hits to each other for a moment.
struct IgnoreProjectileCollision {
  Ref<Projectile> Projectile1, Projectile2;
  float RemainingTime = 0;
};
using IgnoreProjectileCollisions = ReferenceContextCollectionBase<IgnoreProjectileCollision>;

class ActiveProjectileSystem final : public GameplaySystemBase {
 public:
  ActiveProjectileSystem();
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Collect(const ProjectileCollisionContext& hit);
  void TakeHits(ActiveProjectileContext& projectile);
  bool HasEnded(ActiveProjectileContext& projectile, float seconds) const;

  Needs<ActiveProjectilesQueue> active;
  Needs<ProjectileCollisionQueue> hits;
  Needs<IgnoreProjectileCollisions> ignored;
  Needs<ProjectileDiscardQueue> discards;
  NeedsAll<IRigidbodyCaptor> captors;
};

class ProjectileDiscardSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ProjectileDiscardQueue> discards;
  Needs<ProjectileCollisionQueue> hits;
  Needs<ProjectilePool> pool;
  Needs<IModifierProvider> modifiers;
  Needs<IExplosionExecutor> explosions;
  NeedsAll<IRigidbodyCaptor> captors;
};

}  // namespace Talvero::Ottrel::Gameplay
