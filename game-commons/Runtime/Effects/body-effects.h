// What an ability does to the hero itself.
#pragma once

#include "commons/names.h"
#include "engine/physics/physics.h"
#include "game-commons/Runtime/Effects/effect.h"

namespace Talvero::Ottrel::Commons::inline Effects {

BOOST_DEFINE_ENUM_CLASS(ForceMode, Force, Impulse)

// --- motion

class ApplyForce : public EffectConfigurationBase {
 public:
  Parameter<Vec2, "apply_force_force"> Force;
  Commons::ForceMode ForceMode = Commons::ForceMode::Force;
  bool WorldSpace = true;
  DESCRIBE(ApplyForce, (EffectConfigurationBase), Force, ForceMode, WorldSpace)
};

class AddTorque : public EffectConfigurationBase {
 public:
  Parameter<float, "apply_torque_value"> Value;
  DESCRIBE(AddTorque, (EffectConfigurationBase), Value)
};

class AddPropulsion : public EffectConfigurationBase {
 public:
  Parameter<float, "add_propulsion_duration"> Duration;
  Parameter<float, "add_propulsion_force"> Force;
  Curve ForceOverTime, ScaleOverTime;
  bool RevertPostActivationOnEnd = true;
  std::string TransformName = "PropulsionTransform";  // the child it pushes from
  EffectName VfxKey;
  float Frequency = 0.25f, MaxAngleDelta = 90;
  DESCRIBE(AddPropulsion, (EffectConfigurationBase), Duration, Force, ForceOverTime, ScaleOverTime,
           RevertPostActivationOnEnd, TransformName, VfxKey, Frequency, MaxAngleDelta)
};

class SetSpeed : public EffectConfigurationBase {
 public:
  Parameter<float, "set_speed_linear_speed"> LinearSpeed;
  bool onlyIfLower = false, resetAngularVelocity = false;
  DESCRIBE(SetSpeed, (EffectConfigurationBase), LinearSpeed, onlyIfLower, resetAngularVelocity)
};

class SetRelativeSpeed : public EffectConfigurationBase {
 public:
  float speedMultiplier = 1;
  DESCRIBE(SetRelativeSpeed, (EffectConfigurationBase), speedMultiplier)
};

class SetVelocity : public EffectConfigurationBase {
 public:
  Parameter<Vec2, "set_velocity_velocity"> Velocity;
  DESCRIBE(SetVelocity, (EffectConfigurationBase), Velocity)
};

class SetGravityMultiplier : public EffectConfigurationBase, public ISpanningEffect {
 public:
  float gravityMultiplier = 1;
  bool revertOnEnd = true;
  DESCRIBE(SetGravityMultiplier, (EffectConfigurationBase), gravityMultiplier, revertOnEnd)
};

class SetFacing : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Parameter<bool, "set_facing_enabled"> Enabled = false;
  Parameter<Vec2, "set_facing_direction"> Direction = Vec2(1, 0);
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(SetFacing, (EffectConfigurationBase), Enabled, Direction)
};

// --- how its body behaves

class FreezeRotation : public EffectConfigurationBase, public ISpanningEffect {
 public:
  DESCRIBE(FreezeRotation, (EffectConfigurationBase))
};
class BecomeKinematic : public EffectConfigurationBase, public ISpanningEffect {
 public:
  DESCRIBE(BecomeKinematic, (EffectConfigurationBase))
};
class BecomeStatic : public EffectConfigurationBase, public ISpanningEffect {
 public:
  DESCRIBE(BecomeStatic, (EffectConfigurationBase))
};
class BecomeTrigger : public EffectConfigurationBase, public ISpanningEffect {
 public:
  DESCRIBE(BecomeTrigger, (EffectConfigurationBase))
};

class BypassObstacles : public EffectConfigurationBase, public ISpanningEffect {
 public:
  LayerMask layers;
  DESCRIBE(BypassObstacles, (EffectConfigurationBase), layers)
};

class CheckOverlap : public EffectConfigurationBase {
 public:
  LayerMask overlapLayers;
  DESCRIBE(CheckOverlap, (EffectConfigurationBase), overlapLayers)
};

// --- size and mass

class MultiplyMass : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Parameter<float, "multiply_mass_multiplier"> Multiplier = 1;
  bool RevertOnEnd = true;
  DESCRIBE(MultiplyMass, (EffectConfigurationBase), Multiplier, RevertOnEnd)
};

class MultiplyScale : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Parameter<float, "multiply_scale_multiplier"> Multiplier = 1;
  Engine::Curve Curve;
  Parameter<bool, "multiply_scale_revert_on_end"> RevertOnEnd = true;
  Engine::Curve RevertCurve;
  float RevertDuration = 0;
  FeedbackName ActivationFeedback;
  DESCRIBE(MultiplyScale, (EffectConfigurationBase), Multiplier, Curve, RevertOnEnd, RevertCurve, RevertDuration,
           ActivationFeedback)
};

class SetScale : public EffectConfigurationBase {
 public:
  Parameter<float, "set_scale_multiplier"> Multiplier = 1;
  DESCRIBE(SetScale, (EffectConfigurationBase), Multiplier)
};

class Grow : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Vec2 direction{0};
  float rate = 0;
  DESCRIBE(Grow, (EffectConfigurationBase), direction, rate)
};

// --- when it acts, and its place in the room

class ActivationOnImpact : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Parameter<float, "activation_on_impact_delay"> Delay;
  float relativeVelocityCutoff = 0;  // compared with the square of the speed
  Parameter<bool, "activation_on_impact_enabled"> Enabled;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(ActivationOnImpact, (EffectConfigurationBase), Delay, relativeVelocityCutoff, Enabled)
};
class ActivationOnSpawn : public EffectConfigurationBase {
 public:
  Parameter<float, "activation_on_spawn_delay"> Delay;
  DESCRIBE(ActivationOnSpawn, (EffectConfigurationBase), Delay)
};
class DeactivateOnImpact : public EffectConfigurationBase {
 public:
  DESCRIBE(DeactivateOnImpact, (EffectConfigurationBase))
};
class ResetCharacterCollision : public EffectConfigurationBase {
 public:
  DESCRIBE(ResetCharacterCollision, (EffectConfigurationBase))
};
class DisableCaster : public EffectConfigurationBase {
 public:
  DESCRIBE(DisableCaster, (EffectConfigurationBase))
};

class RemoveCaster : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Parameter<float, "remove_caster_delay"> Delay = 0;
  Parameter<bool, "remove_caster_enabled"> Enabled = true;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(RemoveCaster, (EffectConfigurationBase), Delay, Enabled)
};

class SetAnimatorPostActivation : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Parameter<bool, "set_animator_bool_enabled"> Enabled;
  Parameter<bool, "set_animator_bool_value"> Value;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(SetAnimatorPostActivation, (EffectConfigurationBase), Enabled, Value)
};

}  // namespace Talvero::Ottrel::Commons::inline Effects
