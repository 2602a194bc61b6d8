#include "gameplay/Runtime/Pickups/room-pickups.h"

#include "engine/random.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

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
      flight.Vfx->object->SetPosition(flight.Trajectory.GetValue(flight.ElapsedTime / flight.Duration));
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
