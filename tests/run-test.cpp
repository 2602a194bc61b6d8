// Whole runs: from room to room, to their end, and killed in between.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/random.h"
#include "engine/time.h"
#include "engine/window.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "gameplay/Runtime/Blocks/block-destruction.h"
#include "gameplay/Runtime/Enemies/bosslets.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/room-start.h"
#include "gameplay/Runtime/Runs/UI/run-end.h"
#include "gameplay/Runtime/Runs/run-progress.h"
#include "gameplay/Runtime/Score/room-score.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/announce.h"
#include "gameplay/gameplay-scope.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "tests/errors.h"
#include "tests/killed-games.h"
#include "tests/own-data.h"
#include "tests/playing.h"
#include "ui/ui-root.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct RunTest : testing::Test, OwnData {
  RunTest() { BeginAnew(); }
  void BeginAnew() const {
    Application::Close();
    std::filesystem::remove_all(folder);
    Application::StartHeadless();
    Scenes::Load("Main");
    Reach(GameplayState::Active);
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      if (!Find<GameplayLifetimeScope>()) BeginRun();
      Click("Spin");   // the wheel before a run
      Click("Skill");  // of the skills that are offered
      Application::Frame();
    }
  }
  static bool Is(GameplayState state) {
    const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
    return room && room->GetScope() && The<GameplayStateHandler>().State() == state;
  }
  // From the menu.
  static void BeginRun() {
    Click("Card");  // heroes to choose from
    if (!Click("Yes")) Click("Play");
  }
  static void Reach(GameplayState state) {
    for (int i = 0; i < 1200 && !Is(state); ++i) {
      Frames(1);
    }
    ASSERT_TRUE(Is(state));
  }
  static bool Click(std::string_view name) {
    bool found = false;
    for (const Ref<Button>& button : FindAll<Button>()) {
      if (button->object->name != name) continue;
      button->Click();
      found = true;
    }
    return found;
  }
  static int WorldIndex() { return The<IGameProgressController>().GetCurrentWorldIndex(); }
  static int Gold() { return The<PlayerResourceHandler>().GetAdjustedResourceAmount("gold"); }
  static int Gems() { return The<PlayerResourceHandler>().GetAdjustedResourceAmount("gems"); }

  static void Beat() {
    The<RoomScoreContext>().CollectedScore = 10'000;
    The<BossRoomContext>().HaveSpawnedBosslets = true;
    // What bursts with them or breaks out of them is luck, and runs are compared.
    for (const Ref<Enemy>& enemy : std::vector(The<RoomEnemyContext>().Enemies))
      if (enemy) Destroy(*enemy->object);
  }
  static bool HasWon() { return The<RoomCompletionContext>().Result == RoomResult::Win; }
  static bool HasEnded() { return bool(ButtonCalled("Home")); }
  static void PlayToTheEnd() {
    for (int i = 0; i < 12'000 && !HasEnded(); ++i) {
      if (Is(GameplayState::Active)) Beat();
      Frames(1);
    }
  }
};

// Players tap all the time, to hurry things. What comes up under their fingers must wait until they have seen it.
TEST_F(RunTest, HastyTapsSpendNoGemsOnScreensThatHaveJustCome) {
  const auto gems = [] { return The<PlayerResourceHandler>().GetAdjustedResourceAmount("gems"); };
  The<PlayerResourceHandler>().Update("gems", 500);
  Random::Seed(7);
  std::vector<Ref<SceneObject>> seen;
  double come = 0;
  int before = gems(), offers = 0;
  for (int frame = 0; offers <= 3; ++frame) {
    ASSERT_LT(frame, 60 * 1200) << "there must be offers to tap at";
    if (frame % 18 == 0) {
      const Vec2 place = Window::Size() * Vec2(Random::Value(), Random::Value());
      Input::Point(PointerChange::Down, place);
      Input::Point(PointerChange::Up, place);
    }
    if (frame % 600 == 0) {
      if (Is(GameplayState::Active))
        The<ActiveRun>().HealthContext.CurrentHealth = 0;
      else if (!Click("Home"))
        BeginRun();
    }
    Application::Frame();
    if (gems() < before) EXPECT_GT(Time::UnscaledNow() - come, 0.49);
    before = gems();
    if (const Ref<UI::UiRoot> root = Find<UI::UiRoot>())
      for (SceneObject* const screen : root->OverlayRoot->Children()) {
        if (std::ranges::find(seen, Ref(screen)) != seen.end()) continue;
        seen.emplace_back(screen);
        come = Time::UnscaledNow();
        offers += screen->name == "revive-popup";
      }
  }
}

struct GoneThrough {
  std::vector<int> rooms;
  int gold = 0, world = 0;
  int64_t score = 0;
  bool operator==(const GoneThrough&) const = default;
};

struct WholeRunTest : RunTest {
  GoneThrough GoThrough() {
    GoneThrough run;
    while (!HasEnded() && run.rooms.size() < 12) {
      Reach(GameplayState::Active);
      run.rooms.push_back(The<ActiveRun>().CurrentRoomIndex);
      Beat();
      Reach(GameplayState::Completed);
      Frames(90);
    }
    run.gold = Gold();
    run.world = WorldIndex();
    run.score = The<ActiveRun>().Score;
    return run;
  }
};

TEST_F(WholeRunTest, GoesFromRoomToRoomToItsEnd) {
  const GoneThrough run = GoThrough();
  // One room leads to the boss.
  EXPECT_THAT(run.rooms, testing::ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 7));
  EXPECT_EQ(run.world, 1);
  EXPECT_GT(run.gold, 1000);
  EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);

  Click("Home");
  Reach(GameplayState::Active);
  EXPECT_EQ(The<ActiveRun>().WorldIndex, 1);
}

struct Witness final : virtual Service, IRoomWinHandler, IRoomLoseHandler {
  void HandleRoomWin() override {
    ++wins;
    if (fails) throw std::runtime_error("a witness that fails");
  }
  void HandleRoomLoss() override { ++losses; }
  static inline int wins, losses;
  static inline bool fails = false;
};
ROOM_SERVICES(Witness)

// Hears of everything, and fails each time.
struct Saboteur final : virtual Service {
  template <class... TNews>
  void Fail() {
    (The<News>().On<TNews>().Add(*this, [](const TNews&) { throw std::runtime_error("a listener that fails"); }), ...);
  }
};

TEST_F(WholeRunTest, IsTheSameWhoeverFailsToListen) {
  const GoneThrough usual = GoThrough();
  BeginAnew();
  const auto saboteur = std::make_shared<Saboteur>();
  saboteur->Fail<RoomStarted, RoomFinished, RunFinished, RunStarted, SkillsPresented, SkillSelected, ObjectScored,
                 BlockDestroyed, CurrencyChange, Metagame::Commons::RewardReceived, FtueStep, MaxHealthChanged,
                 PickupSpawned, ScreenPresented, PopupOpened>();
  Witness::fails = true;
  EXPECT_EQ(GoThrough(), usual);
  Witness::fails = false;
  EXPECT_GT(TakeErrors(), 20) << "they did fail";
}

TEST_F(RunTest, IsLostWithoutHealth) {
  Witness::losses = 0;
  The<ActiveRun>().HealthContext.CurrentHealth = 0;
  Reach(GameplayState::Completed);
  EXPECT_EQ(Witness::losses, 1);
  EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);
  Frames(90);
  Click("Home");
  Reach(GameplayState::Active);
  EXPECT_GT(The<ActiveRun>().HealthContext.CurrentHealth, 0);
}

TEST_F(RunTest, WhoExitsGivesItUp) {
  const Guid left = The<ActiveRun>().Id;
  The<ResourceAccumulator>().Update({"gold", 500});
  const int gold = Gold();
  for (const std::string_view step : {"Pause", "Exit", "No"}) {  // the last one: not to stay
    ASSERT_TRUE(Click(step)) << step;
    Frames(30);
  }
  const auto next = The<IActiveRunRepository>().Get();  // it may have begun already
  EXPECT_TRUE(!next || next->Id != left);
  Reach(GameplayState::Active);
  EXPECT_NE(The<ActiveRun>().Id, left);
  EXPECT_EQ(Gold(), gold);
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(RunTest, GoesOnInTheRoomThatWasLeft) {
  Witness::wins = 0;
  Beat();
  Reach(GameplayState::Completed);
  EXPECT_EQ(Witness::wins, 1);
  Frames(90);
  Reach(GameplayState::Active);
  const auto place = [] { return std::pair(The<ActiveRun>().Id, The<ActiveRun>().CurrentRoomIndex); };
  const auto left = place();
  EXPECT_EQ(left.second, 1);
  Application::Close();
  Scenes::Load("Main");
  Reach(GameplayState::Active);
  EXPECT_EQ(place(), left);
}

// Wherever the player closes the game between the last hit in a room and the next room.
TEST_F(RunTest, AWonRoomIsKeptWithItsSkills) {
  const auto picked = [] {
    int count = 0;
    for (const auto& [id, times] : The<SkillTracker>().TrackedSkills()) count += times;
    return count;
  };
  const std::function<bool(int)> moments[] = {
      [](int) { return HasWon(); },
      [](int) { return HasWon() && ButtonCalled("Skill"); },
      [&](int before) { return HasWon() && (Click("Skill"), picked() > before); },
  };
  for (const auto& isLeft : moments) {
    const int room = The<ActiveRun>().CurrentRoomIndex, before = picked();
    const auto& configuration = dynamic_cast<const RoomRangeConfiguration&>(The<IRoomConfiguration>());
    const int skills = 1 + static_cast<int>(configuration.skillPointAllocations.size());
    The<RoomScoreContext>().CollectedXpScore = 1'000'000;
    Beat();
    for (int frame = 0; frame < 1200 && !isLeft(before); ++frame) Application::Frame();
    ASSERT_TRUE(isLeft(before)) << room;
    Application::Close();
    Scenes::Load("Main");
    Reach(GameplayState::Active);
    EXPECT_EQ(The<ActiveRun>().CurrentRoomIndex, room + 1);
    EXPECT_EQ(picked(), before + skills) << room;
  }
}

TEST_F(RunTest, AWorldIsNotWonOnTheWayToItsBoss) {
  const auto run = The<IActiveRunRepository>().Get();
  run->CurrentRoomIndex = run->TotalRoomCount - 1;
  The<IRunLoader>().LoadRunAsync({.run = run, .world = The<WorldProvider>().GetWorld(0).Get()});
  Frames(2);
  Reach(GameplayState::Active);
  ASSERT_EQ(The<RoomContext>().Type, RoomType::BossSubRoom);
  Beat();
  for (int frame = 0; frame < 60 && !HasWon(); ++frame) Application::Frame();
  ASSERT_TRUE(HasWon());
  EXPECT_FALSE(The<Metagame::Commons::FeatureAccessTracker>().HasSeenFtue("gameplay_ftue_completed"));
}

TEST_F(RunTest, IsPaidThoughTheGameEndsRightAfterItsLastHit) {
  const auto run = The<IActiveRunRepository>().Get();
  run->CurrentRoomIndex = run->TotalRoomCount - 1;
  run->BossRoomProgress = 1;
  The<IRunLoader>().LoadRunAsync({.run = run, .world = The<WorldProvider>().GetWorld(0).Get()});
  Frames(2);
  Reach(GameplayState::Active);
  const int gold = Gold(), gems = Gems();
  Beat();
  const Ref<SceneObject> treasure = Clone(Assets::Component<Bosslet>("bosslet"), Vec3(0, 30, 0), 0).object;
  The<BossRoomContext>().ActiveBosslets = {treasure};
  Frames(2);
  MessageBus<ResourceFoundContext>::SendMessage({{"gems", 1000}});
  Frames(2);
  ASSERT_FALSE(HasWon()) << "it still falls";
  Application::Close();
  Scenes::Load("Main");
  EXPECT_GT(Gold(), gold + 700);
  EXPECT_GE(Gems(), gems + 1000) << "what has landed";
  EXPECT_EQ(WorldIndex(), 1);
  EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);
  EXPECT_EQ(The<AchievementController>().GetAchievement(QuestType::PlayMainGameMode).CurrentProgress, 1);
  EXPECT_TRUE(The<Metagame::Commons::FeatureAccessTracker>().HasSeenFtue("retry_ftue_completed"))
      << "the menu would hide the shop for ever";

  std::string told;
  The<News>().On<RunFinished>().Add(The<PlayerResourceHandler>(), [&](const RunFinished& finished) {
    told += finished.Outcome;
    EXPECT_EQ(finished.Run.CurrentRoomIndex + 1, finished.Run.TotalRoomCount);
  });
  for (int frame = 0; frame < 120 && !ButtonCalled("Yes"); ++frame) Application::Frame();
  EXPECT_TRUE(Click("Yes")) << "the player is told";
  EXPECT_EQ(told, "win");
}

TEST_F(RunTest, ComesBackFromARoomThatCannotBeLoaded) {
  auto& loader = The<IRunLoader>();
  const auto lost = std::make_shared<ActiveRun>();
  lost->CurrentRoomIndex = 99;
  const Task<> load = loader.LoadRunAsync({.run = lost, .world = The<WorldProvider>().GetWorld(0).Get()});
  Frames(2);
  EXPECT_THROW(load.Result(), std::out_of_range);
  loader.UnloadRunAsync(false);
  Frames(2);
  Reach(GameplayState::Active);
  EXPECT_EQ(The<ActiveRun>().CurrentRoomIndex, 0);
}

TEST_F(RunTest, AllPrizesStayInAWindowThatGetsNarrower) {
  for (const Resource& resource : The<IReadOnlyResourceRepository>().GetAll())
    AddTo(The<ActiveRun>().AccumulatedRewards, {resource.Id, 1000});
  const Vec2 before = Window::Size();
  Window::SetSize({2400, 1080});
  const auto end = The<UI::UiFactory>().CreateOverlay<RunWinPresenter>();
  for (const Vec2 size : {Vec2(2400, 1080), Vec2(1280, 1024), Vec2(2400, 1080)}) {
    Window::SetSize(size);
    Frames(3);
    const auto row = end->view->Part("Rewards").Get<Rect>()->Corners(),
               canvas = Find<UI::UiRoot>()->Canvas->object->Get<Rect>()->Corners();
    const float share = (row[2].x - row[0].x) / (canvas[2].x - canvas[0].x);
    EXPECT_LT(share, 1) << size.x;
    EXPECT_GT(share, 0.9f) << size.x;
  }
  Window::SetSize(before);
}

TEST(RunRewards, GoldGrowsWithTheWay) {
  const struct {
    int world, room, gold;
  } cases[] = {{0, 0, 0}, {4, 0, 0}, {0, 3, 361}, {0, 5, 601}, {2, 10, 1206}, {4, 19, 2299}};
  for (const auto& each : cases)
    EXPECT_EQ(CalculateGold(WorldRewardConfiguration(), each.world, each.room), each.gold) << each.room;
}

TEST_F(RunTest, WhatTheRoomGivesIsCounted) {
  const auto earn = [](const char* reward) {
    MessageBus<GameplayRewardKeyContext>::SendMessage({.RewardId = reward, .ShowPop = true});
  };
  const int before = The<ResourceAccumulator>().GetCurrent("gold");
  for (const char* reward : {"gold", "no such thing", "gems", "gold"}) earn(reward);
  EXPECT_EQ(The<ResourceAccumulator>().GetCurrent("gold"), before);
  Frames(3);
  EXPECT_EQ(The<ResourceAccumulator>().GetCurrent("gold"), before + 20);
  The<ResourceAccumulator>().Update({"gold", -5});
  EXPECT_EQ(The<ResourceAccumulator>().GetCurrent("gold"), before + 20) << "nothing is taken away";
  EXPECT_EQ(TakeErrors(), 1);
}

// Again and again, as soon as so many files have been written. Named so, it runs early, while this program is small.
struct KilledRunDeathTest : RunTest, testing::WithParamInterface<int> {};

TEST_P(KilledRunDeathTest, EarnsTheSame) {
  PlayToTheEnd();
  const int gold = Gold();
  EXPECT_GT(gold, 1000);
  Application::Close();
  std::filesystem::remove_all(folder);
  int status = 0, games = 0;
  do {
    ASSERT_LT(++games, 100);
    const pid_t player = fork();
    if (player == 0) {
      KillAfterFiles(GetParam() + games / 10);
      if (WorldIndex() == 1) _exit(0);  // its end was only to be gone on with
      Scenes::Load("Main");
      PlayToTheEnd();
      _exit(0);
    }
    waitpid(player, &status, 0);
  } while (WIFSIGNALED(status));
  EXPECT_GT(games, 3);
  Scenes::Load("Main");
  Reach(GameplayState::Active);
  EXPECT_EQ(Gold(), gold);
  EXPECT_EQ(WorldIndex(), 1);
}
INSTANTIATE_TEST_SUITE_P(Files, KilledRunDeathTest, testing::Values(2, 3, 5));

struct ReviveTest : RunTest {
  ReviveTest() {
    const auto run = The<IActiveRunRepository>().Get();
    const auto world = The<WorldProvider>().GetWorld(0).Get();
    The<IRunLoader>().LoadRunAsync({.run = run, .world = world});
    Frames(2);
    Reach(GameplayState::Active);
    The<RoomEnemyContext>().Add(Clone(Assets::Component<Enemy>("hills-medium-enemy"), Vec3(8, 20, 0), 0));
    The<ActiveRun>().HealthContext.CurrentHealth = 0;
    Frames(100);
  }
  static std::vector<Ref<Button>> Prices() {
    std::vector<Ref<Button>> prices;
    for (const Ref<Button>& button : FindAll<Button>())
      if (button->object->Parent()->name == "Prices") prices.push_back(button);
    return prices;
  }
  static void SetGems(int amount) { The<PlayerResourceHandler>().Update("gems", amount - Gems()); }
};

TEST_F(ReviveTest, ALifeCanBeBoughtOnce) {
  ASSERT_EQ(Prices().size(), 2) << "an advert or gems";
  EXPECT_TRUE(Is(GameplayState::Active));
  SetGems(3);
  Prices().back()->Click();
  Frames(60);
  ButtonCalled("Back")->Click();  // out of the shop that sells gems
  Frames(60);
  ASSERT_EQ(Prices().size(), 2) << "the player may still find some gems";
  EXPECT_EQ(Gems(), 3);
  SetGems(100);
  Prices().back()->Click();
  Prices().back()->Click();
  Frames(60);
  const HealthContext& health = The<ActiveRun>().HealthContext;
  EXPECT_EQ(health.CurrentHealth, health.MaxHealth / 2);
  EXPECT_EQ(health.ReviveHistory.PremiumRevivesUsed, 1);
  EXPECT_EQ(Gems(), 90);

  The<ActiveRun>().HealthContext.CurrentHealth = 0;
  Reach(GameplayState::Completed);
}

// Two ways lead to the shop: the price, and the purse above it.
struct ShopForReviveTest : ReviveTest, testing::WithParamInterface<bool> {};

TEST_P(ShopForReviveTest, WhoBuysGemsTakesHisTime) {
  SetGems(0);
  if (GetParam())
    Click("gems");
  else
    Prices().back()->Click();
  Frames(60 * 12);
  for (const std::string_view step : {"gems_handful", "Pay", "Shade"}) {  // until the gems are claimed
    ASSERT_TRUE(Click(step)) << step;
    Frames(120);
  }
  Frames(60 * 15);
  ASSERT_TRUE(Is(GameplayState::Active)) << "the count-down is over for good";
  Prices().back()->Click();
  Frames(60);
  EXPECT_GT(The<ActiveRun>().HealthContext.CurrentHealth, 0);
  EXPECT_EQ(Gems(), 100 - 10);
}
INSTANTIATE_TEST_SUITE_P(Ways, ShopForReviveTest, testing::Bool());

TEST_F(ReviveTest, WhoTakesSomethingElseInTheShopIsStillHurried) {
  SetGems(0);
  for (const std::string_view step : {"gems", "gold_gift", "Shade"}) {
    ASSERT_TRUE(Click(step)) << step;
    Frames(120);
  }
  EXPECT_TRUE(Is(GameplayState::Active));
  Frames(60 * 15);
  EXPECT_TRUE(Is(GameplayState::Completed));
}

TEST_F(ReviveTest, ALifeIsKeptWhenTheGameIsKilled) {
  SetGems(100);
  Prices().back()->Click();
  Frames(1);
  Application::Close();
  Scenes::Load("Main");
  Reach(GameplayState::Active);
  EXPECT_EQ(Gems(), 90);
  EXPECT_EQ(The<ActiveRun>().CurrentRoomIndex, 0);
  EXPECT_EQ(The<ActiveRun>().HealthContext.PendingRevives.size(), 1u);
  The<ActiveRun>().HealthContext.CurrentHealth = 0;
  Frames(100);
  EXPECT_GT(The<ActiveRun>().HealthContext.CurrentHealth, 0);
}

TEST_F(ReviveTest, WhoWaitsTooLongHasLost) {
  ASSERT_EQ(Prices().size(), 2);
  Witness::losses = 0;
  Frames(60 * 9);
  EXPECT_TRUE(Is(GameplayState::Active));
  EXPECT_EQ(Witness::losses, 0);
  Frames(60 * 3);
  EXPECT_TRUE(Is(GameplayState::Completed));
  EXPECT_EQ(Witness::losses, 1);
  EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);
}

TEST_F(ReviveTest, WhoPlaysForAPrizeIsAskedTwice) {
  Events::EventRewards prize;
  prize.ResourceRewards.emplace_back().ResourceId = "gems";
  const auto run = std::make_shared<ActiveRun>(The<ActiveRun>());
  run->RunType = RunType::GameplayEvent;
  run->HealthContext.CurrentHealth = 1;
  The<IRunLoader>().LoadRunAsync({.run = run,
                                  .world = The<WorldProvider>().GetWorld(0).Get(),
                                  .injectedRunObjects = {std::make_shared<GameplayEventRewards>(prize)}});
  Frames(3);
  Reach(GameplayState::Active);
  SetGems(0);
  run->HealthContext.CurrentHealth = 0;
  Frames(60 * 15);  // nobody counts down
  for (const size_t prizes : {0, 1}) {
    EXPECT_EQ(Find<UiRoot>()->OverlayRoot->Child("Rewards")->Children().size(), prizes);
    Prices().back()->Click();
    Frames(60);
    ASSERT_TRUE(Click("Back"));  // out of the shop, without any gems
    Frames(60);
    EXPECT_EQ(Prices().size(), 2) << "it was only a price that can't be paid";
    EXPECT_TRUE(Is(GameplayState::Active));
    Click("Close");
    Frames(60);
  }
  EXPECT_TRUE(Is(GameplayState::Completed));
}

struct RunEndTest : testing::Test, OwnData {
  // A game that starts with what is stored.
  struct Game {
    ~Game() {
      Files::WriteDue();
      Scopes::Root()->Dispose();
    }
    static int Gold() { return The<PlayerResourceHandler>().GetAdjustedResourceAmount("gold"); }
    static int Gems() { return The<PlayerResourceHandler>().GetAdjustedResourceAmount("gems"); }
  };

  static std::shared_ptr<ActiveRun> RunOf(Guid id) {
    const auto run = std::make_shared<ActiveRun>();
    run->Id = id;
    run->RunType = RunType::Main;
    run->AccumulatedRewards = {{"gold", 100}, {"gems", 5}};
    return run;
  }
};

TEST_F(RunEndTest, PaysOnceWheneverTheGameIsKilled) {
  for (const bool win : {false, true}) {
    bool wasKilled = true;
    for (int files = 0; wasKilled; ++files) {
      SCOPED_TRACE(fmt::format("killed after {} files", files));
      std::filesystem::remove_all(folder);
      const Guid id = Guid::New();
      {
        const Game game;
        The<IActiveRunRepository>().CreateOrUpdate(RunOf(id));
        The<PlayerResourceHandler>().Update("gold", 7 - game.Gold());
        The<PlayerResourceHandler>().Update("gems", -game.Gems());
      }
      const pid_t player = fork();
      if (player == 0) {
        const Game game;
        KillAfterFiles(files);
        The<RunCloser>().Close(*The<IActiveRunRepository>().Get(), {.Win = win});
        Files::WriteDue();
        _exit(0);
      }
      int status = 0;
      waitpid(player, &status, 0);
      wasKilled = WIFSIGNALED(status);

      const Game next;
      if (const auto run = The<IActiveRunRepository>().Get()) {  // it was killed before the end was noted
        EXPECT_EQ(files, 0);
        EXPECT_EQ(next.Gold(), 7);
        The<RunCloser>().Close(*run, {.Win = win});
      }
      EXPECT_EQ(next.Gold(), 107);
      EXPECT_EQ(next.Gems(), 5);
      EXPECT_EQ(The<IGameProgressController>().GetCurrentWorldIndex(), win ? 1 : 0);
      EXPECT_EQ(The<IActiveRunRepository>().Get(), nullptr);
      ASSERT_LT(files, 20);
    }
  }
}

TEST_F(RunEndTest, AnAdvertPaysASecondTime) {
  const Game game;
  const int gold = game.Gold();
  const auto run = RunOf(Guid::New());
  The<RunCloser>().Close(*run, {.Win = true});
  The<RunCloser>().Close(*run, {.Win = true, .DueToRewardedAd = true});
  EXPECT_EQ(game.Gold(), gold + 200);
  EXPECT_EQ(The<IGameProgressController>().GetCurrentWorldIndex(), 1);
}

TEST_F(RunTest, EventsBringTheirOwnRewards) {
  Events::EventRewards rewards;
  rewards.ResourceRewards = {ResourceReward("gems", 7), ResourceReward("gold", 30)};
  const auto run = std::make_shared<ActiveRun>(The<ActiveRun>());
  run->RunType = RunType::GameplayEvent;
  run->AccumulatedRewards = {{"gold", 5}};
  The<IRunLoader>().LoadRunAsync({.run = run,
                                  .world = Find<GameplayLifetimeScope>()->GetScope()->Get<WorldConfiguration>(),
                                  .enemyDamage = The<std::vector<EnemyDamage>>(),
                                  .injectedRunObjects = {std::make_shared<GameplayEventRewards>(rewards)}});
  Frames(3);
  Reach(GameplayState::Active);
  The<RunRewardHandler>().PrepareRunRewards(true);
  EXPECT_THAT(run->AccumulatedRewards, testing::ElementsAre(ResourceAmount{"gold", 35}, ResourceAmount{"gems", 7}));
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
