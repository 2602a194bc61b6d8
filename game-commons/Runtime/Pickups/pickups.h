// Things in a room that heroes collect by touching them.
#pragma once

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/assets.h"

namespace Talvero::Ottrel::Commons::inline Pickups {

struct PickupConfiguration {
  std::string id, collectFeedback, collectVfx;
  AssetReference<SceneObject> pickupTemplate;
  Talvero::Commons::RandomQuadraticBezierParameters emissionParams;  // how it flies to the launcher
  std::string emissionTemplateKey;
  Talvero::Commons::FloatRange emissionTime;  // seconds
  std::string spawnRateStat;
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

// One on its way.
struct PickupCollectionContext {
  std::string PickupId;
  float ElapsedTime = 0, Duration = 0;
};
using PickupCollections = Talvero::Commons::ReferenceContextCollectionBase<PickupCollectionContext>;

}  // namespace Talvero::Ottrel::Commons::inline Pickups
