// Abilities that throw things. One effect makes a wave of them; those after it place, push or speed it up.
#pragma once

#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"

namespace Talvero::Ottrel::Gameplay {

// One of a wave.
struct AbilitySpawnedObject {
  int SourceAbility = 0;  // serial
  Ref<Body> SpawnedBody;
  int SpawnIndex = 0, WaveSize = 0;
  float Orientation = 0;  // degrees, as it was placed
};
class AbilityProjectileSpawns final : public ReferenceContextCollectionBase<AbilitySpawnedObject>,
                                      public IAbilityRecords {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  void Forget(int ability) override {
    RemoveAll([=](const AbilitySpawnedObject& spawned) { return spawned.SourceAbility == ability; });
  }
};

class SpawnProjectilesApplier final : public EffectApplierBase<SpawnProjectiles> {
 public:
  SpawnProjectilesApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<ProjectilePool> pool,
                          std::shared_ptr<ActiveProjectilesQueue> active,
                          std::shared_ptr<AbilityProjectileSpawns> spawns, std::shared_ptr<IModifierProvider> modifiers,
                          std::shared_ptr<IExplosionExecutor> explosions,
                          std::shared_ptr<IgnoreCasterCollisions> ignoredByCasters,
                          std::shared_ptr<IgnoreProjectileCollisions> ignored,
                          std::shared_ptr<IPowerScaleProvider> powerScale)
      : EffectApplierBase(std::move(parameters)),
        pool(std::move(pool)),
        active(std::move(active)),
        spawns(std::move(spawns)),
        modifiers(std::move(modifiers)),
        explosions(std::move(explosions)),
        ignoredByCasters(std::move(ignoredByCasters)),
        ignored(std::move(ignored)),
        powerScale(std::move(powerScale)) {}

 protected:
  void ApplyInternal(const SpawnProjectiles& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Ref<Projectile> Spawn(const SpawnProjectiles& effect, const Caster& caster);
  void ExplodeOnCollision(const SpawnProjectiles& effect, ActiveProjectileContext& projectile);

  const std::shared_ptr<ProjectilePool> pool;
  const std::shared_ptr<ActiveProjectilesQueue> active;
  const std::shared_ptr<AbilityProjectileSpawns> spawns;
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<IExplosionExecutor> explosions;
  const std::shared_ptr<IgnoreCasterCollisions> ignoredByCasters;
  const std::shared_ptr<IgnoreProjectileCollisions> ignored;
  const std::shared_ptr<IPowerScaleProvider> powerScale;
};

// What happens to each of a wave.
struct WaveAction {
  const Caster& Caster;
  const IParameterProvider& Parameters;
  const IModifierProvider& Modifiers;
};
void Arrange(const SpawnInRadius& effect, AbilitySpawnedObject& spawned, const WaveAction& by);
void Arrange(const SpawnImpulse& effect, AbilitySpawnedObject& spawned, const WaveAction& by);
void Arrange(const SpawnSpeed& effect, AbilitySpawnedObject& spawned, const WaveAction& by);
void Arrange(const SpawnRetainCasterVelocity& effect, AbilitySpawnedObject& spawned, const WaveAction& by);

template <class TEffect>
class WaveApplier final : public EffectApplierBase<TEffect> {
 public:
  WaveApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilityProjectileSpawns> spawns,
              std::shared_ptr<IModifierProvider> modifiers)
      : EffectApplierBase<TEffect>(std::move(parameters)), spawns(std::move(spawns)), modifiers(std::move(modifiers)) {}

 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
    if (!caster) return;
    for (AbilitySpawnedObject& spawned : spawns->Values())
      if (spawned.SourceAbility == ability.Serial) Arrange(effect, spawned, {*caster, *this->parameters, *modifiers});
  }

 private:
  const std::shared_ptr<AbilityProjectileSpawns> spawns;
  const std::shared_ptr<IModifierProvider> modifiers;
};

}  // namespace Talvero::Ottrel::Gameplay
