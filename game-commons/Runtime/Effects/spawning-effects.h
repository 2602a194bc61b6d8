// What an ability brings into the room: projectiles, gadgets, bamboo, more of the hero.
#pragma once

#include "commons/names.h"
#include "engine/scene/scene.h"
#include "game-commons/Runtime/Effects/effect.h"

namespace Talvero::Ottrel::Commons::inline Effects {

// A wave of pooled things. The effects after it, which place, push or attach them, find them by their ability.
class SpawnPoolableObjects : public EffectConfigurationBase {
 public:
  virtual IntParameter Count() const = 0;
  virtual TemplateParameter TemplateAddress() const = 0;
  DESCRIBE(SpawnPoolableObjects, (EffectConfigurationBase))
};

class SpawnGadgets : public SpawnPoolableObjects {
 public:
  Parameter<int, "spawn_gadgets_spawn_count"> SpawnCount;
  Parameter<AssetReference<SceneObject>, "spawn_gadgets_prefab_address"> templateAddress;
  IntParameter Count() const override { return SpawnCount; }
  TemplateParameter TemplateAddress() const override { return templateAddress; }
  DESCRIBE(SpawnGadgets, (SpawnPoolableObjects), SpawnCount, templateAddress)
};

class SpawnProjectiles : public SpawnPoolableObjects {
 public:
  Parameter<float, "spawn_projectiles_mass"> Mass = 1;
  Parameter<float, "spawn_projectiles_scale"> Scale = 1;
  Parameter<int, "spawn_projectiles_spawn_count"> SpawnCount;
  Parameter<bool, "spawn_projectiles_explode_on_collision"> ExplodeOnCollision = false;
  Parameter<float, "spawn_projectiles_projectile_gravity_scale"> GravityScale = 1;
  Parameter<float, "spawn_projectiles_bounciness"> Bounciness = 0;
  ExplosionParameters CollisionExplosion;
  bool ExplosionRemovesProjectile = true;
  EffectName ExplosionIndicatorKey;
  Parameter<AssetReference<SceneObject>, "spawn_projectiles_prefab_address"> templateAddress;
  IntParameter Count() const override { return SpawnCount; }
  TemplateParameter TemplateAddress() const override { return templateAddress; }
  DESCRIBE(SpawnProjectiles, (SpawnPoolableObjects), Mass, Scale, SpawnCount, ExplodeOnCollision, GravityScale,
           Bounciness, CollisionExplosion, ExplosionRemovesProjectile, ExplosionIndicatorKey, templateAddress)
};

class SpawnObjectEffect : public EffectConfigurationBase {
 public:
  Ref<SceneObject> Template;
  Vec3 BasePosition{0};
  DESCRIBE(SpawnObjectEffect, (EffectConfigurationBase), Template, BasePosition)
};

// --- what happens to a wave

class SpawnInRadius : public EffectConfigurationBase {
 public:
  bool locallyOriented = false;
  float angleFromForward = 0, spread = 0, noise = 0, radius = 1;
  DESCRIBE(SpawnInRadius, (EffectConfigurationBase), locallyOriented, angleFromForward, spread, noise, radius)
};
class SpawnImpulse : public EffectConfigurationBase {
 public:
  Parameter<float, "spawn_impulse_impulse"> impulse;
  float angle = 0;
  DESCRIBE(SpawnImpulse, (EffectConfigurationBase), impulse, angle)
};
class SpawnSpeed : public EffectConfigurationBase {
 public:
  Parameter<float, "spawn_speed_speed"> speed;
  DESCRIBE(SpawnSpeed, (EffectConfigurationBase), speed)
};
class SpawnRetainCasterVelocity : public EffectConfigurationBase {
 public:
  bool ignoreDirection = false;
  Parameter<float, "spawn_retain_caster_velocity_multiplier"> multiplier = 1;
  float minSpeed = 20;
  bool forceMinSpeed = false;
  DESCRIBE(SpawnRetainCasterVelocity, (EffectConfigurationBase), ignoreDirection, multiplier, minSpeed, forceMinSpeed)
};
class AttachSpawned : public EffectConfigurationBase, public ISpanningEffect {
 public:
  DESCRIBE(AttachSpawned, (EffectConfigurationBase))
};

// --- more of the hero

class DuplicateAbility : public EffectConfigurationBase {
 public:
  Parameter<int, "duplicate_ability_count"> Count = 1;
  Parameter<float, "duplicate_ability_offset_angle"> OffsetAngle = 180;
  DESCRIBE(DuplicateAbility, (EffectConfigurationBase), Count, OffsetAngle)
};

// Bamboo, segment by segment.
class GrowJointed : public EffectConfigurationBase {
 public:
  Parameter<float, "grow_jointed_range"> Range;
  Parameter<float, "grow_jointed_spring"> Spring = 0;
  Parameter<float, "grow_jointed_lifetime"> Lifetime = 2.5f;
  Parameter<bool, "grow_jointed_grow_oriented"> GrowOriented = false;
  Parameter<float, "grow_jointed_bounciness"> Bounciness;
  Parameter<int, "grow_jointed_convert_enemies"> ConvertEnemies = 1;
  Parameter<float, "grow_jointed_mass"> Mass;
  Parameter<AssetReference<SceneObject>, "grow_jointed_base_segment"> BaseSegmentAddress;
  Parameter<AssetReference<SceneObject>, "grow_jointed_segment_variant1_address"> SegmentVariant1Address;
  Parameter<AssetReference<SceneObject>, "grow_jointed_segment_variant2_address"> SegmentVariant2Address;
  float SegmentDistance = 0, TimePerSegment = 0, JointBreakForce = 0;
  bool IgnoreGravityWhileGrowing = true, InheritParentVelocity = false;
  int EnemyRange = 1;
  float EnemyLifetime = 0, EnemyBounciness = 0;
  FeedbackName SproutFeedback, SegmentGrowthFeedback;
  EffectName BreakVfx;
  float AngleLimit = 3;
  DESCRIBE(GrowJointed, (EffectConfigurationBase), Range, Spring, Lifetime, GrowOriented, Bounciness, ConvertEnemies,
           Mass, BaseSegmentAddress, SegmentVariant1Address, SegmentVariant2Address, SegmentDistance, TimePerSegment,
           JointBreakForce, IgnoreGravityWhileGrowing, InheritParentVelocity, EnemyRange, EnemyLifetime,
           EnemyBounciness, SproutFeedback, SegmentGrowthFeedback, BreakVfx, AngleLimit)
};

}  // namespace Talvero::Ottrel::Commons::inline Effects
