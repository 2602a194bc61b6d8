// Walks through every world as a player may: whatever chance picks must be there, fit and stand.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/files.h"
#include "engine/physics/physics.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "game-commons/Runtime/Pickups/pickups.h"
#include "game-commons/Runtime/Worlds/world-provider.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/Runtime/Terrain/terrain.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct WorldContentTest : testing::Test {
  const std::shared_ptr<WorldCollection> worlds = Assets::Load<WorldCollection>("worlds");
  const std::shared_ptr<TerrainCollection> terrains = Assets::Load<TerrainCollection>("terrain-collection");
  const std::shared_ptr<TowerCollection> towers = Assets::Load<TowerCollection>("tower-collection");
  const std::shared_ptr<TowerSlotsConfiguration> slots = Assets::Load<TowerSlotsConfiguration>("tower-slots");

  ~WorldContentTest() override { Scenes::Close(); }

  // Those that a room may get.
  std::vector<const TerrainMetadata*> Terrains(const Flags<TerrainType>& types, const IRoomConfiguration& room) const {
    auto fitting = terrains->GetTerrainsByType(types);
    std::erase_if(fitting, [&](auto* terrain) {
      return !room.BuildingConfiguration().TerrainDifficultyRange.Contains(terrain->Difficulty);
    });
    return fitting;
  }
  std::vector<const TowerMetadata*> Towers(const TowerSlot& slot, const IRoomConfiguration& room) const {
    std::vector<const TowerMetadata*> fitting;
    for (const TowerMetadata& tower : towers->towers)
      if (tower.Type == slot.towerType &&
          room.BuildingConfiguration().TowerDifficultyRange.Contains(tower.Difficulty) &&
          std::ranges::none_of(tower.Tags, [&](auto& tag) { return std::ranges::count(slot.excludeTags, tag); }))
        fitting.push_back(&tower);
    return fitting;
  }

  void ExpectAFight(const TerrainMetadata& terrain, const IRoomConfiguration& room) const {
    SCOPED_TRACE(terrain.Name);
    const SceneObject& ground = *terrain.Terrain.Get().object;
    EXPECT_FALSE(ground.GetAllInChildren<PickupSlot>().empty());
    const auto places = ground.GetAllInChildren<TowerSlot>();
    EXPECT_FALSE(places.empty());
    for (const Ref<TowerSlot>& place : places) {
      const auto fitting = Towers(*place, room);
      EXPECT_FALSE(fitting.empty()) << "no tower for " << place->object->name;
      for (const TowerMetadata* tower : fitting)
        EXPECT_FALSE(tower->Template.Get().object->GetAllInChildren<EnemySlot>().empty()) << tower->Name;
    }
  }
};

TEST_F(WorldContentTest, EveryRoomFindsWhatItNeeds) {
  ASSERT_GE(worlds->worlds.size(), 2);  // progress within the last one isn't kept
  std::vector<WorldConfigurationReference> all = worlds->worlds;
  for (const WorldOverrides& place : Assets::Load<WorldOverrideCollection>("world-overrides")->worldOverrides)
    for (const WorldOverride& later : place.Overrides) {
      EXPECT_EQ(later.Override.Get()->RoomCount(), all[place.WorldIndex].Get()->RoomCount())
          << "a run may begin in one and go on in the other";
      all.push_back(later.Override);
    }
  for (const WorldConfigurationReference& reference : all) {
    const auto world = reference.Get();
    SCOPED_TRACE(world->displayName);
    EXPECT_GT(world->recommendedAttackPowerCurve(0), 0);
    for (const auto& entry : world->rooms) {
      const IRoomConfiguration& room = *entry;
      SCOPED_TRACE(SimpleNameOf(typeid(room)));
      if (const auto* range = dynamic_cast<const RoomRangeConfiguration*>(entry.get())) {
        const auto fitting = Terrains(range->terrainType, *range);
        EXPECT_GE(fitting.size(), 2) << "the same room would come again at once";
        for (const TerrainMetadata* terrain : fitting) ExpectAFight(*terrain, *range);
      } else if (const auto* boss = dynamic_cast<const BossRoomConfiguration*>(entry.get())) {
        const auto fitting = Terrains(boss->subRoomTerrainType, *boss);
        EXPECT_GE(fitting.size(), 2);
        for (const TerrainMetadata* terrain : fitting) ExpectAFight(*terrain, *boss);
        EXPECT_GT(boss->requiredScore, 0);

        const auto places = boss->finalBossRoom.Get().object->GetAllInChildren<TowerSlot>();
        EXPECT_TRUE(std::ranges::any_of(places, [](auto& place) { return place->towerType == TowerType::Boss; }));
        const auto seats = boss->towerReference.Get().object->GetAllInChildren<EnemySlot>();
        EXPECT_TRUE(std::ranges::any_of(seats, [](auto& seat) { return seat->type == EnemyType::Boss; }));
      } else if (const auto* reward = dynamic_cast<const RewardRoomConfiguration*>(entry.get())) {
        EXPECT_TRUE(reward->rewardRoom.Get().terrainType.AllWithin({TerrainType::Reward}));
        const auto& pools = world->poolWeights.PoolWeights;
        EXPECT_TRUE(std::ranges::any_of(pools, [&](auto& pool) { return pool.Pool == reward->skillPool; }));
      }
    }
  }
}

// The catalogues repeat what the templates say, so that rooms can choose without loading them.
TEST_F(WorldContentTest, CataloguesTellTheTruth) {
  for (const TowerMetadata& listed : towers->towers) {
    const Tower& tower = listed.Template.Get();
    EXPECT_TRUE(tower.TowerType == listed.Type && tower.difficulty == listed.Difficulty && tower.tags == listed.Tags)
        << listed.Name;
  }
  for (const TerrainMetadata& listed : terrains->terrains) {
    const RoomTerrain& terrain = listed.Terrain.Get();
    EXPECT_TRUE(terrain.terrainType.flags == listed.TerrainType.flags && terrain.difficulty == listed.Difficulty &&
                terrain.theme.flags == listed.Theme.flags)
        << listed.Name;
    EXPECT_FALSE(terrain.cameraFocuses.empty()) << listed.Name;
    EXPECT_TRUE(terrain.object->GetInChildren<GameplayTerrainMask>()) << listed.Name;
    EXPECT_TRUE(terrain.object->GetInChildren<GameplayTerrainView>()) << listed.Name;
  }
  for (const PickupConfiguration& pickup : Assets::Load<PickupCollection>("pickup-collection")->configurations)
    EXPECT_TRUE(pickup.pickupTemplate.Get().Get<Pickup>()) << pickup.id;
}

TEST_F(WorldContentTest, TowersStandInTheirPlaces) {
  SceneObject& floor = CreateObject("Floor");
  floor.Add<BoxCollider>().SetSize({1000, 2});
  floor.SetPosition(Vec2(0, -1));
  struct Standing {
    Ref<Block> block;
    Vec2 from;
    std::string tower;
  };
  std::vector<Standing> blocks;
  float x = -400;
  for (const TowerMetadata& listed : towers->towers) {
    const auto slot =
        std::ranges::find_if(slots->towerSlots, [&](auto& candidate) { return candidate.Type == listed.Type; });
    ASSERT_NE(slot, slots->towerSlots.end()) << listed.Name;
    const SceneObject& tower = *Clone(listed.Template.Get(), Vec3(x, 0, 0), 0).object;
    for (const Ref<Block>& block : tower.GetAllInChildren<Block>()) {
      const Box bounds = block->meshRenderer->Bounds();
      EXPECT_TRUE(bounds.min.x > x - slot->Size.x / 2 - 0.2f && bounds.max.x < x + slot->Size.x / 2 + 0.2f &&
                  bounds.max.y < slot->Size.y + 0.2f)
          << listed.Name << ": " << block->object->name << " sticks out";
      blocks.push_back({block, Flat(block->object->Position()), listed.Name});
    }
    x += slot->Size.x + 4;
  }
  for (int step = 0; step < 200; ++step) {
    Scenes::FixedUpdate();
    Physics::Step();
    Scenes::EndFrame();
  }
  for (const Standing& standing : blocks) {
    ASSERT_TRUE(standing.block) << standing.tower;
    EXPECT_LT(glm::distance(Flat(standing.block->object->Position()), standing.from), 0.1f)
        << standing.tower << ": " << standing.block->object->name << " moved";
  }
}

TEST_F(WorldContentTest, TowersStandOnTheGround) {
  for (const TerrainMetadata& listed : terrains->terrains) {
    const SceneObject& terrain = *Clone(listed.Terrain.Get()).object;
    for (const Ref<TowerSlot>& slot : terrain.GetAllInChildren<TowerSlot>()) {
      if (slot->towerType == TowerType::Floater) continue;
      for (const float side : {-0.5f, 0.0f, 0.5f}) {
        const Vec2 foot = slot->GetBottom() + Vec2(side * slot->SelectedConfiguration().BaseWidth, 0.5f);
        const auto hit = Physics::Raycast(foot, {0, -1}, 2);
        EXPECT_TRUE(hit && std::abs(hit->distance - 0.5f) < 0.03f) << listed.Name << ": " << slot->object->name;
      }
    }
    Destroy(*terrain.Get<RoomTerrain>()->object);
    Scenes::EndFrame();
  }
}

// In the widest windows, which show the least of what is above and below.
TEST_F(WorldContentTest, NeitherBarsNorCardsCoverTowers) {
  constexpr float Bars = 0.125f, Cards = 0.165f;  // parts of the window's height
  std::map<TowerType, float> tallest;
  for (const TowerMetadata& listed : towers->towers)
    for (const Ref<Block>& block : Clone(listed.Template.Get(), Vec3(0), 0).object->GetAllInChildren<Block>())
      tallest[listed.Type] = std::max(tallest[listed.Type], block->meshRenderer->Bounds().max.y);
  for (const TerrainMetadata& listed : terrains->terrains) {
    const RoomTerrain& terrain = Clone(listed.Terrain.Get());
    const CameraFocus& shown = *terrain.cameraFocuses[0];
    const float height = shown.Size().y, bottom = shown.Center().y - height / 2;
    for (const Ref<TowerSlot>& slot : terrain.object->GetAllInChildren<TowerSlot>()) {
      const float foot = slot->GetBottom().y;
      EXPECT_GE(foot, bottom + Cards * height) << listed.Name << ": " << slot->object->name;
      EXPECT_LE(foot + tallest[slot->towerType], bottom + (1 - Bars) * height)
          << listed.Name << ": " << slot->object->name;
    }
  }
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
