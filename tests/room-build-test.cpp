// How rooms come to be: which one comes next, and that the same seeds always make the same.
#include <gmock/gmock.h>

#include "commons/Runtime/Utilities/Hashing/hashing.h"
#include "game-commons/Runtime/Worlds/world-provider.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Enemies/Jetpacks/jetpacks.h"
#include "gameplay/Runtime/Mechanics/moving-platforms.h"
#include "gameplay/Runtime/Rooms/room-builder.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "tests/in-a-room.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

std::shared_ptr<RoomRangeConfiguration> Range(int rooms) {
  const auto range = std::make_shared<RoomRangeConfiguration>();
  range->numberOfRooms = rooms;
  return range;
}

struct RoomBuilderTest : testing::Test {
  RoomBuilderTest() {
    boss->seed = 20817;
    world.rooms = {Range(3), std::make_shared<RewardRoomConfiguration>(), Range(2), boss};
  }

  // The first numbers that the room's generators draw.
  std::array<uint32_t, 3> Draw() const {
    const auto room = builder->Build(world, run).RoomRngContext;
    return {room->GetRng(SeedType::Terrain).NextUInt(), room->GetRng(SeedType::Room).NextUInt(),
            room->UnseededRng->NextUInt()};
  }

  const std::shared_ptr<BossRoomConfiguration> boss = std::make_shared<BossRoomConfiguration>();
  const std::shared_ptr<RoomBuilder> builder = Make<RoomBuilder>(std::make_shared<RandomFactory>());
  WorldConfiguration world;
  ActiveRun run;
};

TEST_F(RoomBuilderTest, FindsTheRoomAndItsNumber) {
  const struct {
    int index, entry, number;
  } cases[] = {{0, 0, 1}, {2, 0, 3}, {3, 1, 4}, {4, 2, 4}, {5, 2, 5}, {6, 3, 6}};
  for (const auto& each : cases) {
    EXPECT_EQ(RoomConfigurationProvider::GetRoomConfigurationForIndex(world, each.index), world.rooms[each.entry]);
    EXPECT_EQ(RoomConfigurationProvider::GetRoomVisualIndex(world, each.index), each.number) << each.index;
  }
  EXPECT_EQ(RoomConfigurationProvider::GetRoomVisualIndex(world, -1), 0);
  run.CurrentRoomIndex = 7;
  EXPECT_THROW(builder->Build(world, run), std::out_of_range);
}

TEST_F(RoomBuilderTest, GoesOnWithTheSeedsOfTheRun) {
  run.SeedStates.States = {{SeedType::Terrain, 77}, {SeedType::Room, 0}};
  const auto first = Draw(), second = Draw();
  EXPECT_EQ(first[0], second[0]);
  EXPECT_NE(first[1], second[1]);  // has no state yet
  EXPECT_NE(first[2], second[2]);
}

TEST_F(RoomBuilderTest, BossRoomsAreTheSameForEveryone) {
  run.CurrentRoomIndex = 6;
  run.SeedStates.States = {{SeedType::Terrain, 77}, {SeedType::Room, 78}};
  const auto first = Draw();
  EXPECT_EQ(first, Draw());
  EXPECT_EQ(first[0], RandomFactory().Create(FNV1::ComputeHash({20817, 6, 0}))->NextUInt());
  run.RoomSubIndex = 1;
  EXPECT_NE(first, Draw());
  run.BossRoomProgress = 1;
  const auto last = Draw();
  run.RoomSubIndex = 2;
  EXPECT_EQ(last, Draw());
}

// --- whole rooms

struct BuiltRoomTest : InARoom {
  // All that stands there. It has settled a little by now.
  static std::vector<std::tuple<std::string, int, int>> Standing() {
    std::vector<std::tuple<std::string, int, int>> standing;
    for (const Ref<Damageable>& thing : FindAll<Damageable>()) {
      const Vec2 place = Flat(thing->object->Position()) * 8.0f + 0.3f;
      standing.emplace_back(thing->object->name, RoundToInt(place.x), RoundToInt(place.y));
    }
    return standing;
  }

  static Box Around(const Tower& tower) {
    Box bounds{Vec2(1e9f), Vec2(-1e9f)};
    for (const Ref<Block>& block : tower.object->GetAllInChildren<Block>())
      bounds.Include(block->meshRenderer->Bounds());
    return bounds;
  }

  // Its upper right corner, as seen from whatever carries it.
  static Vec2 CornerOf(const Tower& tower) {
    const Ref<MovingPlatform> platform = tower.object->GetInParents<MovingPlatform>();
    return Around(tower).max - (platform ? platform->rigidbody2d->Position() : Vec2(0));
  }
};

TEST_F(BuiltRoomTest, TheSameSeedMakesTheSameRoom) {
  Enter("3 7 5");
  const auto first = Standing();
  Enter("3 7 6");
  EXPECT_NE(Standing(), first);
  Enter("3 7 5");
  EXPECT_EQ(Standing(), first);
}

TEST_F(BuiltRoomTest, WhatRollsOutOfItIsGone) {
  Enter("1 1");
  const auto anchor = Ref(&Clone(Assets::NeedTemplate("anchor-on-peg"), Vec3(18, 5, 0), 0));
  const Ref<SceneObject> falls = anchor->Child("Anchor");
  Destroy(*falls->Get<HingeJoint>());
  for (int i = 0; i < 300 && falls; ++i) Application::Frame();
  EXPECT_FALSE(falls);
}

TEST_F(BuiltRoomTest, AJetpackMayTakeThePlaceOfATower) {
  for (const int world : {2, 4, 5}) {
    int seed = 1;
    do Enter(fmt::format("{} 6 {}", world, seed));  // not every ground there has a place for one
    while (The<RoomJetpackContext>().ActiveJetpacks.empty() && ++seed < 20);
    ASSERT_EQ(The<RoomJetpackContext>().ActiveJetpacks.size(), 1u) << world;
    const JetpackContext& flight = The<RoomJetpackContext>().ActiveJetpacks[0];
    const auto& enemies = The<RoomEnemyContext>().Enemies;
    EXPECT_EQ(std::ranges::count(enemies, flight.AttachedEnemy), 1);
    EXPECT_EQ(flight.Jetpack->Hp(), flight.AttachedEnemy->hp);
    const auto slot = As<TowerSlot>(flight.ContainingSlot);
    EXPECT_TRUE(slot && The<RoomTowerContext>().IsOccupied(slot));
    for (const TowerContext& tower : The<RoomTowerContext>().Towers) EXPECT_NE(tower.Slot, slot);
  }
}

// Every room of every world, as chance makes it. SEEDS=20 tries more of each, PICTURES=/tmp/rooms shows them, and with
// FRAMES=1500 each stands for half a minute.
TEST_F(BuiltRoomTest, TowersFitIntoTheRoomAndStayUp) {
  const auto wanted = [](const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
  };
  const int seeds = wanted("SEEDS", 1), frames = wanted("FRAMES", 30);
  const char* pictures = std::getenv("PICTURES");
  const auto worlds = Assets::Load<WorldCollection>("worlds")->worlds;
  for (size_t world = 0; world < worlds.size(); ++world)
    for (int room = 1; room <= worlds[world].Get()->RoomCount(); ++room)
      for (int seed = 1; seed <= seeds; ++seed) {
        const std::string where = fmt::format("{} {} {}", world + 1, room, seed);
        SCOPED_TRACE("ROOM=\"" + where + "\"");
        Enter(where);
        const std::string ground = The<ActiveRun>().LastLoadedTerrain;
        std::vector<Box> towers;
        std::vector<Vec2> corners;
        for (const TowerContext& tower : The<RoomTowerContext>().Towers) {
          const Box bounds = Around(*tower.Tower);
          EXPECT_TRUE(bounds.max.x < 13.2f && bounds.max.y < 7.3f) << tower.Tower->object->name << " is out of sight";
          for (const Box& other : towers) EXPECT_FALSE(bounds.Overlaps(other)) << tower.Tower->object->name;
          towers.push_back(bounds);
          corners.push_back(CornerOf(*tower.Tower));
        }
        std::vector<std::pair<Ref<Damageable>, std::string>> whole;
        for (const Ref<Damageable>& thing : FindAll<Damageable>())
          if (thing->Hp() == thing->hp) whole.emplace_back(thing, thing->object->name);
        EXPECT_TRUE(!towers.empty() || !The<RoomContext>().IsGameplayRoom());
        Frames(frames);
        if (pictures) {
          Application::TakePicture(fmt::format("{}/{}-{:02}-{}.png", pictures, world + 1, room, seed));
          Application::Frame();
        }
        for (size_t i = 0; i < towers.size(); ++i) {
          const Tower& tower = *The<RoomTowerContext>().Towers[i].Tower;
          EXPECT_LT(glm::distance(CornerOf(tower), corners[i]), 0.15f) << tower.object->name << " fell on " << ground;
        }
        for (const auto& [thing, name] : whole)
          EXPECT_TRUE(thing && thing->Hp() == thing->hp) << name << " was hurt by nobody on " << ground;
      }
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
