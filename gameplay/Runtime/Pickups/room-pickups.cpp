#include "gameplay/Runtime/Pickups/room-pickups.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/lists.h"
#include "engine/random.h"
#include "game-commons/Runtime/Pickups/pickups.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Power/luck-display.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// Collected: the launcher gets what is in it after a while.
struct PickupCollectionContext {
  std::string PickupId;
  float ElapsedTime = 0, Duration = 0;  // seconds
};
using PickupCollections = ReferenceContextCollectionBase<PickupCollectionContext>;

// What is seen of it meanwhile.
struct PickupEmissionContext {
  Ref<PoolableVfx> Vfx;
  QuadraticBezierTrajectory Trajectory;
  float ElapsedTime = 0, Duration = 0;  // seconds
};
using PickupEmissions = ReferenceContextCollectionBase<PickupEmissionContext>;

// Which pickup of the collection gives what.
class GameplayPickupSettings : public Settings {
 public:
  std::string HealPickupId, ShieldPickupId;
  DESCRIBE(GameplayPickupSettings, (), HealPickupId, ShieldPickupId)
};

class HealPickupProcessor final : public virtual Service, public IPickupProcessor {
 public:
  void HandlePickup(const std::string& pickupId) override {
    if (pickupId != settings->HealPickupId) return;
    const auto part = stats->Get<FloatRange>(StatIds::PICKUP_HEAL_AMOUNT);
    healing->HealRelative(Random::Range(part.Min, part.Max));
  }

 private:
  Needs<GameplayPickupSettings> settings;
  Needs<IDarazHealing> healing;
  Needs<IStatProvider> stats;
};

class ShieldPickupProcessor final : public virtual Service, public IPickupProcessor {
 public:
  void HandlePickup(const std::string& pickupId) override {
    if (pickupId == settings->ShieldPickupId) healing->AddShield(stats->Get<int>(StatIds::PICKUP_SHIELD_AMOUNT));
  }

 private:
  Needs<GameplayPickupSettings> settings;
  Needs<IDarazHealing> healing;
  Needs<IStatProvider> stats;
};

// Where a place in the room is seen, in front of all that is drawn over the room.
static Vec3 AboveUi(const RenderingStack& rendering, Vec2 place) {
  constexpr float Nearest = -9;
  return Vec3(rendering.UiCamera->ViewportToWorld(rendering.GameCamera->WorldToViewport(place)), Nearest);
}

class PickupProcessingSystem final : public GameplaySystemBase {
 public:
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Collect(const PickupCollectedContext& collected);
  float Emit(const PickupConfiguration& pickup, Vec2 from);  // gives how long it flies

  Needs<PickupCollection> pickups;
  Needs<PickupCollections> collected;
  Needs<PickupEmissions> emissions;
  Needs<DarazContext> daraz;
  Needs<ActiveRun> run;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
  NeedsRef<RenderingStack> rendering;
  NeedsAll<IPickupProcessor> processors;
};

class PickupEmissionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<PickupEmissions> emissions;
  Needs<VfxPoolManager> vfxPools;
  NeedsRef<RenderingStack> rendering;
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
  Needs<News> news;
  std::vector<Ref<Pickup>> spawned;
};

void Pickup::OnCreated() {
  if (!prePlacedPickupId.empty()) PickupId = prePlacedPickupId;
}

void Pickup::OnTriggerEnter(Collider& other) {
  if (!std::exchange(available, false)) return;
  MessageBus<PickupCollectedContext>::SendMessage({.PickupId = PickupId, .Position = Flat(object->Position())});
  Destroy(*object);
}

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
  if (IsLeftOver(chosen->id)) return;
  run->UnConsumedPickups.push_back(chosen->id);
  news->Tell(PickupSpawned{chosen->id});
}

const PickupConfiguration* PickupSpawner::Choose(float lot, bool& lucky) const {
  for (const PickupConfiguration& pickup : pickups->configurations)
    if (IsLeftOver(pickup.id) || luck->LuckCheck(stats->Get<float>(pickup.spawnRateStat), lot, lucky)) return &pickup;
  return nullptr;
}

bool PickupSpawner::IsLeftOver(const std::string& pickupId) const { return IsIn(pickupId, run->UnConsumedPickups); }

void PickupSpawner::DisableAllPickups() {
  for (const Ref<Pickup>& pickup : spawned)
    if (pickup) pickup->object->SetActive(false);
}

// --- to the launcher

void PickupProcessingSystem::Initialize() {
  MessageBus<PickupCollectedContext>::RegisterListener(
      *this, [this](const PickupCollectedContext& message) { Collect(message); });
}

void PickupProcessingSystem::Collect(const PickupCollectedContext& message) {
  const PickupConfiguration& pickup = pickups->GetConfiguration(message.PickupId);
  collected->Create({.PickupId = pickup.id, .Duration = Emit(pickup, message.Position)});
  feedback->PlayFeedback(pickup.collectFeedback);
  vfxPools->Show(pickup.collectVfx, Vec3(message.Position, 0));
}

float PickupProcessingSystem::Emit(const PickupConfiguration& pickup, Vec2 from) {
  const Ref<PoolableVfx> vfx = vfxPools->Show(pickup.emissionTemplateKey, AboveUi(*rendering, from));
  if (!vfx) return 0;
  vfx->object->SetLocalScale(rendering->UiCamera->halfHeight / rendering->GameCamera->halfHeight);
  const float duration = Random::Range(pickup.emissionTime.Min, pickup.emissionTime.Max);
  const Vec2 to = daraz->Daraz->boxCollider->Bounds().Center();
  const Vec2 control = BezierExtensions::GetBezierControlPoint(pickup.emissionParams, from, to);
  emissions->Create({.Vfx = vfx, .Trajectory = {Vec3(from, 0), Vec3(control, 0), Vec3(to, 0)}, .Duration = duration});
  return duration;
}

void PickupProcessingSystem::FixedUpdate(float fixedDeltaTime) {
  for (PickupCollectionContext& pickup : collected->Values()) {
    pickup.ElapsedTime += fixedDeltaTime;
    if (pickup.ElapsedTime < pickup.Duration) continue;
    for (const auto& processor : processors) processor->HandlePickup(pickup.PickupId);
    std::erase(run->UnConsumedPickups, pickup.PickupId);
    collected->SafeRemove(pickup);
  }
}

void PickupEmissionSystem::FixedUpdate(float fixedDeltaTime) {
  for (PickupEmissionContext& emission : emissions->Values()) {
    emission.ElapsedTime += fixedDeltaTime;
    if (emission.ElapsedTime < emission.Duration) {
      const Vec3 place = emission.Trajectory.GetValue(emission.ElapsedTime / emission.Duration);
      emission.Vfx->object->SetPosition(AboveUi(*rendering, Flat(place)));
      continue;
    }
    vfxPools->Return(emission.Vfx);
    emissions->SafeRemove(emission);
  }
}

REGISTER(Pickup)
REGISTER(GameplayPickupSettings)

ROOM_SYSTEMS(PickupProcessingSystem, PickupEmissionSystem)
ROOM_SERVICES(PickupSpawner, HealPickupProcessor, ShieldPickupProcessor)
ROOM_QUEUE(PickupCollections, 2)
ROOM_QUEUE(PickupEmissions, 4)

}  // namespace Talvero::Ottrel::Gameplay
