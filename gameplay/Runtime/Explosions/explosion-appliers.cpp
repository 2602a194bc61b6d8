// Abilities that blow up.
#include "game-commons/Runtime/Effects/room-effects.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class ExplosionEffectApplier final : public EffectApplierBase<ExplosionEffect> {
 protected:
  void ApplyInternal(const ExplosionEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  ExplosionParameters ParametersFor(const std::string& hero, const ExplosionEffect& effect) const;
  void StartShockwave(const Caster& caster, const ShockwaveParameters& wave, float radius);

  Needs<IExplosionExecutor> explosions;
  Needs<ActiveShockwaveQueue> shockwaves;
  Needs<VfxPoolManager> vfxPools;
};

void ExplosionEffectApplier::ApplyInternal(const ExplosionEffect& effect, AbilityExecutionContext& ability,
                                           AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;
  const ExplosionParameters explosion = ParametersFor(caster->id, effect);
  explosions->Execute(explosion, caster->object->Position(), caster->characterRigidbody);
  if (parameters->Get(caster->id, effect.HasShockwave))
    StartShockwave(*caster, effect.ShockwaveParameters, explosion.Impulse.Radius);
}

ExplosionParameters ExplosionEffectApplier::ParametersFor(const std::string& hero,
                                                          const ExplosionEffect& effect) const {
  ExplosionParameters explosion;
  explosion.Damage.Damage = parameters->Get(hero, effect.DamageAmount);
  explosion.Damage.Radius = parameters->Get(hero, effect.DamageRadius);
  explosion.Impulse.Radius = parameters->Get(hero, effect.ImpulseRadius);
  explosion.Impulse.Amount = parameters->Get(hero, effect.ImpulseAmount);
  explosion.Impulse.Inverted = parameters->Get(hero, effect.Inverted);
  explosion.Impulse.DestroysStatics = effect.ImpulseDestroysStatics;
  explosion.Impulse.SetsOffTnt = effect.ImpulseSetsOffTnt;
  explosion.ScreenShake = effect.ScreenShake;
  explosion.EffectKey = effect.EffectKey;
  explosion.FeedbackKey = effect.FeedbackKey;
  return explosion;
}

void ExplosionEffectApplier::StartShockwave(const Caster& caster, const ShockwaveParameters& wave, float radius) {
  const Vec3 position = caster.object->Position();
  const Ref<PoolableVfx> vfx = vfxPools->Show(wave.RadialVfxKey, Vec3(Flat(position), -2));
  if (const auto ring = As<IRadialVfx>(vfx)) ring->SetRadius(0);
  shockwaves->Create({.Delay = parameters->Get(caster.id, wave.StartDelay),
                      .Duration = wave.Duration,
                      .ImpulseAmount = parameters->Get(caster.id, wave.Impulse),
                      .InnerRadius = radius,
                      .CurrentRadius = radius,
                      .OuterRadius = radius + parameters->Get(caster.id, wave.BonusRadius),
                      .Position = position,
                      .FollowTarget = wave.FollowTarget ? caster.object : nullptr,
                      .Vfx = vfx,
                      .FeedbackKey = wave.FeedbackKey});
}

ROOM_SERVICES(ExplosionEffectApplier)

}  // namespace Talvero::Ottrel::Gameplay
