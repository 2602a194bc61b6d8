#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// With the modifier GainExplosionShockwave each explosion sends out a ring that pushes.
class ExplosionShockwaveListener final : public virtual Service, public IExplosionListener {
 public:
  void OnExplosion(const ExplosionParameters& parameters, Vec3 position) override;

 private:
  Needs<ModifierCache> modifiers;
  Needs<ActiveShockwaveQueue> shockwaves;
  Needs<VfxPoolManager> vfxPools;
};

// Some heroes blow up as soon as they hit something, and are gone.
class ExplosionOnImpactExecutor final : public virtual Service, public ICasterCollisionReceiver {
 public:
  void ReceiveCollision(const CollisionContext& collision) override;

 private:
  const ExplodeOnImpactCharacter* ModifierFor(const Caster& caster) const;
  bool IsInPlay(const Caster& caster) const;
  void TakeOutOfPlay(const Ref<Caster>& caster);

  Needs<ModifierCache> modifiers;
  Needs<IExplosionExecutor> explosions;
  Needs<CasterDiscardQueue> discards;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<HudVisibilityContext> hud;
  Needs<IDiscardRequester> discardRequester;
};

void ExplosionShockwaveListener::OnExplosion(const ExplosionParameters& parameters, Vec3 position) {
  const auto* modifier = modifiers->TryGetModifier<GainExplosionShockwave>();
  if (!modifier) return;
  const float radius = parameters.Impulse.Radius * modifiers->GetFloatMultiplierValue<BoostAbilityRange>();
  const Ref<PoolableVfx> vfx = vfxPools->Show(modifier->Vfx, Vec3(Flat(position), -2));
  if (const auto ring = As<IRadialVfx>(vfx)) ring->SetRadius(0);
  shockwaves->Create({.Delay = 0.2f,
                      .Duration = modifier->Duration,
                      .ImpulseAmount = parameters.Impulse.Amount * modifier->ImpulseMultiplier,
                      .InnerRadius = radius,
                      .CurrentRadius = radius,
                      .OuterRadius = radius * modifier->BonusRadiusMultiplier,
                      .Position = position,
                      .Vfx = vfx});
}

const ExplodeOnImpactCharacter* ExplosionOnImpactExecutor::ModifierFor(const Caster& caster) const {
  for (const auto& modifier : modifiers->Active()) {
    const auto* explosive = dynamic_cast<const ExplodeOnImpactCharacter*>(modifier.get());
    if (explosive && explosive->Character == caster.id) return explosive;
  }
  return nullptr;
}

// A hero that has blown up already may still touch things before it is gone.
bool ExplosionOnImpactExecutor::IsInPlay(const Caster& caster) const {
  const CasterDiscardContext* discard = discards->Find(caster);
  return inFlight->Has(caster) || (discard && discard->Reason != CasterDiscardReason::Ability);
}

void ExplosionOnImpactExecutor::ReceiveCollision(const CollisionContext& collision) {
  const Ref<Caster>& caster = collision.Caster;
  const ExplodeOnImpactCharacter* modifier = ModifierFor(*caster);
  if (!modifier || !IsInPlay(*caster) || collision.Other->Get<DoesNotDisableCaster>()) return;

  TakeOutOfPlay(caster);
  ExplosionParameters explosion{.EffectKey = modifier->VfxKey};
  explosion.Damage.Radius = modifier->DamageRadius;
  explosion.Damage.Damage = modifier->DamageAmount;
  explosion.Impulse.Radius = modifier->ImpulseRadius;
  explosion.Impulse.Amount = modifier->ImpulseAmount;
  explosions->Execute(explosion, caster->object->Position(), caster->characterRigidbody);
}

void ExplosionOnImpactExecutor::TakeOutOfPlay(const Ref<Caster>& caster) {
  const CasterDiscardContext now{.Caster = caster, .Reason = CasterDiscardReason::Ability, .DiscardDelay = 0};
  if (CasterDiscardContext* queued = discards->Find(*caster))
    *queued = now;
  else
    discards->Create(now);
  inFlight->TakeOut(*caster);
  hud->RequestedVisibility = true;
  discardRequester->TryRequestDiscard();
}

ROOM_SERVICES(ExplosionShockwaveListener, ExplosionOnImpactExecutor)

}  // namespace Talvero::Ottrel::Gameplay
