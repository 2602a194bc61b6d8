// Abilities that throw things. One effect makes a wave of them; those after it place, push or speed it up.
#pragma once

#include "gameplay/Runtime/Characters/character-properties.h"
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
class AbilitySpawns final : public ReferenceContextCollectionBase<AbilitySpawnedObject>, public IAbilityRecords {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  void Forget(int ability) override {
    RemoveAll([=](const AbilitySpawnedObject& spawned) { return spawned.SourceAbility == ability; });
  }
};

// Makes a wave around its caster. It doesn't count as hitting the caster that it comes out of.
template <class TEffect>
class SpawnPoolableObjectsApplier : public EffectApplierBase<TEffect> {
 public:
  SpawnPoolableObjectsApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilitySpawns> spawns,
                              std::shared_ptr<IgnoreCasterCollisions> ignoredByCasters)
      : EffectApplierBase<TEffect>(std::move(parameters)),
        spawns(std::move(spawns)),
        ignoredByCasters(std::move(ignoredByCasters)) {}

 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
    if (!caster) return;
    const int count = this->parameters->Get(caster->id, effect.SpawnCount) + BonusCount();
    std::vector<Ref<Body>> wave;
    for (int i = 0; i < count; ++i) {
      const Ref<Body> body = Spawn(effect, *caster, Flat(caster->object->Position()));
      ignoredByCasters->Create(
          {.Caster = caster, .Collider = body->object->template Get<Collider>(), .RemainingTime = 0.5f});
      spawns->Create({.SourceAbility = ability.Serial, .SpawnedBody = body, .SpawnIndex = i, .WaveSize = count});
      wave.push_back(body);
    }
    OnAllSpawned(wave);
  }
  virtual int BonusCount() const { return 0; }
  virtual Ref<Body> Spawn(const TEffect& effect, const Caster& caster, Vec2 place) = 0;
  virtual void OnAllSpawned(const std::vector<Ref<Body>>& wave) {}

 private:
  const std::shared_ptr<AbilitySpawns> spawns;
  const std::shared_ptr<IgnoreCasterCollisions> ignoredByCasters;
};

class SpawnProjectilesApplier final : public SpawnPoolableObjectsApplier<SpawnProjectiles> {
 public:
  SpawnProjectilesApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilitySpawns> spawns,
                          std::shared_ptr<IgnoreCasterCollisions> ignoredByCasters,
                          std::shared_ptr<ProjectilePool> pool, std::shared_ptr<ActiveProjectilesQueue> active,
                          std::shared_ptr<IgnoreProjectileCollisions> ignored,
                          std::shared_ptr<IModifierProvider> modifiers, std::shared_ptr<IExplosionExecutor> explosions,
                          std::shared_ptr<IPowerScaleProvider> powerScale)
      : SpawnPoolableObjectsApplier(std::move(parameters), std::move(spawns), std::move(ignoredByCasters)),
        pool(std::move(pool)),
        active(std::move(active)),
        ignored(std::move(ignored)),
        modifiers(std::move(modifiers)),
        explosions(std::move(explosions)),
        powerScale(std::move(powerScale)) {}

 protected:
  int BonusCount() const override { return modifiers->GetIntValue<BoostProjectileCount>(); }
  Ref<Body> Spawn(const SpawnProjectiles& effect, const Caster& caster, Vec2 place) override;
  void OnAllSpawned(const std::vector<Ref<Body>>& volley) override;

 private:
  void ExplodeOnCollision(const SpawnProjectiles& effect, ActiveProjectileContext& projectile,
                          const Ref<SceneObject>& indicator);

  const std::shared_ptr<ProjectilePool> pool;
  const std::shared_ptr<ActiveProjectilesQueue> active;
  const std::shared_ptr<IgnoreProjectileCollisions> ignored;
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<IExplosionExecutor> explosions;
  const std::shared_ptr<IPowerScaleProvider> powerScale;
};

// Copies of anything, which nobody moves or takes back.
class SpawnObjectApplier final : public EffectApplierBase<SpawnObjectEffect> {
 public:
  using EffectApplierBase::EffectApplierBase;

 protected:
  void ApplyInternal(const SpawnObjectEffect& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;
};

// More of the hero, who fan out beside it and do all that it does, but this.
class DuplicateAbilityApplier final : public EffectApplierBase<DuplicateAbility> {
 public:
  DuplicateAbilityApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<ICharacterPool> pool,
                          std::shared_ptr<ICharacterCollection> characters,
                          std::shared_ptr<ICharacterProperties> properties,
                          std::shared_ptr<IModifierProvider> modifiers,
                          std::shared_ptr<AbilityActivationQueue> activations,
                          std::shared_ptr<CasterDiscardQueue> discards)
      : EffectApplierBase(std::move(parameters)),
        pool(std::move(pool)),
        characters(std::move(characters)),
        properties(std::move(properties)),
        modifiers(std::move(modifiers)),
        activations(std::move(activations)),
        discards(std::move(discards)) {}

 protected:
  void ApplyInternal(const DuplicateAbility& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<ICharacterPool> pool;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<ICharacterProperties> properties;
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<AbilityActivationQueue> activations;
  const std::shared_ptr<CasterDiscardQueue> discards;
};

// --- what happens to a wave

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
  WaveApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilitySpawns> spawns,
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
  const std::shared_ptr<AbilitySpawns> spawns;
  const std::shared_ptr<IModifierProvider> modifiers;
};

}  // namespace Talvero::Ottrel::Gameplay
