// From the start of the game to the menu, and from there into runs.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "commons/Runtime/Engine/scene-loader.h"
#include "commons/Runtime/Utilities/loading-timer.h"
#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/scene/scene-scope.h"
#include "engine/window.h"
#include "game-commons/Runtime/Quests/login-quests.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/gameplay-scope.h"
#include "main-menu/Runtime/Energy/energy.h"
#include "main-menu/Runtime/Ftue/several-screens.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/Splash/splash-steps.h"
#include "main-menu/Runtime/paid-starter.h"
#include "metagame/Runtime/Ads/ad-config.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "tests/errors.h"
#include "tests/fitting-texts.h"
#include "tests/in-the-menu.h"
#include "tests/make.h"
#include "ui/ui-root.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

struct MenuTest : InTheMenu {
  static bool IsInRoom() { return static_cast<bool>(Find<Gameplay::GameplayLifetimeScope>()); }
  static std::shared_ptr<ActiveRun> Run() { return The<IActiveRunRepository>().Get(); }
};

TEST_F(MenuTest, LeadsNewPlayersIntoARunAndOthersToTheMenu) {
  StartGame();
  EXPECT_TRUE(IsInRoom());
  EXPECT_EQ(Energy(), 30) << "the first run is free";
  EXPECT_THAT(The<LoadingRecords>().lines, testing::Contains(testing::HasSubstr("Total load time")));

  StartGame();
  EXPECT_TRUE(IsInMenu());
  Click("Yes");  // go on with that run
  Frames(60);
  EXPECT_TRUE(IsInRoom());
  EXPECT_EQ(Energy(), 30);
}

TEST_F(MenuTest, ARunCanBeGivenUp) {
  StartGame();
  StartGame();
  ASSERT_TRUE(Run());
  Answer("No");
  Answer("Yes");
  EXPECT_TRUE(Run()) << "he was asked once more, and keeps it";
  EXPECT_FALSE(IsInRoom());
  Answer("No");
  Answer("No");
  EXPECT_TRUE(IsInMenu());
  EXPECT_FALSE(Run());
}

TEST_F(MenuTest, ARunBeginsAndCostsEnergyOnce) {
  OpenMenu();
  SetEnergy(5);
  std::vector<std::string> told;
  auto& news = The<News>();
  news.On<RunStarted>().Add(news, [&](auto&) { told.push_back("started"); });
  news.On<RunResumed>().Add(news, [&](auto&) { told.push_back("resumed"); });
  Click("Play");
  Click("Play");
  Frames(60);
  EXPECT_TRUE(IsInRoom());
  EXPECT_EQ(Energy(), 0);
  EXPECT_THAT(told, testing::ElementsAre("started"));
  Application::Close();  // while this still listens
}

TEST_F(MenuTest, EnergyWithoutEndPaysForEveryRun) {
  OpenMenu();
  SetEnergy(1);
  The<PlayerResourceMultiplierHandler>().AddMultiplier("energy", 0, 600, false);
  Click("Play");
  Frames(60);
  EXPECT_TRUE(IsInRoom());
  EXPECT_EQ(Energy(), 1);
}

TEST_F(MenuTest, WithoutEnergyItIsSold) {
  OpenMenu();
  SetEnergy(4);
  Balances().Update("gems", 50);
  Click("Play");
  Frames(30);
  Click("Close");
  Frames(60);
  EXPECT_TRUE(IsInMenu());
  EXPECT_EQ(Energy(), 4);

  Click("Play");
  Frames(30);
  Click("DefaultCostButton");
  Click("DefaultCostButton");
  Frames(300);
  EXPECT_TRUE(IsInRoom());
  EXPECT_EQ(Energy(), 34) << "the run is free then";
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("gems"), 0);
}

TEST_F(MenuTest, EnergyIsOfferedOnceAtATime) {
  OpenMenu();
  SetEnergy(0);
  Click("Play");
  Frames(30);
  Click("energy");  // its purse lies over the offer
  Frames(30);
  Click("Close");
  Frames(60);
  EXPECT_FALSE(ButtonCalled("DefaultCostButton"));
  Click("energy");
  Frames(30);
  EXPECT_TRUE(ButtonCalled("DefaultCostButton"));
}

TEST_F(MenuTest, WhoCannotPayStaysInTheMenu) {
  OpenMenu();
  SetEnergy(0);
  Click("Play");
  Frames(30);
  Click("DefaultCostButton");
  Frames(60);
  EXPECT_TRUE(ButtonCalled("DefaultCostButton")) << "he may try again";
  EXPECT_EQ(Energy(), 0);
}

TEST_F(MenuTest, WhoeverCantBuyEnergyMayLeave) {
  OpenMenu();
  SetEnergy(0);
  Click("Play");
  Frames(30);
  auto& deals = The<Metagame::DealCollection>().Deals;
  deals.front().Costs = {std::make_shared<Cost>()};  // which nobody can pay
  Click("DefaultCostButton");
  Frames(10);
  EXPECT_EQ(TakeErrors(), 1);
  Click("Close");
  Frames(60);
  EXPECT_FALSE(ButtonCalled("DefaultCostButton"));
}

TEST_F(MenuTest, WhoLeavesWhileHeChoosesHeroesHasPaidNothing) {
  The<IGameProgressController>().FinishCurrentWorld();
  OpenMenu();
  Click("Play");
  Frames(60);
  ASSERT_TRUE(ButtonCalled("Card"));
  EXPECT_EQ(Energy(), 30);
  for (int i = 0; i < 300 && !IsInRoom(); ++i) {
    if (ButtonCalled("Card")) Click("Card");
    Frames(1);
  }
  EXPECT_TRUE(IsInRoom());
  EXPECT_EQ(Energy(), 25);
}

TEST_F(MenuTest, WhoWasNotPickedCannotBePickedWhileHeLeaves) {
  The<IGameProgressController>().FinishCurrentWorld();
  OpenMenu();
  Click("Play");
  Frames(60);
  const Ref<Button> card = ButtonCalled("Card");
  card->Click();
  Frames(2);
  ASSERT_TRUE(card) << "it is still on its way out";
  card->Click();
  std::vector<std::string> counts;
  for (const Ref<Text>& text : FindAll<Text>())
    if (text->object->name == "Count") counts.push_back(text->text);
  EXPECT_THAT(counts, testing::ElementsAre(testing::EndsWith(">1</color>/4")));
}

TEST_F(MenuTest, EnergyIsGivenBackOnce) {
  OpenMenu();
  auto& gate = The<EnergyChecker>();
  EXPECT_TRUE(gate.CheckForEnergyAsync().Result());
  EXPECT_EQ(Energy(), 30);
  gate.Pay();
  EXPECT_EQ(Energy(), 25);
  gate.GiveBack();
  gate.GiveBack();
  EXPECT_EQ(Energy(), 30);
}

TEST_F(MenuTest, ThePursesHaveTheirFullSizeFromTheStart) {
  OpenMenu();
  EXPECT_EQ(ButtonCalled("gold")->object->Parent()->LocalScale().x, 1);
}

TEST_F(MenuTest, SaysThatTheLastWorldIsWon) {
  OpenMenu();
  const auto saysIt = [] {
    StartGame();
    return Sees("All worlds won!");
  };
  const int last = The<WorldProvider>().WorldCount() - 1;
  while (The<IGameProgressController>().GetCurrentWorldIndex() < last) {
    EXPECT_FALSE(saysIt());
    The<IGameProgressController>().FinishCurrentWorld();
  }
  EXPECT_FALSE(saysIt()) << "this one is still to be won";
  for (const RoomFtueFlags& won : The<WorldProvider>().GetWorld(last).Get()->ftueFlags)
    The<Metagame::Commons::FeatureAccessTracker>().RecordSeenFtue(won.Flag);
  EXPECT_TRUE(saysIt());
}

TEST_F(MenuTest, PointsAtWhatWaits) {
  const auto hasPip = [](std::string_view button) { return ButtonCalled(button)->object->Child("Pip")->ActiveSelf(); };
  OpenMenu();
  Balances().Update("hero_keys", -1);  // the first pack is open
  The<LoginQuestsController>().ClaimRewards("login_calendar");
  Click("Shop");  // nothing there is new any more
  Frames(60);
  Click("Back");
  Frames(60);
  EXPECT_FALSE(hasPip("Shop"));
  EXPECT_FALSE(hasPip("Heroes"));
  EXPECT_TRUE(hasPip("Play"));
  Balances().Update("gold", 1000);
  Balances().Update("watermelon_blueprint", 10);
  EXPECT_TRUE(hasPip("Heroes")) << "one can grow";
  EXPECT_FALSE(hasPip("Play"));
}

struct BrokenRoom final : virtual Service, IPlayRunHandler {
  Task<> PlayRunAsync(std::function<Task<>()>) override {
    co_await The<ISceneLoader>().LoadSceneAsync("Gameplay");
    throw std::runtime_error("a room that can't be loaded");
  }
};

TEST_F(MenuTest, ARunThatCannotBeLoadedIsGivenUp) {
  StartGame();
  ASSERT_TRUE(Run());
  const auto root = Scopes::Root();
  const Task<bool> begins = Make<RunStarter>(std::make_shared<BrokenRoom>(), root->Get<IActiveRunRepository>(),
                                             root->Get<IRunLoader>(), root->Get<ILoadingScreenController>())
                                ->BeginAsync();
  Frames(60);
  EXPECT_FALSE(begins.Result());
  EXPECT_TRUE(IsInMenu());
  EXPECT_FALSE(Run());
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(MenuTest, PlayersAreAskedForTheirConsentWhereTheLawWantsIt) {
  setenv("LC_ALL", "de_DE.UTF-8", true);
  StartGame();
  Frames(60);
  EXPECT_FALSE(IsInRoom());
  Click("Accept");
  Frames(60);
  EXPECT_TRUE(IsInRoom());
  StartGame();
  EXPECT_TRUE(IsInMenu()) << "once is enough";
  setenv("LC_ALL", "en_US", true);
}

TEST_F(MenuTest, ValuesFromAfarChangeTheGame) {
  Files::Write(folder / "trial-remote-config.json",
               R"({"AdConfig": {"dailyAdViewCaps": [{"adPlacementId": "revive", "viewCap": 1}]}, "AbTestConfig": 5})");
  StartGame();
  const auto& caps = The<Metagame::AdConfigProvider>().Get()->dailyAdViewCaps;
  ASSERT_EQ(caps.size(), 1);
  EXPECT_EQ(caps[0].viewCap, 1);
  EXPECT_EQ(The<AbTestConfigProvider>().Get()->TestId, "");
  EXPECT_EQ(TakeErrors(), 1) << "one value makes no sense";

  Files::Write(folder / "trial-remote-config.json", R"({"AbTestConfig": {"TestId": "b"}})");
  Application::PutAway(true);
  Application::PutAway(false);
  EXPECT_EQ(The<AbTestConfigProvider>().Get()->TestId, "b");
}

Task<> Ready() { co_return; }

TEST_F(MenuTest, AnEventThatCannotBeLoadedCostsNothing) {
  OpenMenu();
  Balances().Update("gems", 50 - Balances().GetAdjustedResourceAmount("gems"));
  const auto gems = std::make_shared<CurrencyCost>();
  gems->Id = "entry";
  gems->ResourceId = "gems";
  gems->Amount = 50;
  gems->Limits = CostLimits{.TotalPurchaseLimit = 1};
  const auto gemsLeft = [] { return Balances().GetAdjustedResourceAmount("gems"); };
  const auto play = [&](bool isTaken, bool fails) {
    auto& starter = The<PaidStarter>();
    const Task<bool> plays = starter.PlayEventAsync({"today", gems}, isTaken, [=](CostConsumeResult) -> Task<> {
      EXPECT_EQ(gemsLeft(), isTaken ? 0 : 50);
      if (fails) throw std::runtime_error("an event that can't be loaded");
      return Ready();
    });
    Frames(60);
    return plays.Result();
  };
  EXPECT_FALSE(play(true, true));
  EXPECT_TRUE(IsInMenu());
  EXPECT_EQ(gemsLeft(), 50);
  EXPECT_EQ(TakeErrors(), 1);

  EXPECT_TRUE(play(false, false));
  EXPECT_TRUE(play(true, false)) << "the one that failed doesn't count";
  EXPECT_FALSE(play(true, false)) << "once is the limit";
}

TEST_F(MenuTest, ExplainsNewThingsOnTwoScreens) {
  OpenMenu();
  std::vector<std::string> heard;
  auto& ui = The<UI::UiFactory>();
  The<News>().On<FtueStep>().Add(
      ui, [&](const FtueStep& step) { heard.push_back(fmt::format("{} {}", step.Number, step.Description)); });
  const Task<> closing = ui.CreateOverlay<FtuePresenter>()->WaitForCloseAsync();
  for (const char* way : {"Progress", "Done"}) {
    EXPECT_FALSE(closing.IsDone());
    Click(way);
    Frames(60);
  }
  EXPECT_TRUE(closing.IsDone());
  EXPECT_THAT(heard,
              testing::ElementsAre("1 screen_1_seen", "2 screen_1_clicked", "3 screen_2_seen", "4 screen_2_clicked"));
}

// --- the steps behind the first picture

struct LackingServices final : virtual Service, ICloudServices, ICloudInitializationListener, ICloudErrorHandler {
  Task<bool> CheckDependenciesAsync() override { co_return false; }
  void OnCloudServicesInitialized() override { heard += "started"; }
  void OnCloudServicesInitializedWithError() override { heard += "failed"; }
  std::string heard;
};

TEST(CloudServicesTest, TellThatTheyHaveFailed) {
  const auto services = std::make_shared<LackingServices>();
  EXPECT_FALSE(Make<CloudServicesController>(services)->StartAsync().Result());
  EXPECT_EQ(services->heard, "failed");
  EXPECT_EQ(TakeErrors(), 1);
}

std::string done;  // one letter for each thing

struct FirstStep final : virtual Service, IPreloadStep {
  std::string Description() const override { return ""; }
  Task<> ProcessAsync() override {
    done += 'a';
    co_return;
  }
};
struct LaterStep final : virtual Service, ILoadingStep {
  explicit LaterStep(bool works) : works(works) {}
  std::string Description() const override { return ""; }
  Task<> LoadAsync() override {
    if (!works) throw std::runtime_error("nothing to load");
    done += 'b';
    co_return;
  }
  bool works;
};
struct Makers final : virtual Service, IPostSplashResolver, ICrashReportKeySetter {
  Task<> ResolveAsync() override {
    done += 'c';
    co_return;
  }
  void SetKey(std::string_view key, std::string_view value) override { keys[std::string(key)] = value; }
  void Hear(News& news) {
    news.On<LoadingStep>().Add(*this, [this](auto& step) { sent.push_back(step.Step + " " + step.Phase); });
    news.On<LoginComplete>().Add(*this, [this](auto& login) { sent.push_back(login.Success ? "success" : "failure"); });
  }
  std::map<std::string, std::string> keys;
  std::vector<std::string> sent;
};

TEST(SplashStepsTest, ComeOneAfterTheOtherUntilOneFails) {
  using testing::ElementsAre, testing::Pair;
  const auto run = [&](bool works) {
    done.clear();
    const auto makers = std::make_shared<Makers>();
    const auto news = std::make_shared<News>();
    makers->Hear(*news);
    Make<SplashSteps>(makers, news, std::make_shared<LaterStep>(works), std::make_shared<FirstStep>(),
                      Make<LoadingTimer>(std::make_shared<LoadingRecords>()))
        ->RunAsync();
    return makers;
  };
  const auto good = run(true);
  EXPECT_EQ(done, "abc");
  EXPECT_THAT(good->keys, ElementsAre(Pair("load_later_step", "start"), Pair("loading_step", "later_step_end"),
                                      Pair("login", "true")));
  EXPECT_THAT(good->sent, ElementsAre("first_step start", "first_step end", "later_step end", "success"));

  const auto bad = run(false);
  EXPECT_EQ(done, "a");
  EXPECT_EQ(bad->keys["loading_step"], "later_step_start");
  EXPECT_EQ(bad->keys["login"], "false");
  EXPECT_THAT(bad->sent, ElementsAre("first_step start", "first_step end", "failure"));
  EXPECT_EQ(TakeErrors(), 1);
}

// --- what may take over the menu

std::string shown;

struct Flow : virtual Service, IPlayScreenIntroFlow {
  Flow(char name, bool wanted) : name(name), wanted(wanted) {}
  bool ShouldShow() const override { return wanted; }
  Task<> Show() override {
    shown += name;
    co_return;
  }
  char name;
  bool wanted;
};
struct Listed final : Flow {
  using Flow::Flow;
};
struct Interrupting final : Flow {
  using Flow::Flow;
};

TEST(IntroFlowsTest, ComeInTheirOrderUntilOneInterrupts) {
  const auto settings = std::make_shared<PlayScreenSettings>();
  settings->introFlowPriorities = {{"Listed"}, {"Interrupting", true}};
  const auto run = [&](bool interrupts) {
    shown.clear();
    Make<IntroFlows>(settings, std::make_shared<Flow>('c', true), std::make_shared<Flow>('d', true),
                     std::make_shared<Interrupting>('b', interrupts), std::make_shared<Listed>('a', true))
        ->RunAsync();
    return shown;
  };
  EXPECT_EQ(run(true), "ab");
  EXPECT_EQ(run(false), "acd");
}

struct Leaving final : Flow {
  using Flow::Flow;
  Task<> Show() override {
    menu.lock()->Dispose();
    return Flow::Show();
  }
  std::weak_ptr<Scope> menu;
};

TEST(IntroFlowsTest, EndWithTheMenu) {
  shown.clear();
  const auto leaving = std::make_shared<Leaving>('a', true);
  const std::shared_ptr<Scope> menu = Scope::Build(nullptr, [&](Builder& builder) {
    builder.RegisterInstance(std::make_shared<PlayScreenSettings>());
    builder.RegisterInstance(leaving);
    builder.RegisterInstance(std::make_shared<Flow>('b', true));
    builder.Register<IntroFlows>();
  });
  leaving->menu = menu;
  menu->Get<IntroFlows>()->RunAsync();
  EXPECT_EQ(shown, "a");
}

struct MenuTextsTest : MenuTest, testing::WithParamInterface<Vec2> {
  MenuTextsTest() { Window::SetSize(GetParam()); }
};

// With the names, prices and amounts that players see.
TEST_P(MenuTextsTest, FitTheirPlaces) {
  OpenMenu();
  std::set<std::string> mistakes;
  for (const char* way : {"Play", "Shop", "Settings", "Heroes", "Talents", "energy"}) {
    if (way != std::string_view("Play")) Click(way);
    Frames(90);
    const float height = Find<UI::UiRoot>()->Canvas->object->Get<Rect>()->Size().y;
    for (const Ref<Text>& text : FindAll<Text>())
      if (!text->text.empty()) UI::CheckPlace(*text, height, way, mistakes);
    for (const char* back : {"Back", "Close"})
      if (ButtonCalled(back)) Click(back);
    Frames(60);
  }
  EXPECT_TRUE(mistakes.empty()) << fmt::format("{}", fmt::join(mistakes, "\n"));
}

INSTANTIATE_TEST_SUITE_P(Windows, MenuTextsTest,
                         testing::Values(Vec2(2400, 1080), Vec2(1280, 720), Vec2(1024, 768), Vec2(2208, 1840),
                                         Vec2(800, 360)),
                         [](const auto& info) { return fmt::format("{}x{}", info.param.x, info.param.y); });

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
