// Carries out the effects of abilities: one applier for each kind of effect, found by it.
//
//   class SetVelocityApplier final : public EffectApplierBase<SetVelocity> {
//    public:
//     using EffectApplierBase::EffectApplierBase;
//     void ApplyInternal(const SetVelocity& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;
//   };
#pragma once

#include <typeindex>
#include <unordered_map>

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"

namespace Talvero::Ottrel::Gameplay {

struct IEffectApplier {
  virtual std::type_index EffectType() const = 0;
  // False when the effect is switched off for the caster.
  virtual bool TryApply(const EffectConfigurationBase& effect, AbilityExecutionContext& ability,
                        AbilityLifecycle phase) = 0;
};

struct IEffectApplierProvider {
  virtual IEffectApplier* TryGetEffectApplier(const EffectConfigurationBase& effect) const = 0;  // of exactly its kind
  // All effects of an ability that take part in a phase. One that spans it acts at its beginning and end.
  void Apply(AbilityExecutionContext& ability, AbilityLifecycle phase) const;
};

class EffectApplierProvider final : public virtual Service, public IEffectApplierProvider {
 public:
  explicit EffectApplierProvider(std::vector<std::shared_ptr<IEffectApplier>> appliers);  // fails for two of a kind
  IEffectApplier* TryGetEffectApplier(const EffectConfigurationBase& effect) const override;

 private:
  std::unordered_map<std::type_index, std::shared_ptr<IEffectApplier>> appliers;
};

template <class TEffect>
class EffectApplierBase : public virtual Service, public IEffectApplier {
 public:
  std::type_index EffectType() const override { return typeid(TEffect); }
  bool TryApply(const EffectConfigurationBase& effect, AbilityExecutionContext& ability,
                AbilityLifecycle phase) override {
    const auto* fitting = dynamic_cast<const TEffect*>(&effect);
    if (!fitting) return false;
    const auto* toggleable = dynamic_cast<const IToggleableEffect*>(&effect);
    if (toggleable && !parameters->Get(ability.AbilityCastingContext.Id(), toggleable->IsEnabled())) return false;
    ApplyInternal(*fitting, ability, phase);
    return true;
  }

 protected:
  virtual void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) = 0;

  Needs<IParameterProvider> parameters;
};

// --- visual effects that belong to an ability

struct EffectVfxContext {
  int ExecutionContext = 0;         // the ability's serial
  const PlayVfx* Effect = nullptr;  // that shows it
  Ref<PoolableVfx> Vfx;
};
using AbilityVfxQueue = ReferenceContextCollectionBase<EffectVfxContext>;

template <class TPlayVfx>
class SpawnVfxApplier : public EffectApplierBase<TPlayVfx> {
 protected:
  void ApplyInternal(const TPlayVfx& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;
  virtual void OnVfxSpawned(const TPlayVfx& effect, PoolableVfx& vfx, const AbilityExecutionContext& ability) {}

 private:
  void Show(const TPlayVfx& effect, AbilityExecutionContext& ability);
  void Remove(int ability, const TPlayVfx& effect);

  Needs<IVfxPoolManager> vfxPools;
  Needs<AbilityVfxQueue> shown;
  Needs<DelayedExecutionQueue> delayed;
};

class PlayVfxApplier final : public SpawnVfxApplier<PlayVfx> {
 public:
  using SpawnVfxApplier::SpawnVfxApplier;
};

// One as large as a radius.
class PlayRadialVfxApplier final : public SpawnVfxApplier<PlayRadialVfx> {
 public:
  using SpawnVfxApplier::SpawnVfxApplier;

 protected:
  void OnVfxSpawned(const PlayRadialVfx& effect, PoolableVfx& vfx, const AbilityExecutionContext& ability) override;
};

// One whose particles are told some of their numbers, by the names of their fields.
class PlayVfxGraphApplier final : public EffectApplierBase<PlayVfxGraph> {
 protected:
  void ApplyInternal(const PlayVfxGraph& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<IVfxPoolManager> vfxPools;
  Needs<DelayedExecutionQueue> delayed;
};

class PlayFeedbackApplier final : public EffectApplierBase<PlayFeedback> {
 protected:
  void ApplyInternal(const PlayFeedback& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    feedback->PlayFeedback(effect.FeedbackKey);
  }

 private:
  Needs<IFeedbackController> feedback;
};

}  // namespace Talvero::Ottrel::Gameplay
