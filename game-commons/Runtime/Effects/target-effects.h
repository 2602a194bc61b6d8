// What an ability does to others that it has picked: MarkTargetsInRange picks them, the rest act on them.
#pragma once

#include "engine/physics/physics.h"
#include "game-commons/Runtime/Effects/body-effects.h"

namespace Talvero::Ottrel::Commons::inline Effects {

class MarkTargetsInRange : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Parameter<float, "mark_targets_in_range_radius"> Radius;
  LayerMask affectedLayers;
  float sizeCutoff = 0;
  DESCRIBE(MarkTargetsInRange, (EffectConfigurationBase), Radius, affectedLayers, sizeCutoff)
};

class PullTargets : public EffectConfigurationBase {
 public:
  float amount = 0;
  ForceMode forceMode = ForceMode::Force;
  float referenceDistance = 1;
  bool inverseScale = true;
  DESCRIBE(PullTargets, (EffectConfigurationBase), amount, forceMode, referenceDistance, inverseScale)
};

class AttachSpringToTargets : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Parameter<float, "attach_spring_to_targets_spring_break_force"> springBreakForce;
  // For a softer tie, which the game doesn't make yet.
  Parameter<float, "attach_spring_to_targets_spring_damping"> springDamping;
  Parameter<float, "attach_spring_to_targets_spring_frequency"> springFrequency;
  Parameter<float, "attach_spring_to_targets_distance"> distance;
  DESCRIBE(AttachSpringToTargets, (EffectConfigurationBase), springBreakForce, springDamping, springFrequency, distance)
};

class MakeTargetsKinematic : public EffectConfigurationBase, public ISpanningEffect {
 public:
  DESCRIBE(MakeTargetsKinematic, (EffectConfigurationBase))
};

class SetTargetsGravityScale : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Parameter<float, "set_targets_gravity_scale_value"> Value;
  bool RevertOnEnd = true;
  DESCRIBE(SetTargetsGravityScale, (EffectConfigurationBase), Value, RevertOnEnd)
};

class SetTargetsSpeedCurve : public EffectConfigurationBase {
 public:
  Curve speedCurve;
  DESCRIBE(SetTargetsSpeedCurve, (EffectConfigurationBase), speedCurve)
};

class InflateTargets : public EffectConfigurationBase {
 public:
  Parameter<float, "inflate_targets_amount"> Amount;
  Parameter<float, "inflate_targets_duration"> Duration;
  Parameter<int, "inflate_targets_count"> Count = 3;
  Curve ScaleCurve;
  DESCRIBE(InflateTargets, (EffectConfigurationBase), Amount, Duration, Count, ScaleCurve)
};

struct DamageMultiplier {
  LayerMask Layers;
  float Multiplier = 0;
  DESCRIBE(DamageMultiplier, (), Layers, Multiplier)
};
struct InflateTargetsDamageMultiplier {
  LayerMask TargetLayers;
  Commons::DamageMultiplier DamageMultiplier;
  DESCRIBE(InflateTargetsDamageMultiplier, (), TargetLayers, DamageMultiplier)
};

class InflateTargetsWithProjectiles : public InflateTargets {
 public:
  Parameter<float, "inflate_targets_with_projectiles_speed"> Speed = 20;
  Parameter<float, "inflate_targets_with_projectiles_hit_force"> HitForce = 10;
  Parameter<bool, "inflate_targets_with_projectiles_pop_balloons"> PopBalloons = true;
  Parameter<bool, "inflate_targets_inflate_blocks"> InflateBlocks = false;
  Parameter<float, "inflate_targets_target_gravity_scale"> TargetGravityScale = -0.2f;
  Parameter<bool, "inflate_targets_with_projectiles_insta_kill_enemies"> InstaKillEnemies = false;
  InflateTargetsDamageMultiplier DamageMultipliersWhileInflating, DamageMultipliersWhileInflated;
  Ref<SceneObject> ProjectileTemplate;
  float ZPosition = -3;
  DESCRIBE(InflateTargetsWithProjectiles, (InflateTargets), Speed, HitForce, PopBalloons, InflateBlocks,
           TargetGravityScale, InstaKillEnemies, DamageMultipliersWhileInflating, DamageMultipliersWhileInflated,
           ProjectileTemplate, ZPosition)
};

// No gameplay acts on it yet.
class GiveDamageTakenMultiplier : public EffectConfigurationBase, public ISpanningEffect {
 public:
  float damageMultiplier = 0;
  LayerMask layers;
  bool RevertOnEnd = true;
  DESCRIBE(GiveDamageTakenMultiplier, (EffectConfigurationBase), damageMultiplier, layers, RevertOnEnd)
};

}  // namespace Talvero::Ottrel::Commons::inline Effects
