// A room has one pickup at most. Whoever touches it sends it flying to the launcher, which gets what is in it. One that
// nobody collected comes back in the next room.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"

namespace Talvero::Ottrel::Gameplay {

struct PickupSpawned {  // news
  std::string Id;
};

struct IPickupSpawner {
  virtual void SpawnPickup(IRandom& random) = 0;  // in one of the room's slots, with some luck
};
struct IPickupDisabler {
  virtual void DisableAllPickups() = 0;  // in this room
};

}  // namespace Talvero::Ottrel::Gameplay
