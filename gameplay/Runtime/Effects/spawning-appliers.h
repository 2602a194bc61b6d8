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
  Needs<AbilitySpawns> spawns;
  Needs<IgnoreCasterCollisions> ignoredByCasters;
};

class SpawnProjectilesApplier final : public SpawnPoolableObjectsApplier<SpawnProjectiles> {
 protected:
  int BonusCount() const override { return modifiers->GetIntValue<BoostProjectileCount>(); }
  Ref<Body> Spawn(const SpawnProjectiles& effect, const Caster& caster, Vec2 place) override;
  void OnAllSpawned(const std::vector<Ref<Body>>& volley) override;

 private:
  void ExplodeOnCollision(const SpawnProjectiles& effect, ActiveProjectileContext& projectile,
                          const Ref<SceneObject>& indicator);

  Needs<ProjectilePool> pool;
  Needs<ActiveProjectilesQueue> active;
  Needs<IgnoreProjectileCollisions> ignored;
  Needs<IModifierProvider> modifiers;
  Needs<IExplosionExecutor> explosions;
  Needs<IPowerScaleProvider> powerScale;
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
 protected:
  void ApplyInternal(const DuplicateAbility& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<ICharacterPool> pool;
  Needs<ICharacterCollection> characters;
  Needs<ICharacterProperties> properties;
  Needs<IModifierProvider> modifiers;
  Needs<AbilityActivationQueue> activations;
  Needs<CasterDiscardQueue> discards;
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
 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
    if (!caster) return;
    for (AbilitySpawnedObject& spawned : spawns->Values())
      if (spawned.SourceAbility == ability.Serial) Arrange(effect, spawned, {*caster, *this->parameters, *modifiers});
  }

 private:
  Needs<AbilitySpawns> spawns;
  Needs<IModifierProvider> modifiers;
};

}  // namespace Talvero::Ottrel::Gameplay
