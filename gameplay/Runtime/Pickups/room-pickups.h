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
  PickupSpawner(std::shared_ptr<PickupCollection> pickups, std::shared_ptr<ActiveRun> run,
                std::shared_ptr<IStatProvider> stats, std::shared_ptr<ILuckEvaluator> luck,
                std::shared_ptr<LuckDisplayQueue> luckDisplays)
      : pickups(std::move(pickups)),
        run(std::move(run)),
        stats(std::move(stats)),
        luck(std::move(luck)),
        luckDisplays(std::move(luckDisplays)) {}
  void SpawnPickup(IRandom& random) override;
  void DisableAllPickups() override;

 private:
  const PickupConfiguration* Choose(float lot, bool& lucky) const;  // nullptr: none this time
  bool IsLeftOver(const std::string& pickupId) const;

  const std::shared_ptr<PickupCollection> pickups;
  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<IStatProvider> stats;
  const std::shared_ptr<ILuckEvaluator> luck;
  const std::shared_ptr<LuckDisplayQueue> luckDisplays;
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
  PickupProcessingSystem(std::shared_ptr<PickupCollection> pickups, std::shared_ptr<PickupFlights> flights,
                         std::shared_ptr<DarazContext> daraz, std::shared_ptr<IDarazHealing> healing,
                         std::shared_ptr<ActiveRun> run, std::shared_ptr<IStatProvider> stats,
                         std::shared_ptr<IVfxPoolManager> vfxPools, std::shared_ptr<IFeedbackController> feedback)
      : pickups(std::move(pickups)),
        flights(std::move(flights)),
        daraz(std::move(daraz)),
        healing(std::move(healing)),
        run(std::move(run)),
        stats(std::move(stats)),
        vfxPools(std::move(vfxPools)),
        feedback(std::move(feedback)) {}
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Collect(const PickupCollectedContext& collected);
  void Give(const PickupConfiguration& pickup);

  const std::shared_ptr<PickupCollection> pickups;
  const std::shared_ptr<PickupFlights> flights;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<IDarazHealing> healing;
  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<IStatProvider> stats;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
  const std::shared_ptr<IFeedbackController> feedback;
};

}  // namespace Talvero::Ottrel::Gameplay
