// What abilities do to the body of their hero: dash, drop, grow heavy, swell, vanish.
#pragma once

#include "game-commons/Runtime/Effects/body-effects.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"

namespace Talvero::Ottrel::Gameplay {

// An effect at work on a caster.
struct CasterAction {
  Gameplay::Caster& Caster;
  Engine::Body& Body;
  AbilityExecutionContext& Ability;
  AbilityLifecycle Phase;
  const IParameterProvider& Parameters;

  template <class TParameter>
  auto Get(const TParameter& parameter) const {
    return Parameters.Get(Caster.id, parameter);
  }
};

// Effects that need nothing but the caster.
void Act(const ApplyForce& effect, const CasterAction& on);
void Act(const AddTorque& effect, const CasterAction& on);
void Act(const SetSpeed& effect, const CasterAction& on);
void Act(const SetRelativeSpeed& effect, const CasterAction& on);
void Act(const SetVelocity& effect, const CasterAction& on);
void Act(const SetFacing& effect, const CasterAction& on);
void Act(const FreezeRotation& effect, const CasterAction& on);
void Act(const BecomeKinematic& effect, const CasterAction& on);
void Act(const BecomeStatic& effect, const CasterAction& on);
void Act(const BecomeTrigger& effect, const CasterAction& on);
void Act(const BypassObstacles& effect, const CasterAction& on);
void Act(const MultiplyMass& effect, const CasterAction& on);
void Act(const SetScale& effect, const CasterAction& on);
void Act(const ResetCharacterCollision& effect, const CasterAction& on);
void Act(const SetAnimatorPostActivation& effect, const CasterAction& on);
void Act(const DisableCaster& effect, const CasterAction& on);

template <class TEffect>
class CasterApplier final : public EffectApplierBase<TEffect> {
 public:
  using EffectApplierBase<TEffect>::EffectApplierBase;

 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    const AbilityCastingContext& casting = ability.AbilityCastingContext;
    if (casting.Caster && casting.CasterBody)
      Act(effect, {*casting.Caster, *casting.CasterBody, ability, phase, *this->parameters});
  }
};

// Takes the hero out of play.
class RemoveCasterApplier final : public EffectApplierBase<RemoveCaster> {
 protected:
  void ApplyInternal(const RemoveCaster& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<InFlightCharacterQueue> inFlight;
  Needs<CasterDiscardQueue> discards;
};

// What it overlaps counts as hit, though it flies through.
class CheckOverlapApplier final : public EffectApplierBase<CheckOverlap> {
 protected:
  void ApplyInternal(const CheckOverlap& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<CasterCollisionQueue> collisions;
};

// --- gravity

struct GravityScaleContext {
  int ExecutionContext = 0;  // the ability's serial
  Ref<Body> Rigidbody;
  float GravityScale = 1;  // before it
};
using GravityScaleContexts = ReferenceContextCollectionBase<GravityScaleContext>;

class SetGravityMultiplierApplier final : public EffectApplierBase<SetGravityMultiplier> {
 protected:
  void ApplyInternal(const SetGravityMultiplier& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<GravityScaleContexts> changed;
};

// --- size

struct CasterScaleContext {
  int ExecutionContext = 0;  // the ability's serial
  Vec3 OriginalScale{1};
};
using CasterScaling = ReferenceContextCollectionBase<CasterScaleContext>;

// An object on its way to another size; its curve goes from 1, where it starts, to 0, where it ends.
struct SceneObjectScaleContext {
  Ref<Engine::SceneObject> SceneObject;
  Vec3 StartingScale{1}, TargetScale{1};
  float Duration = 0, ElapsedTime = 0;  // seconds
  Curve AnimationCurve;
};
using SceneObjectScaling = ReferenceContextCollectionBase<SceneObjectScaleContext>;

class SceneObjectScalingSystem final : public GameplaySystemBase {
 public:
  void LateUpdate(float deltaTime) override;

 private:
  Needs<SceneObjectScaling> scaling;
};

class MultiplyScaleApplier final : public EffectApplierBase<MultiplyScale> {
 protected:
  void ApplyInternal(const MultiplyScale& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  void Swell(const MultiplyScale& effect, const AbilityExecutionContext& ability, const CasterScaleContext& before);

  Needs<CasterScaling> casters;
  Needs<SceneObjectScaling> scaling;
  Needs<IFeedbackController> feedback;
  NeedsAll<ICharacterAbilityDisabler> disablers;
};

// What is growing, and how fast: parts of its first size a second.
struct CasterGrowthContext {
  Ref<Gameplay::Caster> Caster;
  Vec2 Growth{0};
};
using GrowingCasters = ReferenceContextCollectionBase<CasterGrowthContext>;

class GrowApplier final : public EffectApplierBase<Grow> {
 protected:
  void ApplyInternal(const Grow& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<IModifierProvider> modifiers;
  Needs<GrowingCasters> growing;
};

class CasterGrowthSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<GrowingCasters> growing;
};

}  // namespace Talvero::Ottrel::Gameplay
