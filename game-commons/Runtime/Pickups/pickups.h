// Things in a room that heroes collect by touching them.
#pragma once

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Trajectories/trajectories.h"
#include "engine/data/assets.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Pickups {

struct PickupConfiguration {
  std::string id;
  FeedbackName collectFeedback;
  EffectName collectVfx;
  AssetReference<SceneObject> pickupTemplate;
  RandomQuadraticBezierParameters emissionParams;  // how it flies to the launcher
  EffectName emissionTemplateKey;
  FloatRange emissionTime;  // seconds
  StatName spawnRateStat;
  DESCRIBE(PickupConfiguration, (), id, collectFeedback, collectVfx, pickupTemplate, emissionParams,
           emissionTemplateKey, emissionTime, spawnRateStat)
};

class PickupCollection : public Settings {
 public:
  std::vector<PickupConfiguration> configurations;
  const PickupConfiguration& GetConfiguration(std::string_view pickupId) const;  // fails for an unknown id
  void OnLoaded() override;
  DESCRIBE(PickupCollection, (), configurations)
};

}  // namespace Talvero::Ottrel::Commons::inline Pickups
