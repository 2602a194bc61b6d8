// A room has one pickup at most. Whoever touches it sends it flying to the launcher, which gets what is in it. One that
// nobody collected comes back in the next room.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

// Collected by whatever touches it first.
class Pickup : public Component {
 public:
  std::string prePlacedPickupId;  // of one that stands in the room from the start
  std::string PickupId;

  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Pickup, (Component), prePlacedPickupId)

 private:
  bool available = true;
};
struct PickupCollectedContext {
  std::string PickupId;
  Vec2 Position{0};
};

struct PickupSpawned {  // news; not of one that comes back
  std::string Id;
};

struct IPickupSpawner {
  virtual void SpawnPickup(IRandom& random) = 0;  // in one of the room's slots, with some luck
};
struct IPickupDisabler {
  virtual void DisableAllPickups() = 0;  // in this room
};

}  // namespace Talvero::Ottrel::Gameplay
