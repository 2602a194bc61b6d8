// One run as it is played, from the first throw to the screen at its end.
#include "tests/machine-player.h"

#include <gtest/gtest.h>

#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "engine/application.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "tests/event-table.h"
#include "tests/own-data.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

// As long as this is there, the first world has one room of each kind: its first, a rest and the boss.
class ShortWorld {
 public:
  ShortWorld() {
    const auto rest = std::ranges::find_if(
        all, [](const auto& room) { return dynamic_cast<const RewardRoomConfiguration*>(room.get()) != nullptr; });
    world->rooms = {all.front(), *rest, all.back()};
    boss.requiredScore = 500;
  }
  ~ShortWorld() {
    world->rooms = all;
    boss.requiredScore = score;
  }

 private:
  const std::shared_ptr<WorldConfiguration> world = Assets::Load<WorldConfiguration>("green-hills");
  const std::vector<std::shared_ptr<IRoomConfiguration>> all = world->rooms;
  BossRoomConfiguration& boss = dynamic_cast<BossRoomConfiguration&>(*all.back());
  const int64_t score = boss.requiredScore;
};

TEST(MachinePlayerTest, PlaysARun) {
  const OwnData data;
  Application::StartHeadless();
  const ShortWorld world;
  The<CloudServicesController>().StartAsync();
  Scenes::Load("Main");
  const PlayedRun run = MachinePlayer(Strength::Good, 1).PlayRun();
  Application::Close();
  EXPECT_EQ(UnsoundEvents(data.folder), "");

  EXPECT_EQ(run.problem, "");
  EXPECT_TRUE(run.won);
  EXPECT_GE(run.rooms.size(), 4);  // one leads to the boss
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
