// A room has one pickup at most. Whoever touches it sends it flying to the launcher, which gets what is in it. One that
// nobody collected comes back in the next room.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "game-commons/Runtime/Pickups/pickups.h"
#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Power/luck-display.h"
#include "gameplay/Runtime/Power/power.h"

namespace Talvero::Ottrel::Gameplay {

struct IPickupSpawner {
  virtual void SpawnPickup(IRandom& random) = 0;  // in one of the room's slots, with some luck
};
struct IPickupDisabler {
  virtual void DisableAllPickups() = 0;  // in this room
};

class PickupSpawner final : public virtual Service, public IPickupSpawner, public IPickupDisabler {
 public:
  void SpawnPickup(IRandom& random) override;
  void DisableAllPickups() override;

 private:
  const PickupConfiguration* Choose(float lot, bool& lucky) const;  // nullptr: none this time
  bool IsLeftOver(const std::string& pickupId) const;

  Needs<PickupCollection> pickups;
  Needs<ActiveRun> run;
  Needs<IStatProvider> stats;
  Needs<ILuckEvaluator> luck;
  Needs<LuckDisplayQueue> luckDisplays;
  std::vector<Ref<Pickup>> spawned;
};

// Collected, and on its way.
struct PickupFlightContext {
  const PickupConfiguration* Pickup = nullptr;
  float ElapsedTime = 0, Duration = 0;  // seconds
  QuadraticBezierTrajectory Trajectory;
  Ref<PoolableVfx> Vfx;  // may be none
};
using PickupFlights = ReferenceContextCollectionBase<PickupFlightContext>;

class PickupProcessingSystem final : public GameplaySystemBase {
 public:
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Collect(const PickupCollectedContext& collected);
  void Give(const PickupConfiguration& pickup);

  Needs<PickupCollection> pickups;
  Needs<PickupFlights> flights;
  Needs<DarazContext> daraz;
  Needs<IDarazHealing> healing;
  Needs<ActiveRun> run;
  Needs<IStatProvider> stats;
  Needs<IVfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

}  // namespace Talvero::Ottrel::Gameplay
