// Abilities that blow up and dig.
#pragma once

#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Terrain/terrain-destruction.h"

namespace Talvero::Ottrel::Gameplay {

class ExplosionEffectApplier final : public EffectApplierBase<ExplosionEffect> {
 protected:
  void ApplyInternal(const ExplosionEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  ExplosionParameters ParametersFor(const std::string& hero, const ExplosionEffect& effect) const;
  void StartShockwave(const Caster& caster, const ShockwaveParameters& wave, float radius);

  Needs<IExplosionExecutor> explosions;
  Needs<ActiveShockwaveQueue> shockwaves;
  Needs<IVfxPoolManager> vfxPools;
};

// A hole in the ground, at once.
class InstantClipDestructionApplier final : public EffectApplierBase<InstantClipDestruction> {
 protected:
  void ApplyInternal(const InstantClipDestruction& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<IModifierProvider> modifiers;
  Needs<IDestructionClipHitDetector> hitDetector;
  Needs<ClipDestructionQueue> clips;
};

// A tunnel behind the hero.
class ProgressiveDestructionApplier final : public EffectApplierBase<ProgressiveClipDestruction> {
 protected:
  void ApplyInternal(const ProgressiveClipDestruction& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<ProgressiveDestructionQueue> digging;
  Needs<GameplayTerrainContext> terrain;
};

// A hole that grows with the hero.
class GrowthClipApplier final : public EffectApplierBase<GrowthClip> {
 protected:
  void ApplyInternal(const GrowthClip& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<GrowthClips> growing;
  Needs<GameplayTerrainContext> terrain;
};

}  // namespace Talvero::Ottrel::Gameplay
