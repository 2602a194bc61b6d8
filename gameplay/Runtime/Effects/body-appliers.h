// What abilities do to the body of their hero: dash, drop, grow heavy, swell, vanish.
#pragma once

#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Abilities/abilities.h"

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

// --- gravity

// --- size

// An object on its way to another size; its curve goes from 1, where it starts, to 0, where it ends.
struct SceneObjectScaleContext {
  Ref<Engine::SceneObject> SceneObject;
  Vec3 StartingScale{1}, TargetScale{1};
  float Duration = 0, ElapsedTime = 0;  // seconds
  Curve AnimationCurve;
};
using SceneObjectScaling = ReferenceContextCollectionBase<SceneObjectScaleContext>;

}  // namespace Talvero::Ottrel::Gameplay
