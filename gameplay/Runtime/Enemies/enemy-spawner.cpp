#include "gameplay/Runtime/Enemies/enemy-spawner.h"

#include "engine/random.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/announce.h"
#include "gameplay/sorting.h"

namespace Talvero::Ottrel::Gameplay {

using EnemySlots = std::vector<Ref<EnemySlot>>;

class EnemySpawner final : public virtual Service, public IEnemySpawner {
 public:
  GameplayTaskPtr SpawnEnemies(const RoomTowerContext& towers) override;

 private:
  struct Places {
    std::vector<EnemySlots> slots;  // of each tower
    int taken = 0;                  // by enemies who came with their towers
  };
  Places FindPlaces(const RoomTowerContext& towers, bool extra);
  void Shuffle(EnemySlots& slots);
  void Spawn(const EnemySlot& slot);
  void Add(Enemy& enemy);
  const Enemy* ChooseTemplate(EnemyType type) const;

  Needs<RoomEnemyContext> enemies;
  Needs<EnemySettings> settings;
  Needs<WorldConfiguration> world;
  Needs<IRoomConfiguration> room;
  Needs<RoomRngContext> random;
};

static EnemySlots FreeSlots() {
  EnemySlots slots = FindAll<EnemySlot>();
  std::erase_if(slots, [](const Ref<EnemySlot>& slot) { return bool(slot->object->GetInParents<Tower>()); });
  return slots;
}

// One from each tower, and again, until there are enough.
static EnemySlots Select(int count, std::vector<EnemySlots> slots) {
  EnemySlots selected;
  for (bool anyLeft = true; anyLeft;) {
    anyLeft = false;
    for (EnemySlots& tower : slots) {
      if (static_cast<int>(selected.size()) >= count) return selected;
      if (tower.empty()) continue;
      selected.push_back(tower.back());
      tower.pop_back();
      anyLeft = true;
    }
  }
  return selected;
}

GameplayTaskPtr EnemySpawner::SpawnEnemies(const RoomTowerContext& towers) {
  const RoomBuildingConfiguration& building = room->BuildingConfiguration();
  const auto draw = [this](IntRange range) { return random->GetRng(SeedType::Room).Next(range.Min, range.Max + 1); };

  Places normal = FindPlaces(towers, false);
  if (EnemySlots free = FreeSlots(); !free.empty()) normal.slots.push_back(std::move(free));
  EnemySlots chosen = Select(draw(building.EnemySpawnRange) - normal.taken, normal.slots);
  const Places extra = FindPlaces(towers, true);
  const EnemySlots more = Select(draw(building.ExtraTowerEnemySpawnRange) - extra.taken, extra.slots);
  chosen.insert(chosen.end(), more.begin(), more.end());

  GameplayTasks tasks;
  for (const Ref<EnemySlot>& slot : chosen)
    tasks.push_back(std::make_shared<ActionExecutionTask>([this, slot] { Spawn(*slot); }));
  return std::make_shared<SequentialGameplayTask>(std::move(tasks));
}

EnemySpawner::Places EnemySpawner::FindPlaces(const RoomTowerContext& towers, bool extra) {
  Places places;
  for (const TowerContext& tower : towers.Towers) {
    const TowerType type = tower.Tower->TowerType;
    if ((type == TowerType::XSmall || type == TowerType::Floater) != extra) continue;
    EnemySlots free;
    for (const Ref<EnemySlot>& slot : tower.Tower->object->GetAllInChildren<EnemySlot>()) {
      const auto there = slot->object->GetAllInChildren<Enemy>();
      if (there.empty()) free.push_back(slot);
      for (const Ref<Enemy>& enemy : there) {
        Add(*enemy);
        SortingExtensions::SetZBasedOnTransform(*enemy->object);
        ++places.taken;
      }
    }
    Shuffle(free);
    if (!free.empty()) places.slots.push_back(std::move(free));
  }
  return places;
}

// Those with priority come first, and so are filled last.
void EnemySpawner::Shuffle(EnemySlots& slots) {
  std::vector<std::pair<int, Ref<EnemySlot>>> lots;
  for (const Ref<EnemySlot>& slot : slots)
    lots.emplace_back(random->GetRng(SeedType::Room).Next(0, 1000) - (slot->prioritySlot ? 1000 : 0), slot);
  std::ranges::stable_sort(lots, [](const auto& a, const auto& b) { return a.first < b.first; });
  std::transform(lots.begin(), lots.end(), slots.begin(), [](const auto& lot) { return lot.second; });
}

void EnemySpawner::Spawn(const EnemySlot& slot) {
  static constexpr float EnemyZ = -7;
  if (const Enemy* chosen = ChooseTemplate(slot.type))
    Add(Clone(*chosen, Vec3(slot.GetSpawnPosition(), EnemyZ), 0, slot.object));
  else
    Log::Error("Enemy prefab not found for slot {0} not found in the enemy pool.", NameOf(slot.type));
}

// Each blinks at another time.
void EnemySpawner::Add(Enemy& enemy) {
  enemies->Add(enemy);
  const Ref<Animator> animator = enemy.animator;
  if (animator && animator->State() == "Idle")
    animator->Play("Idle", std::fmod(0.37f * static_cast<float>(enemies->Enemies.size()), 1.0f));
}

// Each world has its own; chance picks one of those of a type.
const Enemy* EnemySpawner::ChooseTemplate(EnemyType type) const {
  std::vector<const Enemy*> fitting;
  for (const auto& reference : settings->EnemiesOf(*world))
    if (const Ref<Enemy> enemy = reference.Get().Get<Enemy>(); enemy && enemy->type == type)
      fitting.push_back(enemy.TryGet());
  return fitting.empty() ? nullptr : fitting[Random::Range(0, static_cast<int>(fitting.size()))];
}

ROOM_SERVICES(EnemySpawner)

}  // namespace Talvero::Ottrel::Gameplay
