#include "gameplay/Runtime/Effects/spawning-appliers.h"

#include "engine/random.h"

namespace Talvero::Ottrel::Gameplay {

// --- a volley

void SpawnProjectilesApplier::ApplyInternal(const SpawnProjectiles& effect, AbilityExecutionContext& ability,
                                            AbilityLifecycle phase) {
  constexpr float FreeOfCaster = 0.5f, FreeOfEachOther = 1;  // seconds
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;

  const int count = parameters->Get(caster->id, effect.SpawnCount) + modifiers->GetIntValue<BoostProjectileCount>();
  std::vector<Ref<Projectile>> volley;
  for (int i = 0; i < count; ++i) {
    const Ref<Projectile> projectile = Spawn(effect, *caster);
    for (const Ref<Projectile>& other : volley)
      ignored->Create({.Projectile1 = projectile, .Projectile2 = other, .RemainingTime = FreeOfEachOther});
    ignoredByCasters->Create(
        {.Caster = caster, .Collider = projectile->object->Get<Collider>(), .RemainingTime = FreeOfCaster});
    spawns->Create(
        {.SourceAbility = ability.Serial, .SpawnedBody = projectile->rigidbody2d, .SpawnIndex = i, .WaveSize = count});
    volley.push_back(projectile);
  }
}

Ref<Projectile> SpawnProjectilesApplier::Spawn(const SpawnProjectiles& effect, const Caster& caster) {
  const Ref<Projectile> projectile = pool->GetByAddress(parameters->Get(caster.id, effect.templateAddress));
  projectile->object->SetLocalScale(parameters->Get(caster.id, effect.Scale));
  projectile->object->SetPosition(Vec3(caster.characterRigidbody->Position(), 0));

  Body& body = *projectile->rigidbody2d;
  body.SetMass(parameters->Get(caster.id, effect.Mass) * powerScale->Get());
  body.SetGravityScale(parameters->Get(caster.id, effect.GravityScale));
  auto material = std::make_shared<PhysicsMaterial>(body.Material() ? *body.Material() : PhysicsMaterial());
  material->bounciness = parameters->Get(caster.id, effect.Bounciness);
  body.SetMaterial(std::move(material));

  ActiveProjectileContext& context = active->Create({.Projectile = projectile});
  if (parameters->Get(caster.id, effect.ExplodeOnCollision)) ExplodeOnCollision(effect, context);
  return projectile;
}

void SpawnProjectilesApplier::ExplodeOnCollision(const SpawnProjectiles& effect, ActiveProjectileContext& projectile) {
  const Ref<SceneObject> indicator = projectile.Projectile->object->Child(effect.ExplosionIndicatorKey);
  if (indicator) indicator->SetActive(true);
  projectile.OnCollisionCallback = [explosions = explosions, explosion = effect.CollisionExplosion, indicator,
                                    removes = effect.ExplosionRemovesProjectile](ActiveProjectileContext& hit) {
    if (hit.CollisionCount != 1) return;
    explosions->Execute(explosion, hit.Projectile->object->Position(), hit.Projectile->rigidbody2d);
    if (indicator) indicator->SetActive(false);
    if (removes) hit.Projectile->rigidbody2d->SetSimulated(false);
  };
}

// --- what happens to it

void Arrange(const SpawnInRadius& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  const float step = effect.spread / static_cast<float>(spawned.WaveSize);
  spawned.Orientation = Random::Range(-effect.noise, effect.noise) + effect.angleFromForward +
                        step * static_cast<float>(spawned.SpawnIndex) +
                        (effect.locallyOriented ? by.Caster.object->Rotation() : 0);
  Body& body = *spawned.SpawnedBody;
  body.SetRotation(spawned.Orientation);
  body.SetPosition(body.Position() + effect.radius * Rotated(Vec2(1, 0), spawned.Orientation));
}

void Arrange(const SpawnImpulse& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  const float impulse = by.Parameters.Get(by.Caster.id, effect.impulse);
  spawned.SpawnedBody->Push(Rotated(Vec2(1, 0), spawned.Orientation + effect.angle) * impulse *
                                by.Modifiers.GetFloatMultiplierValue<BoostFiringVelocity>(),
                            Force::Impulse);
}

void Arrange(const SpawnSpeed& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  spawned.SpawnedBody->SetVelocity(Rotated(Vec2(1, 0), spawned.Orientation) *
                                   by.Parameters.Get(by.Caster.id, effect.speed));
}

void Arrange(const SpawnRetainCasterVelocity& effect, AbilitySpawnedObject& spawned, const WaveAction& by) {
  const Vec2 kept = by.Caster.characterRigidbody->Velocity() * by.Parameters.Get(by.Caster.id, effect.multiplier);
  if (!effect.ignoreDirection) return spawned.SpawnedBody->SetVelocity(kept);
  const float speed = effect.forceMinSpeed ? std::max(glm::length(kept), effect.minSpeed) : glm::length(kept);
  spawned.SpawnedBody->SetVelocity(spawned.SpawnedBody->object->Right() * speed);
}

}  // namespace Talvero::Ottrel::Gameplay
