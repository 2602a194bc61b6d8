// What an ability does to the room around the hero: explosions, holes in the ground, shaking, shows; and to the
// launcher.
#pragma once

#include "commons/names.h"
#include "game-commons/Runtime/Blocks/block-material.h"
#include "game-commons/Runtime/Destruction/terrain-cutout.h"
#include "game-commons/Runtime/Effects/effect.h"

namespace Talvero::Ottrel::Commons::inline Effects {

// --- destruction

class ExplosionEffect : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Parameter<bool, "explosion_effect_enabled"> Enabled = true;
  Parameter<float, "explosion_impulse_radius"> ImpulseRadius;
  Parameter<float, "explosion_impulse_amount"> ImpulseAmount;
  Parameter<bool, "explosion_effect_inverted"> Inverted = false;
  Parameter<float, "explosion_damage_radius"> DamageRadius;
  Parameter<float, "explosion_damage_amount"> DamageAmount;
  ScreenShakeParameters ScreenShake;
  bool ImpulseDestroysStatics = false, ImpulseSetsOffTnt = false;
  Parameter<bool, "explosion_effect_has_shockwave"> HasShockwave = false;
  Commons::ShockwaveParameters ShockwaveParameters;
  EffectName EffectKey;
  FeedbackName FeedbackKey;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(ExplosionEffect, (EffectConfigurationBase), Enabled, ImpulseRadius, ImpulseAmount, Inverted, DamageRadius,
           DamageAmount, ScreenShake, ImpulseDestroysStatics, ImpulseSetsOffTnt, HasShockwave, ShockwaveParameters,
           EffectKey, FeedbackKey)
};

class InstantClipDestruction : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Ref<TerrainCutout> MaskingGraphicTemplate;  // never seen: the ground itself shows its hole at once
  Ref<Collider> BlastShape;                   // a circle or a lying capsule
  Parameter<Vec2, "instant_clip_destruction_size"> Size;
  Parameter<bool, "instant_clip_destruction_enabled"> Enabled;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(InstantClipDestruction, (EffectConfigurationBase), MaskingGraphicTemplate, BlastShape, Size, Enabled)
};

class ProgressiveClipDestruction : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Ref<ProgressiveTerrainCutout> cutoutTemplate;
  Vec2 size{1, 1};
  DESCRIBE(ProgressiveClipDestruction, (EffectConfigurationBase), cutoutTemplate, size)
};

class GrowthClip : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Ref<ProgressiveTerrainCutout> cutoutTemplate;
  Vec2 size{1, 1};
  DESCRIBE(GrowthClip, (EffectConfigurationBase), cutoutTemplate, size)
};

class SwapBlockMaterials : public EffectConfigurationBase {
 public:
  std::vector<BlockMaterial> ToMaterials;
  Parameter<float, "swap_block_materials_radius"> Radius;
  EffectName VfxKey;
  DESCRIBE(SwapBlockMaterials, (EffectConfigurationBase), ToMaterials, Radius, VfxKey)
};

// --- shaking and pushing

class EarthquakeEffect : public EffectConfigurationBase, public IToggleableEffect {
 public:
  Parameter<bool, "earthquake_effect_enabled"> Enabled;
  Commons::EarthquakeParameters EarthquakeParameters;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(EarthquakeEffect, (EffectConfigurationBase), Enabled, EarthquakeParameters)
};

class EarthquakeOnImpact : public ImpactEffectBase, public IToggleableEffect {
 public:
  Parameter<bool, "earthquake_on_impact_enabled"> Enabled = true;
  Commons::EarthquakeParameters EarthquakeParameters;
  Parameter<Vec2, "earthquake_on_impact_area"> Area;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(EarthquakeOnImpact, (ImpactEffectBase), Enabled, EarthquakeParameters, Area)
};

class PushOnImpact : public ImpactEffectBase, public IToggleableEffect {
 public:
  Parameter<bool, "push_on_impact_enabled"> Enabled = true;
  Parameter<Vec2, "push_on_impact_area"> Area;
  Parameter<Vec2, "push_on_impact_impulse"> Impulse;
  bool XFalloff = true;
  float Delay = 1;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(PushOnImpact, (ImpactEffectBase), Enabled, Area, Impulse, XFalloff, Delay)
};

class ScreenShakeOnActivation : public EffectConfigurationBase {
 public:
  ScreenShakeParameters ScreenShake;
  DESCRIBE(ScreenShakeOnActivation, (EffectConfigurationBase), ScreenShake)
};
class ScreenShakeOnImpact : public EffectConfigurationBase {
 public:
  ScreenShakeParameters ScreenShake;
  DESCRIBE(ScreenShakeOnImpact, (EffectConfigurationBase), ScreenShake)
};

// --- what is seen and heard

class PlayFeedback : public EffectConfigurationBase {
 public:
  FeedbackName FeedbackKey;
  DESCRIBE(PlayFeedback, (EffectConfigurationBase), FeedbackKey)
};

class PlayVfx : public EffectConfigurationBase, public ISpanningEffect {
 public:
  Vec2 relativePosition{0}, localScale{1, 1};
  bool spawnInWorldSpace = false;
  bool removeOnDeactivate = true;
  float removeAfterDelay = 0;  // seconds
  EffectName vfxKey;
  DESCRIBE(PlayVfx, (EffectConfigurationBase), relativePosition, localScale, spawnInWorldSpace, removeOnDeactivate,
           removeAfterDelay, vfxKey)
};

class PlayRadialVfx : public PlayVfx {
 public:
  Parameter<float, "play_radial_vfx_radius"> Radius = 1;
  DESCRIBE(PlayRadialVfx, (PlayVfx), Radius)
};

class PlayVfxGraph : public EffectConfigurationBase, public ISpanningEffect, public IToggleableEffect {
 public:
  Parameter<bool, "play_vfx_graph_enabled"> Enabled;
  EffectName VfxKey;
  Vec2 RelativePosition{0};
  bool RemoveAfterDelay = false;
  float RemoveDelay = 0;
  std::string Parameter1Key;
  Parameter<float, "play_vfx_graph_param_1"> Parameter1 = 1;
  std::string Parameter2Key;
  Parameter<float, "play_vfx_graph_param_2"> Parameter2 = 1;
  std::string Parameter3Key;
  Parameter<float, "play_vfx_graph_param_3"> Parameter3 = 1;
  std::string Parameter4Key;  // this one isn't handed on yet
  Parameter<float, "play_vfx_graph_param_4"> Parameter4 = 1;
  BoolParameter IsEnabled() const override { return Enabled; }
  DESCRIBE(PlayVfxGraph, (EffectConfigurationBase), Enabled, VfxKey, RelativePosition, RemoveAfterDelay, RemoveDelay,
           Parameter1Key, Parameter1, Parameter2Key, Parameter2, Parameter3Key, Parameter3, Parameter4Key, Parameter4)
};

class PlayVfxOnImpact : public ImpactEffectBase {
 public:
  bool AllowPlayAfterEffect = true;
  EffectName VfxKey;
  bool UseRelativeY = false, UseRelativeX = false;
  Vec2 ViewportRelativePosition{0};
  DESCRIBE(PlayVfxOnImpact, (ImpactEffectBase), AllowPlayAfterEffect, VfxKey, UseRelativeY, UseRelativeX,
           ViewportRelativePosition)
};

// --- the launcher and the enemies' turn

class Heal : public EffectConfigurationBase {
 public:
  Parameter<float, "heal_factor"> Factor = 0.3f;
  DESCRIBE(Heal, (EffectConfigurationBase), Factor)
};
class PickupHeal : public EffectConfigurationBase {
 public:
  Parameter<float, "pickup_heal_factor"> Factor = 0.3f;
  DESCRIBE(PickupHeal, (EffectConfigurationBase), Factor)
};
class Shield : public EffectConfigurationBase {
 public:
  Parameter<int, "shield_value"> Value = 10;
  DESCRIBE(Shield, (EffectConfigurationBase), Value)
};
class Revive : public EffectConfigurationBase {
 public:
  float Factor = 0.5f;
  DESCRIBE(Revive, (EffectConfigurationBase), Factor)
};
class IntimidateEnemies : public EffectConfigurationBase {
 public:
  Parameter<float, "intimidate_enemies_delay"> Delay;
  DESCRIBE(IntimidateEnemies, (EffectConfigurationBase), Delay)
};

}  // namespace Talvero::Ottrel::Commons::inline Effects
