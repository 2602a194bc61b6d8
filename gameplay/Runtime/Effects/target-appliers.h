// Abilities that act on what lies around the hero: first targets are marked, then they are pulled, held or tied.
#pragma once

#include "game-commons/Runtime/Effects/target-effects.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"

namespace Talvero::Ottrel::Gameplay {

// On enemies: how large they count.
class TargetSize : public Component {
 public:
  float size = 1;
  DESCRIBE(TargetSize, (Component), size)
};

class MarkTargetsApplier final : public EffectApplierBase<MarkTargetsInRange> {
 protected:
  void ApplyInternal(const MarkTargetsInRange& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<AbilityTargets> targets;
  Needs<IModifierProvider> modifiers;
};

// An effect at work on one marked target.
struct TargetAction {
  Body& Target;
  const AbilityExecutionContext& Ability;
  AbilityLifecycle Phase;
  const IParameterProvider& Parameters;
};
void Act(const PullTargets& effect, const TargetAction& on);
void Act(const MakeTargetsKinematic& effect, const TargetAction& on);
void Act(const SetTargetsGravityScale& effect, const TargetAction& on);
void Act(const SetTargetsSpeedCurve& effect, const TargetAction& on);

template <class TEffect>
class TargetApplier final : public EffectApplierBase<TEffect> {
 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    for (const AbilityTargetContext& target : targets->GetTargets(ability.Serial))
      if (target.TargetBody) Act(effect, {*target.TargetBody, ability, phase, *this->parameters});
  }

 private:
  Needs<AbilityTargets> targets;
};

// --- tied to the hero, until the end of the ability or until it tears

struct TemporaryJointContext {
  int ExecutionContext = 0;  // the ability's serial
  Ref<Engine::Joint> Joint;
};
class TemporaryJoints final : public ReferenceContextCollectionBase<TemporaryJointContext>, public IAbilityRecords {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  FixedJoint& Tie(const AbilityExecutionContext& ability, const Ref<Body>& other);
  void Forget(int ability) override;
};

class AttachSpringToTargetsApplier final : public EffectApplierBase<AttachSpringToTargets> {
 protected:
  void ApplyInternal(const AttachSpringToTargets& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<AbilityTargets> targets;
  Needs<TemporaryJoints> joints;
};

}  // namespace Talvero::Ottrel::Gameplay
