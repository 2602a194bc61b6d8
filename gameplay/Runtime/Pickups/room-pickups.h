// A room has one pickup at most. The first thing that touches it sends it flying to the launcher, which gets what is in
// it. A pickup that wasn't collected comes back in the next room.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

// Collected by the first thing that touches it.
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

// Gives the launcher what is in one kind of pickup, and ignores the others.
struct IPickupProcessor {
  virtual void HandlePickup(const std::string& pickupId) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
