// What stands in some slots in the place of a tower: enemies, jetpacks with a rider, mechanics.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/random-choice.h"
#include "gameplay/Runtime/Enemies/Jetpacks/jetpacks.h"
#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct WeightedEnemy {
  AssetReference<Gameplay::Enemy> Enemy;
  float Weight = 1;
  DESCRIBE(WeightedEnemy, (), Enemy, Weight)
};
struct WeightedJetpack {
  AssetReference<Gameplay::Jetpack> Jetpack;
  float Weight = 0;
  std::vector<WeightedEnemy> Enemies;  // who may ride it
  DESCRIBE(WeightedJetpack, (), Jetpack, Weight, Enemies)
};
struct WeightedTowerReplacement {
  Commons::TowerType TowerType = Commons::TowerType::Medium;  // of the slot
  float Weight = 1;
  std::vector<WeightedEnemy> Enemies;
  WeightedJetpack Jetpack;
  DESCRIBE(WeightedTowerReplacement, (), TowerType, Weight, Enemies, Jetpack)
};
struct TowerReplacementConfiguration {
  IntRange SpawnRange;
  std::vector<WeightedTowerReplacement> TowerReplacements;
  DESCRIBE(TowerReplacementConfiguration, (), SpawnRange, TowerReplacements)
};
class TowerReplacementConfigurationCollection : public MechanicConfigurationCollection<TowerReplacementConfiguration> {
 public:
  DESCRIBE(TowerReplacementConfigurationCollection, (MechanicConfigurationCollection<TowerReplacementConfiguration>))
};

namespace {

// One of them, more often the more it weighs; nullptr when nothing weighs anything.
template <class T>
const T* Pick(const std::vector<T>& entries, IRandom& random) {
  float total = 0;
  for (const T& entry : entries) total += entry.Weight;
  float lot = random.Next(0.0f, total);
  for (const T& entry : entries) {
    if (lot < entry.Weight) return &entry;
    lot -= entry.Weight;
  }
  return nullptr;
}

class WeightedTowerReplacementSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnDisplay() override {
    const auto* replacement = mechanics->Get<TowerReplacementConfiguration>();
    const auto* mechanic = mechanics->Get<ReplacementMechanicConfiguration>();
    const int replacements = replacement ? Draw(replacement->SpawnRange) : 0;
    const int things = mechanic ? Draw(mechanic->SpawnRange) : 0;
    for (int i = 0; i < replacements; ++i)
      if (!ReplaceOne(replacement->TowerReplacements)) break;
    if (things > 0 && !mechanic->ReplacementMechanics.empty()) PlaceMechanics(things, mechanic->ReplacementMechanics);
    return nullptr;
  }

 private:
  int Draw(IntRange range) { return random.Next(range.Min, range.Max + 1); }

  // False when there is no place left.
  bool ReplaceOne(const std::vector<WeightedTowerReplacement>& replacements) {
    if (replacements.empty()) return false;
    const WeightedTowerReplacement* picked = Pick(replacements, random);
    const WeightedTowerReplacement& entry = picked ? *picked : replacements.back();
    std::vector<Ref<TowerSlot>> slots = towers->FreeSlots();
    std::erase_if(slots, [&](const Ref<TowerSlot>& slot) { return slot->towerType != entry.TowerType; });
    if (slots.empty()) return false;
    const Ref<TowerSlot> slot = Random(slots, random);

    float total = entry.Jetpack.Weight;
    for (const WeightedEnemy& enemy : entry.Enemies) total += enemy.Weight;
    const bool flies = random.Next(0.0f, total) < entry.Jetpack.Weight && !entry.Jetpack.Enemies.empty();
    const WeightedEnemy* enemy = Pick(flies ? entry.Jetpack.Enemies : entry.Enemies, random);
    if (!enemy) return true;
    if (flies)
      jetpacks->Add(entry.Jetpack.Jetpack.Get(), enemy->Enemy.Get(), slot, false, *enemies);
    else
      PutUp(enemy->Enemy.Get(), *slot);
    towers->OccupiedSlots.push_back(slot);
    return true;
  }

  // On its feet, not with its middle on the ground.
  void PutUp(const Enemy& plan, const TowerSlot& slot) {
    Enemy& enemy = Clone(plan, slot.object);
    enemy.object->SetLocalPosition(Vec2(0, EnemySlot::GetEnemySize(enemy.type) / 2));
    enemies->Add(enemy);
  }

  void PlaceMechanics(int count, const std::vector<AssetReference<SceneObject>>& templates) {
    std::vector<Ref<TowerSlot>> slots = towers->FreeSlots();
    std::erase_if(slots, [](const Ref<TowerSlot>& slot) {
      return !slot->allowMechanics || (slot->towerType != TowerType::XSmall && slot->towerType != TowerType::Floater);
    });
    Shuffle(slots, random);
    slots.resize(std::min<size_t>(count, slots.size()));
    for (const Ref<TowerSlot>& slot : slots) {
      Clone(Random(templates, random).Get(), Vec3(slot->GetCenter(), slot->object->Position().z), 0);
      towers->OccupiedSlots.push_back(slot);
    }
  }

  Needs<MechanicConfigurationProvider> mechanics;
  Needs<RoomTowerContext> towers;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomJetpackContext> jetpacks;
  Needs<RoomRngContext> rng;
  IRandom& random = rng->GetRng(SeedType::Room);
};

}  // namespace

REGISTER(WeightedEnemy)
REGISTER(WeightedJetpack)
REGISTER(WeightedTowerReplacement)
REGISTER(TowerReplacementConfiguration)
REGISTER(RoomMechanicConfiguration<TowerReplacementConfiguration>)
REGISTER(WorldMechanicConfiguration<TowerReplacementConfiguration>)
REGISTER(TowerReplacementConfigurationCollection)

ROOM_SYSTEMS(WeightedTowerReplacementSystem)

}  // namespace Talvero::Ottrel::Gameplay
