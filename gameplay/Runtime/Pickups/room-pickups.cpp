#include "gameplay/Runtime/Pickups/room-pickups.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/random.h"
#include "game-commons/Runtime/Pickups/pickups.h"
#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Power/luck-display.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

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

// --- in the room

void PickupSpawner::SpawnPickup(IRandom& random) {
  const std::vector<Ref<PickupSlot>> slots = FindAll<PickupSlot>();
  if (slots.empty()) return;
  bool lucky = false;
  const PickupConfiguration* chosen = Choose(random.Next(0.0f, 1.0f), lucky);
  if (!chosen) return;

  const SceneObject& slot = *slots[Random::Range(0, static_cast<int>(slots.size()))]->object;
  const Ref<Pickup> pickup = Clone(chosen->pickupTemplate.Get(), slot.Position(), slot.Rotation()).Get<Pickup>();
  pickup->PickupId = chosen->id;
  spawned.push_back(pickup);
  if (lucky) luckDisplays->Create({.Position = Flat(slot.Position()), .Delay = 0.1f, .WithFeedback = true});
  if (!IsLeftOver(chosen->id)) run->UnConsumedPickups.push_back(chosen->id);
}

const PickupConfiguration* PickupSpawner::Choose(float lot, bool& lucky) const {
  for (const PickupConfiguration& pickup : pickups->configurations)
    if (IsLeftOver(pickup.id) || luck->LuckCheck(stats->Get<float>(pickup.spawnRateStat), lot, lucky)) return &pickup;
  return nullptr;
}

bool PickupSpawner::IsLeftOver(const std::string& pickupId) const {
  const auto& left = run->UnConsumedPickups;
  return std::find(left.begin(), left.end(), pickupId) != left.end();
}

void PickupSpawner::DisableAllPickups() {
  for (const Ref<Pickup>& pickup : spawned)
    if (pickup) pickup->object->SetActive(false);
}

// --- to the launcher

void PickupProcessingSystem::Initialize() {
  MessageBus<PickupCollectedContext>::RegisterListener(
      *this, [this](const PickupCollectedContext& collected) { Collect(collected); });
}

void PickupProcessingSystem::Collect(const PickupCollectedContext& collected) {
  const PickupConfiguration& pickup = pickups->GetConfiguration(collected.PickupId);
  const Vec2 from = collected.Position, to = daraz->Daraz->boxCollider->Bounds().Center();
  const Vec2 control = BezierExtensions::GetBezierControlPoint(pickup.emissionParams, from, to);
  const Ref<PoolableVfx> vfx = vfxPools->Show(pickup.emissionTemplateKey, Vec3(from, 0));
  flights->Create({.Pickup = &pickup,
                   .Duration = vfx ? Random::Range(pickup.emissionTime.Min, pickup.emissionTime.Max) : 0,
                   .Trajectory = {Vec3(from, 0), Vec3(control, 0), Vec3(to, 0)},
                   .Vfx = vfx});
  feedback->PlayFeedback(pickup.collectFeedback);
  vfxPools->Show(pickup.collectVfx, Vec3(from, 0));
}

void PickupProcessingSystem::FixedUpdate(float fixedDeltaTime) {
  for (PickupFlightContext& flight : flights->Values()) {
    flight.ElapsedTime += fixedDeltaTime;
    if (flight.ElapsedTime < flight.Duration) {
      if (flight.Vfx) flight.Vfx->object->SetPosition(flight.Trajectory.GetValue(flight.ElapsedTime / flight.Duration));
      continue;
    }
    vfxPools->Return(flight.Vfx);
    Give(*flight.Pickup);
    flights->SafeRemove(flight);
  }
}

void PickupProcessingSystem::Give(const PickupConfiguration& pickup) {
  std::erase(run->UnConsumedPickups, pickup.id);
  if (pickup.gift == PickupGift::Shield) return healing->AddShield(stats->Get<int>(StatIds::PICKUP_SHIELD_AMOUNT));
  const auto part = stats->Get<FloatRange>(StatIds::PICKUP_HEAL_AMOUNT);
  healing->HealRelative(Random::Range(part.Min, part.Max));
}

ROOM_SYSTEMS(PickupProcessingSystem)
ROOM_SERVICES(PickupSpawner)
ROOM_QUEUE(PickupFlights, 4)

}  // namespace Talvero::Ottrel::Gameplay
