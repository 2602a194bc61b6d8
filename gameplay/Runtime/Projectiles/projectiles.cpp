#include "gameplay/Runtime/Projectiles/projectiles.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Pools/deck-templates.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/Runtime/Physics/physics-material-pool.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

using ProjectileCollisionQueue = ValueContextCollectionBase<ProjectileCollisionContext>;

struct DiscardProjectileContext {
  Ref<Gameplay::Projectile> Projectile;
};

using ProjectileDiscardQueue = ReferenceContextCollectionBase<DiscardProjectileContext>;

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
  Needs<ModifierCache> modifiers;
  Needs<IPhysicsMaterialPool> materials;
  Needs<IExplosionExecutor> explosions;
  NeedsAll<IRigidbodyCaptor> captors;
};

class DeckProjectileTemplateProvider final : public DeckPoolableTemplateProvider<Projectile> {
 protected:
  std::vector<Projectile*> TemplatesIn(const EffectConfigurationBase& effect) const override;
};

std::vector<Projectile*> DeckProjectileTemplateProvider::TemplatesIn(const EffectConfigurationBase& effect) const {
  const auto* volley = dynamic_cast<const SpawnProjectiles*>(&effect);
  if (!volley) return {};
  return {&Assets::Component<Projectile>(volley->templateAddress.baseValue.address)};
}

void Projectile::OnReset() {
  rigidbody2d->SetAngularVelocity(0);
  rigidbody2d->SetVelocity(Vec2(0));
  rigidbody2d->SetSimulated(true);
  ResetOutOfBounds();
}

void Projectile::OnContactBegin(const Contact& contact) {
  MessageBus<ProjectileCollisionContext>::SendMessage({.Projectile = this,
                                                       .Other = contact.otherObject,
                                                       .RelativeVelocity = contact.relativeVelocity,
                                                       .Position = contact.pointCount ? contact.points[0] : Vec2(0)});
}

// --- in play

ActiveProjectileSystem::ActiveProjectileSystem() {
  MessageBus<ProjectileCollisionContext>::RegisterListener(
      *this, [this](const ProjectileCollisionContext& hit) { Collect(hit); });
}

void ActiveProjectileSystem::Collect(const ProjectileCollisionContext& hit) {
  const Ref<Projectile> other = hit.Other->Get<Projectile>();
  const auto isPair = [&](const IgnoreProjectileCollision& pair) {
    return (pair.Projectile1 == hit.Projectile && pair.Projectile2 == other) ||
           (pair.Projectile2 == hit.Projectile && pair.Projectile1 == other);
  };
  if (!other || !ignored->Any(isPair)) hits->Create(hit);
}

void ActiveProjectileSystem::FixedUpdate(float fixedDeltaTime) {
  ignored->RemoveAll([=](IgnoreProjectileCollision& pair) { return (pair.RemainingTime -= fixedDeltaTime) <= 0; });
  for (ActiveProjectileContext& projectile : active->Values()) {
    if (IsHeld(captors, projectile.Projectile->rigidbody2d)) continue;
    TakeHits(projectile);
    if (!HasEnded(projectile, fixedDeltaTime)) continue;
    discards->Create({projectile.Projectile});
    active->SafeRemove(projectile);
  }
}

void ActiveProjectileSystem::TakeHits(ActiveProjectileContext& projectile) {
  for (const ProjectileCollisionContext& hit : hits->Values()) {
    if (hit.Projectile != projectile.Projectile) continue;
    hits->SafeRemove(hit);
    ++projectile.CollisionCount;
    if (projectile.OnCollisionCallback) projectile.OnCollisionCallback(projectile);
  }
}

bool ActiveProjectileSystem::HasEnded(ActiveProjectileContext& projectile, float seconds) const {
  constexpr float RestingSpeedSquared = 0.1f, LongestRest = 2;
  const Body& body = *projectile.Projectile->rigidbody2d;
  const Vec2 velocity = body.Velocity();
  projectile.InactiveTime = glm::dot(velocity, velocity) < RestingSpeedSquared ? projectile.InactiveTime + seconds : 0;
  return !body.Simulated() || body.Asleep() || projectile.InactiveTime > LongestRest;
}

// --- back to the pool

void ProjectileDiscardSystem::Update(float deltaTime) {
  for (const DiscardProjectileContext& discard : discards->Values()) {
    const Ref<Projectile>& projectile = discard.Projectile;
    if (IsHeld(captors, projectile->rigidbody2d)) continue;
    if (const auto* explosive = modifiers->TryGetModifier<GainExplosiveProjectiles>())
      explosions->Execute(explosive->ExplosionParameters, projectile->object->Position(), projectile->rigidbody2d);
    for (const ProjectileCollisionContext& hit : hits->Values())  // they aren't for its next flight
      if (hit.Projectile == projectile) hits->SafeRemove(hit);
    materials->TakeFrom(*projectile->rigidbody2d);
    pool->Discard(projectile);
    discards->SafeRemove(discard);
  }
}

REGISTER(Projectile)

ROOM_SYSTEMS(ActiveProjectileSystem, ProjectileDiscardSystem)
ROOM_SERVICES(DeckProjectileTemplateProvider, ProjectilePool)
ROOM_QUEUE(ActiveProjectilesQueue, 16)
ROOM_QUEUE(ProjectileCollisionQueue, 32)
ROOM_QUEUE(ProjectileDiscardQueue, 16)
ROOM_QUEUE(IgnoreProjectileCollisions, 5)

}  // namespace Talvero::Ottrel::Gameplay
