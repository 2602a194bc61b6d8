// One run as it is played, from the first throw to the screen at its end.
#include "tests/machine-player.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/files.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

// To a room of each kind: the first one, a rest and the boss.
void ShortenTheWorld() {
  const auto world = Assets::Load<WorldConfiguration>("green-hills");
  auto& rooms = world->rooms;
  const auto rest = std::find_if(rooms.begin(), rooms.end(), [](const auto& room) {
    return dynamic_cast<const RewardRoomConfiguration*>(room.get()) != nullptr;
  });
  rooms = {rooms.front(), *rest, rooms.back()};
  dynamic_cast<BossRoomConfiguration&>(*rooms.back()).requiredScore = 500;
}

TEST(MachinePlayerTest, PlaysARun) {
  const std::filesystem::path before = Files::Data(), folder = before / "machine-player-test";
  Application::Close();
  Files::SetData(folder);
  Application::StartHeadless();
  ShortenTheWorld();
  Scenes::Load("Main");
  const PlayedRun run = MachinePlayer(Strength::Good, 1).PlayRun();
  Application::Close();
  Files::SetData(before);
  std::filesystem::remove_all(folder);

  EXPECT_EQ(run.problem, "");
  EXPECT_TRUE(run.won);
  EXPECT_GE(run.rooms.size(), 4);  // one leads to the boss
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
