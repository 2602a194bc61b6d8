// Abilities that throw things. One effect makes a wave of them; those after it place, push or speed it up.
#pragma once

#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Effects/effect-applier.h"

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

}  // namespace Talvero::Ottrel::Gameplay
