// How rooms come to be: which one comes next, and that the same seeds always make the same.
#include <gmock/gmock.h>

#include "commons/Runtime/Utilities/Hashing/hashing.h"
#include "gameplay/Runtime/Rooms/room-builder.h"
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

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
