#include "gameplay/Runtime/Towers/room-towers.h"

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Enemies/enemy-spawner.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/announce.h"
#include "gameplay/sorting.h"

namespace Talvero::Ottrel::Gameplay {

std::vector<Ref<TowerSlot>> RoomTowerContext::FreeSlots() const {
  std::vector<Ref<TowerSlot>> free = FindAll<TowerSlot>();
  std::erase_if(free, [this](const Ref<TowerSlot>& slot) { return IsOccupied(slot); });
  std::ranges::stable_sort(free, [](const Ref<TowerSlot>& a, const Ref<TowerSlot>& b) {
    const Vec2 left = a->GetBottom(), right = b->GetBottom();
    return std::tie(left.x, left.y) < std::tie(right.x, right.y);
  });
  return free;
}

// --- one tower appears

class TowerBuildingTask final : public IGameplayTask {
 public:
  TowerBuildingTask(Tower& tower, std::shared_ptr<TowerBuilder> builder) : builder(std::move(builder)) {
    for (const Ref<Damageable>& thing : tower.object->GetAllInChildren<Damageable>())
      pieces.push_back({thing, LowerEdge(*thing), thing->object->LocalScale()});
    std::ranges::stable_sort(pieces, [](auto& a, auto& b) { return a.lowerEdge < b.lowerEdge; });
    for (const Piece& piece : pieces) piece.thing->GetBody()->SetSimulated(false);
    tower.ToggleRenderers(false);
    timePerPiece = this->builder->configuration->buildTimePerTower / static_cast<float>(pieces.size());
  }

  bool IsDone() const override { return settled; }

  // Each piece in its time, however long the frame was.
  void Process(float deltaTime) override {
    elapsed += deltaTime;
    if (shown < pieces.size()) {
      for (; shown < pieces.size() && elapsed >= timePerPiece; elapsed -= timePerPiece) Show(pieces[shown++]);
      if (shown == pieces.size()) elapsed = 0;
    } else if (!settled && elapsed >= PopUpTime) {
      settled = true;
      for (const Piece& piece : pieces)
        if (piece.thing) Settle(*piece.thing);
    }
  }

 private:
  static constexpr float PopUpTime = 0.14f;

  struct Piece {
    Ref<Damageable> thing;
    float lowerEdge;
    Vec3 scale;
  };

  static float LowerEdge(const Damageable& thing) {
    const Ref<Renderer> renderer = thing.object->GetInChildren<Renderer>();
    return renderer ? renderer->Bounds().min.y : thing.object->Position().y;
  }

  static void Settle(const Damageable& thing) {
    thing.GetBody()->SetSimulated(true);
    // Some were made while what they hold was still growing.
    for (const Ref<Joint>& joint : thing.object->GetAllInChildren<Joint>()) joint->Refresh();
  }

  void Show(const Piece& piece) {
    if (!piece.thing) return;
    const Ref<SceneObject> object = piece.thing->object;
    for (const Ref<Renderer>& part : object->GetAllInChildren<Renderer>()) part->SetEnabled(true);
    Animate(*piece.thing, PopUpTime, Ease::OutBack,
            [object, scale = piece.scale](float size) { object->SetLocalScale(scale * size); });
    const Ref<Block> block = As<Block>(piece.thing);
    if (!block) return;
    const MaterialVisualSettings* looks = EntryFor(builder->blockSettings->visualSettings, block->blockMaterial);
    if (looks && !looks->SpawnVfx.empty()) builder->vfxPools->Show(looks->SpawnVfx, object->Position());
    builder->feedback->PlayFeedback(builder->blockSettings->blockPlacedFeedback);
  }

  const std::shared_ptr<TowerBuilder> builder;
  std::vector<Piece> pieces;  // from below
  float timePerPiece, elapsed = 0;
  size_t shown = 0;
  bool settled = false;
};

// Blocks cover each other in their usual order, behind everything else that is in front of a room's ground.
static void SortBlocks(const Tower& tower) {
  const std::vector<Ref<Block>> blocks = tower.object->GetAllInChildren<Block>();
  float farthest = -FLT_MAX;
  for (const Ref<Block>& block : blocks)
    farthest = std::max(farthest, SortingExtensions::GetZBasedOnRenderer(*block->meshRenderer));
  for (const Ref<Block>& block : blocks) {
    const float z = block->IsStatic() ? SortingExtensions::StaticBlockZ
                                      : SortingExtensions::GetZBasedOnRenderer(*block->meshRenderer) - farthest +
                                            SortingExtensions::TowerStartingZ;
    block->object->SetPosition(Vec3(Flat(block->object->Position()), z));
  }
}

GameplayTaskPtr TowerBuilder::Build(Tower& tower) {
  SortBlocks(tower);
  return std::make_shared<TowerBuildingTask>(tower, std::shared_ptr<TowerBuilder>(shared_from_this(), this));
}

// --- a room gets its towers

namespace {

// Those that stand in the terrain already.
class ExistingTowerInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    for (const Ref<TowerSlot>& slot : FindAll<TowerSlot>())
      if (const Ref<Tower> tower = slot->object->GetInChildren<Tower>()) {
        room->Towers.push_back({tower, slot});
        room->OccupiedSlots.push_back(slot);
        building.push_back(builder->Build(*tower));
      }
  }

  GameplayTaskPtr OnDisplay() override {
    run->PreviouslySpawnedTowers.clear();
    for (const TowerContext& tower : room->Towers) run->PreviouslySpawnedTowers.push_back(tower.Tower->object->name);
    return std::make_shared<ParallelGameplayTask>(std::move(building));
  }

 private:
  Needs<RoomTowerContext> room;
  Needs<ActiveRun> run;
  Needs<TowerBuilder> builder;
  GameplayTasks building;
};

// Chooses a tower for every place that is left, and then has the enemies and the pickup come.
class TowerInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    for (const Ref<Block>& block : FindAll<Block>())
      if (!block->object->GetInParents<Tower>()) blocks->Blocks.push_back(block);
  }

  GameplayTaskPtr OnDisplay() override {
    return std::make_shared<SequentialGameplayTask>(GameplayTasks{
        std::make_shared<ParallelGameplayTask>(FillSlots()),
        std::make_shared<DeferredGameplayTask>([this] { return enemies->SpawnEnemies(*room); }),
        std::make_shared<ActionExecutionTask>([this] { pickups->SpawnPickup(rng->GetRng(SeedType::Pickup)); })});
  }

  GameplayTaskPtr OnGameplayStart() override {
    for (const TowerContext& tower : room->Towers)
      for (const Ref<Block>& block : tower.Tower->object->GetAllInChildren<Block>()) blocks->Blocks.push_back(block);
    for (const Ref<Block>& block : blocks->Blocks) block->Initialize();
    return nullptr;
  }

 private:
  GameplayTasks FillSlots() {
    const RoomBuildingConfiguration& wanted = configuration->BuildingConfiguration();
    int extraTowers = random.Next(wanted.ExtraTowerSpawnRange.Min, wanted.ExtraTowerSpawnRange.Max + 1);
    standing = run->PreviouslySpawnedTowers;
    GameplayTasks building;
    for (const Ref<TowerSlot>& slot : SlotsInOrder()) {
      const bool isExtra = slot->towerType == TowerType::XSmall || slot->towerType == TowerType::Floater;
      if (isExtra && extraTowers-- <= 0) continue;
      room->OccupiedSlots.push_back(slot);
      if (const RoomTowerReference plan = Choose(*slot)) {
        Tower& tower = Clone(plan.Get(), slot->object);
        room->Towers.push_back({&tower, slot});
        building.push_back(builder->Build(tower));
      }
    }
    return building;
  }

  // Those that matter most first, the others shuffled.
  std::vector<Ref<TowerSlot>> SlotsInOrder() {
    std::vector<Ref<TowerSlot>> slots = room->FreeSlots();
    std::map<const TowerSlot*, int> order;
    for (const Ref<TowerSlot>& slot : slots) order[&*slot] = random.Next(0, 100);
    std::ranges::stable_sort(slots, [&](const Ref<TowerSlot>& a, const Ref<TowerSlot>& b) {
      return std::tuple(!a->prioritizedSpawn, order[&*a]) < std::tuple(!b->prioritizedSpawn, order[&*b]);
    });
    return slots;
  }

  RoomTowerReference Choose(const TowerSlot& slot) {
    const auto* boss = dynamic_cast<const BossRoomConfiguration*>(configuration.get());
    if (boss && context->Type == RoomType::BossRoom && slot.towerType == TowerType::Boss && boss->towerReference)
      return boss->towerReference;

    std::vector<const TowerMetadata*> fitting = catalogue->GetTowersForType(slot.towerType);
    std::erase_if(fitting, [&](const TowerMetadata* tower) { return !Fits(*tower, slot); });
    if (fitting.empty()) return {};
    constexpr int MostTries = 6;  // to find one that the room hasn't got yet
    const TowerMetadata* chosen = nullptr;
    for (int tries = 0; tries < MostTries && (!chosen || IsIn(chosen->Name, used)); ++tries)
      chosen = Random(fitting, random);
    used.push_back(chosen->Name);
    run->PreviouslySpawnedTowers.push_back(chosen->Name);
    return chosen->Template;
  }

  bool Fits(const TowerMetadata& tower, const TowerSlot& slot) const {
    return configuration->BuildingConfiguration().TowerDifficultyRange.Contains(tower.Difficulty) &&
           !IsIn(tower.Name, standing) &&
           std::ranges::none_of(tower.Tags, [&](const TowerTag& tag) { return IsIn(tag, slot.excludeTags); });
  }

  Needs<IRoomConfiguration> configuration;
  Needs<RoomContext> context;
  Needs<RoomTowerContext> room;
  Needs<RoomBlockContext> blocks;
  Needs<RoomRngContext> rng;
  Needs<TowerCollection> catalogue;
  Needs<TowerBuilder> builder;
  Needs<ActiveRun> run;
  Needs<IEnemySpawner> enemies;
  Needs<IPickupSpawner> pickups;
  IRandom& random = rng->GetRng(SeedType::Room);
  std::vector<std::string> standing, used;  // names of towers: from the start, and chosen for this room
};

}  // namespace

REGISTER(TowerBuildingConfiguration)

ROOM_SYSTEMS(ExistingTowerInitializationSystem, TowerInitializationSystem)
ROOM_SERVICES(TowerBuilder)
ROOM_CONTEXTS(RoomTowerContext)

}  // namespace Talvero::Ottrel::Gameplay
