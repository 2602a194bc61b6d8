// Abilities that shake the room, and change what it is built of.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/task.h"
#include "game-commons/Runtime/Effects/effect.h"

namespace Talvero::Ottrel::Gameplay {

struct ActiveEarthquake {
  EarthquakeParameters Parameters;
  std::optional<Box> Bounds = {};  // none: it is felt everywhere
  float Elapsed = 0;               // seconds
};
using ActiveEarthquakes = ReferenceContextCollectionBase<ActiveEarthquake>;

}  // namespace Talvero::Ottrel::Gameplay
