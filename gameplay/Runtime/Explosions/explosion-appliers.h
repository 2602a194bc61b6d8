// Abilities that blow up and dig.
#pragma once

#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Terrain/terrain-destruction.h"

namespace Talvero::Ottrel::Gameplay {

class ExplosionEffectApplier final : public EffectApplierBase<ExplosionEffect> {
 public:
  ExplosionEffectApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<IExplosionExecutor> explosions,
                         std::shared_ptr<ActiveShockwaveQueue> shockwaves, std::shared_ptr<IVfxPoolManager> vfxPools)
      : EffectApplierBase(std::move(parameters)),
        explosions(std::move(explosions)),
        shockwaves(std::move(shockwaves)),
        vfxPools(std::move(vfxPools)) {}

 protected:
  void ApplyInternal(const ExplosionEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  ExplosionParameters ParametersFor(const std::string& hero, const ExplosionEffect& effect) const;
  void StartShockwave(const Caster& caster, const ShockwaveParameters& wave, float radius);

  const std::shared_ptr<IExplosionExecutor> explosions;
  const std::shared_ptr<ActiveShockwaveQueue> shockwaves;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
};

// A hole in the ground, at once.
class InstantClipDestructionApplier final : public EffectApplierBase<InstantClipDestruction> {
 public:
  InstantClipDestructionApplier(std::shared_ptr<IParameterProvider> parameters,
                                std::shared_ptr<IModifierProvider> modifiers,
                                std::shared_ptr<IDestructionClipHitDetector> hitDetector,
                                std::shared_ptr<ClipDestructionQueue> clips)
      : EffectApplierBase(std::move(parameters)),
        modifiers(std::move(modifiers)),
        hitDetector(std::move(hitDetector)),
        clips(std::move(clips)) {}

 protected:
  void ApplyInternal(const InstantClipDestruction& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<IDestructionClipHitDetector> hitDetector;
  const std::shared_ptr<ClipDestructionQueue> clips;
};

// A tunnel behind the hero.
class ProgressiveDestructionApplier final : public EffectApplierBase<ProgressiveClipDestruction> {
 public:
  ProgressiveDestructionApplier(std::shared_ptr<IParameterProvider> parameters,
                                std::shared_ptr<ProgressiveDestructionQueue> digging,
                                std::shared_ptr<GameplayTerrainContext> terrain)
      : EffectApplierBase(std::move(parameters)), digging(std::move(digging)), terrain(std::move(terrain)) {}

 protected:
  void ApplyInternal(const ProgressiveClipDestruction& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<ProgressiveDestructionQueue> digging;
  const std::shared_ptr<GameplayTerrainContext> terrain;
};

// A hole that grows with the hero.
class GrowthClipApplier final : public EffectApplierBase<GrowthClip> {
 public:
  GrowthClipApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<GrowthClips> growing,
                    std::shared_ptr<GameplayTerrainContext> terrain)
      : EffectApplierBase(std::move(parameters)), growing(std::move(growing)), terrain(std::move(terrain)) {}

 protected:
  void ApplyInternal(const GrowthClip& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<GrowthClips> growing;
  const std::shared_ptr<GameplayTerrainContext> terrain;
};

}  // namespace Talvero::Ottrel::Gameplay
