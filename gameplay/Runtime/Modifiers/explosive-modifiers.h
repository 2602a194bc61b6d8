// Modifiers that make more of explosions, and more of them.
#pragma once

#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Explosions/explosions.h"

namespace Talvero::Ottrel::Gameplay {

// A ring runs outwards from whatever blows up.
class ExplosionShockwaveListener final : public virtual Service, public IExplosionListener {
 public:
  ExplosionShockwaveListener(std::shared_ptr<IModifierProvider> modifiers,
                             std::shared_ptr<ActiveShockwaveQueue> shockwaves,
                             std::shared_ptr<IVfxPoolManager> vfxPools)
      : modifiers(std::move(modifiers)), shockwaves(std::move(shockwaves)), vfxPools(std::move(vfxPools)) {}
  void OnExplosion(const ExplosionParameters& parameters, Vec3 position) override;

 private:
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<ActiveShockwaveQueue> shockwaves;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
};

// Some heroes blow up as soon as they hit something, and are gone.
class ExplosionOnImpactExecutor final : public virtual Service, public ICasterCollisionReceiver {
 public:
  ExplosionOnImpactExecutor(std::shared_ptr<IModifierProvider> modifiers,
                            std::shared_ptr<IExplosionExecutor> explosions,
                            std::shared_ptr<CasterDiscardQueue> discards,
                            std::shared_ptr<InFlightCharacterQueue> inFlight, std::shared_ptr<HudVisibilityContext> hud,
                            std::shared_ptr<IDiscardRequester> discardRequester)
      : modifiers(std::move(modifiers)),
        explosions(std::move(explosions)),
        discards(std::move(discards)),
        inFlight(std::move(inFlight)),
        hud(std::move(hud)),
        discardRequester(std::move(discardRequester)) {}
  void ReceiveCollision(const CollisionContext& collision) override;

 private:
  const ExplodeOnImpactCharacter* ModifierFor(const Caster& caster) const;
  bool IsInPlay(const Ref<Caster>& caster) const;
  void TakeOutOfPlay(const Ref<Caster>& caster);

  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<IExplosionExecutor> explosions;
  const std::shared_ptr<CasterDiscardQueue> discards;
  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<HudVisibilityContext> hud;
  const std::shared_ptr<IDiscardRequester> discardRequester;
};

}  // namespace Talvero::Ottrel::Gameplay
