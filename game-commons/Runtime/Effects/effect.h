// What abilities do, as records: each effect is plain authored data, and gameplay has one applier for each kind. Skills
// change the parameters of an effect for one hero.
//
// In these records a text ending in "Key" or "Vfx" names a pooled visual effect, one ending in "Feedback" or
// "FeedbackKey" a feedback.
#pragma once

#include "commons/Runtime/Engine/ranges.h"
#include "commons/names.h"
#include "engine/data/curve.h"
#include "game-commons/Runtime/Parameters/parameter.h"

namespace Talvero::Ottrel::Commons::inline Effects {

class EffectConfigurationBase : public Object {
 public:
  DESCRIBE(EffectConfigurationBase, ())
};

// Acts when its ability begins and again when it ends, whatever phase it is listed for: what it sets up, it takes back.
struct ISpanningEffect {
  virtual ~ISpanningEffect() = default;
};

// Acts only while this is true for the caster.
struct IToggleableEffect {
  virtual ~IToggleableEffect() = default;
  virtual BoolParameter IsEnabled() const = 0;
};

class ImpactEffectBase : public EffectConfigurationBase {
 public:
  bool IgnoreStatics = false;
  DESCRIBE(ImpactEffectBase, (EffectConfigurationBase), IgnoreStatics)
};

// --- parts of effects, blocks and modifiers

struct ScreenShakeParameters {
  float Duration = 0;  // seconds; 0: no shake
  float Frequency = 0, AmplitudeX = 0, AmplitudeY = 0, CameraShakeIntensity = 0;
  FloatRange AmplitudeNoiseX, AmplitudeNoiseY;
  float Offset = 0;

  Vec2 Sway(float angle, Vec2 lots) const;  // each from 0 to 1: how much of the noise
  DESCRIBE(ScreenShakeParameters, (), Duration, Frequency, AmplitudeX, AmplitudeY, CameraShakeIntensity,
           AmplitudeNoiseX, AmplitudeNoiseY, Offset)
};

struct EarthquakeParameters {
  float Duration = 0, EnemyIntensity = 0, BlockIntensity = 0;
  float Frequency = 0, AmplitudeX = 0, AmplitudeY = 0, CameraShakeIntensity = 0;
  FloatRange AmplitudeNoiseX, AmplitudeNoiseY;
  FeedbackName ActivationFeedback;
  float ShakeOffset = 0;

  ScreenShakeParameters ToScreenShakeParameters() const;
  DESCRIBE(EarthquakeParameters, (), Duration, EnemyIntensity, BlockIntensity, Frequency, AmplitudeX, AmplitudeY,
           CameraShakeIntensity, AmplitudeNoiseX, AmplitudeNoiseY, ActivationFeedback, ShakeOffset)
};

struct RadialEffect {
  float Radius = 0;
  DESCRIBE(RadialEffect, (), Radius)
};
struct RadialDamage : RadialEffect {
  float Damage = 0;
  DESCRIBE(RadialDamage, (RadialEffect), Damage)
};
struct RadialImpulse : RadialEffect {
  float Amount = 0;
  bool Inverted = false;  // pulls instead
  bool DestroysStatics = false, SetsOffTnt = false;
  DESCRIBE(RadialImpulse, (RadialEffect), Amount, Inverted, DestroysStatics, SetsOffTnt)
};
struct RadialPush : RadialEffect {
  float Amount = 0;
  DESCRIBE(RadialPush, (RadialEffect), Amount)
};

struct ExplosionParameters {
  RadialImpulse Impulse;
  RadialDamage Damage;
  ScreenShakeParameters ScreenShake;
  EffectName EffectKey;
  FeedbackName FeedbackKey;

  bool IsValid() const { return Impulse.Radius > 0 && Damage.Radius > 0 && !EffectKey.empty(); }
  DESCRIBE(ExplosionParameters, (), Impulse, Damage, ScreenShake, EffectKey, FeedbackKey)
};

// A ring that runs outwards from an explosion.
struct ShockwaveParameters {
  EffectName RadialVfxKey;
  FeedbackName FeedbackKey;
  float Duration = 0;
  Parameter<float, "shockwave_parameters_bonus_radius"> BonusRadius;
  Parameter<float, "shockwave_parameters_impulse"> Impulse;
  bool FollowTarget = false;
  Parameter<float, "shockwave_parameters_start_delay"> StartDelay;
  DESCRIBE(ShockwaveParameters, (), RadialVfxKey, FeedbackKey, Duration, BonusRadius, Impulse, FollowTarget, StartDelay)
};

}  // namespace Talvero::Ottrel::Commons::inline Effects
