// Abilities that shake the room, and change what it is built of.
#pragma once

#include "gameplay/Runtime/Blocks/block-destruction.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

// --- shaking

struct ActiveEarthquake {
  EarthquakeParameters Parameters;
  std::optional<Box> Bounds = {};  // none: it is felt everywhere
  float Elapsed = 0;               // seconds
};
using ActiveEarthquakes = ReferenceContextCollectionBase<ActiveEarthquake>;

// Shakes blocks and enemies. Earthquakes wait for each other.
class EarthquakeSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Shake(const ActiveEarthquake& earthquake) const;

  Needs<RoomBlockContext> blocks;
  Needs<RoomEnemyContext> enemies;
  Needs<ActiveEarthquakes> earthquakes;
  Needs<IFeedbackController> feedback;
};

class EarthquakeEffectApplier final : public EffectApplierBase<EarthquakeEffect> {
 protected:
  void ApplyInternal(const EarthquakeEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<ActiveEarthquakes> earthquakes;
  Needs<ActiveScreenShakes> screenShakes;
};

class ScreenShakeOnActivateApplier final : public EffectApplierBase<ScreenShakeOnActivation> {
 protected:
  void ApplyInternal(const ScreenShakeOnActivation& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override {
    screenShakes->Create({.Parameters = effect.ScreenShake});
  }

 private:
  Needs<ActiveScreenShakes> screenShakes;
};

// --- other blocks

// Turns all ordinary blocks around the hero into one material, whichever chance picks.
class SwapBlockMaterialsApplier final : public EffectApplierBase<SwapBlockMaterials> {
 protected:
  void ApplyInternal(const SwapBlockMaterials& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<IBlockMaterialSwapper> swapper;
};

}  // namespace Talvero::Ottrel::Gameplay
