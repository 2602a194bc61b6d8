// One run as it is played, from the first throw to the screen at its end.
#include "tests/machine-player.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/files.h"
#include "tests/short-world.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

TEST(MachinePlayerTest, PlaysARun) {
  const std::filesystem::path before = Files::Data(), folder = before / "machine-player-test";
  Application::Close();
  Files::SetData(folder);
  Application::StartHeadless();
  const ShortWorld world;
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
