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
  EarthquakeSystem(std::shared_ptr<RoomBlockContext> blocks, std::shared_ptr<RoomEnemyContext> enemies,
                   std::shared_ptr<ActiveEarthquakes> earthquakes, std::shared_ptr<IFeedbackController> feedback)
      : blocks(std::move(blocks)),
        enemies(std::move(enemies)),
        earthquakes(std::move(earthquakes)),
        feedback(std::move(feedback)) {}
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Shake(const ActiveEarthquake& earthquake) const;

  const std::shared_ptr<RoomBlockContext> blocks;
  const std::shared_ptr<RoomEnemyContext> enemies;
  const std::shared_ptr<ActiveEarthquakes> earthquakes;
  const std::shared_ptr<IFeedbackController> feedback;
};

class EarthquakeEffectApplier final : public EffectApplierBase<EarthquakeEffect> {
 public:
  EarthquakeEffectApplier(std::shared_ptr<IParameterProvider> parameters,
                          std::shared_ptr<ActiveEarthquakes> earthquakes,
                          std::shared_ptr<ActiveScreenShakes> screenShakes)
      : EffectApplierBase(std::move(parameters)),
        earthquakes(std::move(earthquakes)),
        screenShakes(std::move(screenShakes)) {}

 protected:
  void ApplyInternal(const EarthquakeEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<ActiveEarthquakes> earthquakes;
  const std::shared_ptr<ActiveScreenShakes> screenShakes;
};

class ScreenShakeOnActivateApplier final : public EffectApplierBase<ScreenShakeOnActivation> {
 public:
  ScreenShakeOnActivateApplier(std::shared_ptr<IParameterProvider> parameters,
                               std::shared_ptr<ActiveScreenShakes> screenShakes)
      : EffectApplierBase(std::move(parameters)), screenShakes(std::move(screenShakes)) {}

 protected:
  void ApplyInternal(const ScreenShakeOnActivation& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override {
    screenShakes->Create({.Parameters = effect.ScreenShake});
  }

 private:
  const std::shared_ptr<ActiveScreenShakes> screenShakes;
};

// --- other blocks

// Turns all ordinary blocks around the hero into one material, whichever chance picks.
class SwapBlockMaterialsApplier final : public EffectApplierBase<SwapBlockMaterials> {
 public:
  SwapBlockMaterialsApplier(std::shared_ptr<IParameterProvider> parameters,
                            std::shared_ptr<IBlockMaterialSwapper> swapper)
      : EffectApplierBase(std::move(parameters)), swapper(std::move(swapper)) {}

 protected:
  void ApplyInternal(const SwapBlockMaterials& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<IBlockMaterialSwapper> swapper;
};

}  // namespace Talvero::Ottrel::Gameplay
