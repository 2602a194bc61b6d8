// Carries out the effects of abilities: one applier for each kind of effect, found by it.
//
//   class SetVelocityApplier final : public EffectApplierBase<SetVelocity> {
//     void ApplyInternal(const SetVelocity& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;
//   };
//   ROOM_SERVICES(SetVelocityApplier)
#pragma once

#include <typeindex>

#include "game-commons/Runtime/Parameters/operations.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "gameplay/Runtime/Abilities/abilities.h"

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

}  // namespace Talvero::Ottrel::Gameplay
