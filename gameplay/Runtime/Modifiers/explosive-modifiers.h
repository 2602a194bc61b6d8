// Modifiers that make more of explosions, and more of them.
#pragma once

#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Explosions/explosions.h"

namespace Talvero::Ottrel::Gameplay {

// A ring runs outwards from whatever blows up.
class ExplosionShockwaveListener final : public virtual Service, public IExplosionListener {
 public:
  void OnExplosion(const ExplosionParameters& parameters, Vec3 position) override;

 private:
  Needs<IModifierProvider> modifiers;
  Needs<ActiveShockwaveQueue> shockwaves;
  Needs<IVfxPoolManager> vfxPools;
};

// Some heroes blow up as soon as they hit something, and are gone.
class ExplosionOnImpactExecutor final : public virtual Service, public ICasterCollisionReceiver {
 public:
  void ReceiveCollision(const CollisionContext& collision) override;

 private:
  const ExplodeOnImpactCharacter* ModifierFor(const Caster& caster) const;
  bool IsInPlay(const Ref<Caster>& caster) const;
  void TakeOutOfPlay(const Ref<Caster>& caster);

  Needs<IModifierProvider> modifiers;
  Needs<IExplosionExecutor> explosions;
  Needs<CasterDiscardQueue> discards;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<HudVisibilityContext> hud;
  Needs<IDiscardRequester> discardRequester;
};

}  // namespace Talvero::Ottrel::Gameplay
