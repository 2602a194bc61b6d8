// Whole runs: from room to room, to their end, and killed in between.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Score/room-score.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct RunTest : testing::Test {
  RunTest() {
    Application::Close();
    std::filesystem::remove_all(folder);
    Files::SetData(folder);
    Application::StartHeadless();
    Scenes::Load("Main");
    Reach(GameplayState::Active);
  }
  ~RunTest() override {
    Application::Close();
    Files::SetData(before);
    std::filesystem::remove_all(folder);
  }

  template <class T>
  static T& The() {
    return *Find<GameplayLifetimeScope>()->GetScope()->Get<T>();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      Application::Frame();
    }
  }
  static bool Is(GameplayState state) {
    const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
    return room && room->GetScope() && The<IGameplayStateHandler>().State() == state;
  }
  static void Reach(GameplayState state) {
    for (int i = 0; i < 1200 && !Is(state); ++i) Frames(1);
    ASSERT_TRUE(Is(state));
  }
  static void Click(std::string_view name) {
    for (const Ref<Button>& button : FindAll<Button>())
      if (button->object->name == name) button->clicked.Raise();
  }
  static void Beat() {
    for (const Ref<Enemy>& enemy : std::vector(The<RoomEnemyContext>().Enemies))
      if (enemy) enemy->InstaKill();
  }

  const std::filesystem::path before = Files::Data();
  const std::filesystem::path folder = before / "run-test";
  const int errors = Log::ErrorCount();
};

TEST_F(RunTest, GoesFromRoomToRoomToItsEnd) {
  std::vector<int> rooms;
  while (FindAll<Button>().empty() && rooms.size() < 12) {
    Reach(GameplayState::Active);
    rooms.push_back(The<ActiveRun>().CurrentRoomIndex);
    The<RoomScoreContext>().CollectedScore = 10'000;
    Beat();
    The<BossRoomContext>().HaveSpawnedBosslets = true;
    Reach(GameplayState::Completed);
    Frames(90);
  }
  // Where only gifts are given, it goes on at once; one room leads to the boss.
  EXPECT_THAT(rooms, testing::ElementsAre(0, 1, 2, 4, 5, 6, 7, 7));
  EXPECT_EQ(The<IGameProgressController>().GetCurrentWorldIndex(), 1);
  EXPECT_GT(The<IPlayerResourceHandler>().GetAdjustedResourceAmount("gold"), 1000);
  EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);

  Click("Home");
  Reach(GameplayState::Active);
  EXPECT_EQ(The<ActiveRun>().WorldIndex, 1);
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(RunTest, IsLostWithoutHealth) {
  The<ActiveRun>().HealthContext.CurrentHealth = 0;
  Reach(GameplayState::Completed);
  EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);
  Frames(90);
  Click("Home");
  Reach(GameplayState::Active);
  EXPECT_GT(The<ActiveRun>().HealthContext.CurrentHealth, 0);
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(RunTest, GoesOnInTheRoomThatWasLeft) {
  Beat();
  Reach(GameplayState::Completed);
  Frames(90);
  Reach(GameplayState::Active);
  const auto look = [] {
    std::vector<std::string> towers{The<ActiveRun>().LastLoadedTerrain};
    for (const Ref<Tower>& tower : FindAll<Tower>()) towers.push_back(tower->object->name);
    return std::pair(The<ActiveRun>().CurrentRoomIndex, towers);
  };
  const auto left = look();
  EXPECT_EQ(left.first, 1);
  Application::Close();
  Scenes::Load("Main");
  Reach(GameplayState::Active);
  EXPECT_EQ(look(), left);
  EXPECT_EQ(Log::ErrorCount(), errors);
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
