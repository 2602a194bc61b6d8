#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Effects/target-effects.h"

namespace Talvero::Ottrel::Commons::inline Effects {

Vec2 ScreenShakeParameters::Sway(float angle, Vec2 lots) const {
  return {AmplitudeX * (std::cos(angle) + std::lerp(AmplitudeNoiseX.Min, AmplitudeNoiseX.Max, lots.x)),
          AmplitudeY * (std::sin(angle) + std::lerp(AmplitudeNoiseY.Min, AmplitudeNoiseY.Max, lots.y))};
}

ScreenShakeParameters EarthquakeParameters::ToScreenShakeParameters() const {
  return {.Duration = Duration,
          .Frequency = Frequency,
          .AmplitudeX = AmplitudeX,
          .AmplitudeY = AmplitudeY,
          .CameraShakeIntensity = CameraShakeIntensity,
          .AmplitudeNoiseX = AmplitudeNoiseX,
          .AmplitudeNoiseY = AmplitudeNoiseY,
          .Offset = ShakeOffset};
}

REGISTER(EffectConfigurationBase)
REGISTER(ImpactEffectBase)
REGISTER(ScreenShakeParameters)
REGISTER(EarthquakeParameters)
REGISTER(RadialEffect)
REGISTER(RadialDamage)
REGISTER(RadialImpulse)
REGISTER(RadialPush)
REGISTER(ExplosionParameters)
REGISTER(ShockwaveParameters)

REGISTER(ApplyForce)
REGISTER(AddTorque)
REGISTER(AddPropulsion)
REGISTER(SetSpeed)
REGISTER(SetRelativeSpeed)
REGISTER(SetVelocity)
REGISTER(SetGravityMultiplier)
REGISTER(SetFacing)
REGISTER(FreezeRotation)
REGISTER(BecomeKinematic)
REGISTER(BecomeStatic)
REGISTER(BecomeTrigger)
REGISTER(BypassObstacles)
REGISTER(CheckOverlap)
REGISTER(MultiplyMass)
REGISTER(MultiplyScale)
REGISTER(SetScale)
REGISTER(Grow)
REGISTER(ActivationOnImpact)
REGISTER(ActivationOnSpawn)
REGISTER(DeactivateOnImpact)
REGISTER(ResetCharacterCollision)
REGISTER(DisableCaster)
REGISTER(RemoveCaster)
REGISTER(SetAnimatorPostActivation)

REGISTER(SpawnPoolableObjects)
REGISTER(SpawnGadgets)
REGISTER(SpawnProjectiles)
REGISTER(SpawnObjectEffect)
REGISTER(SpawnInRadius)
REGISTER(SpawnImpulse)
REGISTER(SpawnSpeed)
REGISTER(SpawnRetainCasterVelocity)
REGISTER(AttachSpawned)
REGISTER(DuplicateAbility)
REGISTER(GrowJointed)

REGISTER(MarkTargetsInRange)
REGISTER(PullTargets)
REGISTER(AttachSpringToTargets)
REGISTER(MakeTargetsKinematic)
REGISTER(SetTargetsGravityScale)
REGISTER(SetTargetsSpeedCurve)
REGISTER(InflateTargets)
REGISTER(DamageMultiplier)
REGISTER(InflateTargetsDamageMultiplier)
REGISTER(InflateTargetsWithProjectiles)
REGISTER(GiveDamageTakenMultiplier)

REGISTER(ExplosionEffect)
REGISTER(InstantClipDestruction)
REGISTER(ProgressiveClipDestruction)
REGISTER(GrowthClip)
REGISTER(SwapBlockMaterials)
REGISTER(EarthquakeEffect)
REGISTER(EarthquakeOnImpact)
REGISTER(PushOnImpact)
REGISTER(ScreenShakeOnActivation)
REGISTER(ScreenShakeOnImpact)
REGISTER(PlayFeedback)
REGISTER(PlayVfx)
REGISTER(PlayRadialVfx)
REGISTER(PlayVfxGraph)
REGISTER(PlayVfxOnImpact)
REGISTER(Heal)
REGISTER(PickupHeal)
REGISTER(Shield)
REGISTER(Revive)
REGISTER(IntimidateEnemies)

}  // namespace Talvero::Ottrel::Commons::inline Effects
