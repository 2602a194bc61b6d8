// The menu's way to quests: what waits there, and what becomes of it when the player takes it.
#include <gmock/gmock.h>

#include "engine/data/preferences.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Quests/login-quests.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "main-menu/Runtime/Events/event-pages.h"
#include "main-menu/Runtime/Quests/quest-focus.h"
#include "tests/in-the-menu.h"
#include "tests/killed-games.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

using namespace Talvero::Ottrel::Commons;

// Plays the quest popup the way a player does: progress goes in through the quest bus, buttons are
// tapped by name, frames pass, and then balances, pips and visible buttons are compared. The
// helpers look things up in the running game, so OpenMenu comes before them in these tests. The
// waits are part of the steps, because popups and flying rewards move on only while frames pass.
struct QuestsPopupTest : InTheMenu {
  static void Do(QuestType type, int amount) { The<QuestMessageBus>().SendProgress(type, amount); }
  // The amount as the purses show it. It stays behind the stored balance while rewards are still
  // on their way, so it tells when they have landed, not when they were paid.
  static int Amount(const char* resource) { return Balances().GetAdjustedResourceAmount(resource); }
  static bool HasPip(std::string_view button) { return ButtonCalled(button)->object->Child("Pip")->IsActive(); }

  static void Pass(double seconds) {  // in frames that are as long as they may be
    // The sum is checked before a frame is run, so the wait ends with a whole frame and may last
    // almost one frame longer than asked.
    for (double passed = 0; passed < seconds; passed += Time::LongestFrame) Application::Frame(Time::LongestFrame);
  }
  static void OpenQuests() {
    Click("Quests");
    Pass(0.5);
  }
  // The button of that name, as soon as one can be tapped.
  static void Tap(std::string_view name) {
    // Looks up to 20 times, a tenth of a second apart, since a button may exist before it can be
    // tapped. If several share the name, the first interactable one is taken.
    for (int i = 0; i < 20; ++i, Pass(0.1))
      for (const Ref<Button>& button : FindAll<Button>())
        if (button->object->name == name && button->Interactable()) {
          button->Click();
          return Pass(0.5);
        }
    // FAIL leaves only this helper. The calling test goes on, so later expectations may fail as a
    // consequence.
    FAIL() << name;
  }
  static void ChooseTab(std::string_view name) {
    ButtonCalled(name)->object->Get<Toggle>()->Set(true);
    Pass(0.2);
  }
};

TEST_F(QuestsPopupTest, OpensWhereSomethingWaits) {
  OpenMenu();
  EXPECT_TRUE(HasPip("Quests")) << "it is the first day";
  OpenQuests();
  EXPECT_TRUE(ButtonCalled("CalendarTab")->object->Get<Toggle>()->IsOn());
  const int gold = Amount("gold");
  Tap("ReadyToClaim");  // anywhere on the gift
  Pass(3.3);
  Tap("Shade");  // the rewards wait for a tap
  Pass(0.5);
  const SceneObject& close = *ButtonCalled("Close")->object;
  // Asks what a tap at the close button's place on the screen would hit, while the gold is still
  // under way.
  EXPECT_EQ(Ui::Under(close.GetInParents<Canvas>()->SeenBy()->WorldToScreen(close.Position())), &close)
      << "no purse covers it";
  Pass(2.8);
  EXPECT_EQ(Amount("gold"), gold + 500);
  Tap("Close");
  EXPECT_FALSE(HasPip("Quests"));
  OpenQuests();
  EXPECT_TRUE(ButtonCalled("TodayTab")->object->Get<Toggle>()->IsOn());
}

TEST_F(QuestsPopupTest, TrophiesOpenChestsAndTheirRewardsFlyIntoPurses) {
  OpenMenu();
  // Takes the first day's gift out of the way, so that a pip can only come from the runs. The task
  // wants two of them: one leaves the pip off, the second lights it.
  The<LoginQuestsController>().ClaimRewards("login_calendar");
  Do(QuestType::PlayMainGameMode, 1);
  EXPECT_FALSE(HasPip("Quests"));
  Do(QuestType::PlayMainGameMode, 1);
  EXPECT_TRUE(HasPip("Quests"));
  const int keys = Amount("hero_keys");
  OpenQuests();
  EXPECT_FALSE(ButtonCalled("Open")->interactable) << "no chest is ready yet";
  Tap("Claim");
  Pass(2.5);
  Tap("Open");
  EXPECT_EQ(Balances().GetPlayerResource("hero_keys")->Amount, keys + 1) << "whatever comes next, they are his";
  EXPECT_EQ(Amount("hero_keys"), keys) << "but he hasn't seen them yet";
  Tap("Close");
  Pass(1.7);
  Tap("Shade");
  Pass(3.3);
  EXPECT_EQ(Amount("hero_keys"), keys + 1);
}

TEST_F(QuestsPopupTest, AnAwardShowsItsNextStep) {
  OpenMenu();
  // 160 is enough for two steps of the same award, so Claim can be tapped twice in a row; together
  // they bring the 10 gems expected below.
  Do(QuestType::KillTomatoes, 160);
  OpenQuests();
  ChooseTab("AwardsTab");
  EXPECT_TRUE(ButtonCalled("Gems")) << "a purse for what it brings";
  const int gems = Amount("gems");
  Tap("Claim");
  Tap("Claim");
  const SceneObject& row = *ButtonCalled("Claim")->object->GetInParents<UI::View>()->object;
  // The next step's reward has to replace the one before. A row that only added to its rewards
  // would hold more than one here.
  EXPECT_EQ(row.Child("Reward")->Children().size(), 1u);
  Pass(5);
  EXPECT_EQ(Amount("gems"), gems + 10);
}

TEST_F(QuestsPopupTest, ANewDayComesWithTheNextOpening) {
  OpenMenu();
  // The popup has to close both when it is the first to notice the new day and when the controller
  // has already started the set over behind its back.
  for (const bool menuWasFaster : {false, true}) {
    OpenQuests();
    ChooseTab("TodayTab");
    auto& today = *The<TimedQuestsProgressRepository>().Get("daily_quests");
    // A mark to recognise the old day by: it is 0 again once the set has started over. The end is
    // put two seconds ahead, so it falls within the 2.5 seconds that follow.
    today.CurrentTrophies = 10;
    today.ProgressResetDate = The<IDateTimeProvider>().UtcNow() + std::chrono::seconds(2);
    Pass(2.5);
    if (menuWasFaster) The<TimedQuestsController>().Refresh();
    Pass(1.5);
    EXPECT_FALSE(ButtonCalled("TodayTab")) << menuWasFaster;
    OpenQuests();
    EXPECT_EQ(The<TimedQuestsController>().GetRewardContext("daily_quests").CurrentTrophies, 0);
    Click("Close");
    Pass(1);
  }
}

TEST_F(QuestsPopupTest, WhatIsDoneInTheMenuAfterMidnightCountsForTheNewDay) {
  OpenMenu();
  const auto upgrades = [] {
    for (const auto& task : The<TimedQuestsController>().GetProgress("daily_quests"))
      if (task.Type == QuestType::UpgradeHero) return task.CurrentProgress;
    // No real progress is negative, so a set without this task can't pass for one that is at 0.
    return -1;
  };
  Do(QuestType::UpgradeHero, 1);
  ASSERT_EQ(upgrades(), 1);
  const DateTime midnight = The<IDateTimeProvider>().UtcNow();
  // The set has to be due before the signal is raised, or the handlers would find nothing to start
  // over. The last check shows that opening the popup afterwards doesn't wipe the new day's
  // upgrade.
  The<TimedQuestsProgressRepository>().Get("daily_quests")->ProgressResetDate = midnight;
  The<DailyTimerService>().OnDayStarted().Raise(midnight);
  EXPECT_EQ(upgrades(), 0);
  Do(QuestType::UpgradeHero, 1);
  OpenQuests();
  EXPECT_EQ(upgrades(), 1);
}

TEST_F(QuestsPopupTest, GoLeadsToWhereAQuestIsDone) {
  OpenMenu();
  // Finds the quest by its visible text and takes the Go button beside it, even an inactive one.
  // The callers use the result unchecked, so the quest has to be listed in the open tab.
  const auto wayTo = [](std::string_view quest) -> Ref<Button> {
    for (const Ref<Text>& text : FindAll<Text>())
      if (text->text == quest) return text->object->Parent()->Child("Go")->Get<Button>();
    return nullptr;
  };
  const auto go = [&](std::string_view quest) {
    OpenQuests();
    ChooseTab("TodayTab");
    wayTo(quest)->Click();
    Pass(1);
    EXPECT_FALSE(ButtonCalled("TodayTab"));
  };
  const auto isOpen = [](std::string_view presenter) {
    const auto views = FindAll<UI::View>();
    return std::ranges::any_of(views, [&](const Ref<UI::View>& view) {
      // Views without a presenter are left out first, so they can't match a lookup that finds
      // none.
      return view->presenter && view->presenter == UI::PresenterClass::Find(presenter);
    });
  };
  OpenQuests();
  ChooseTab("TodayTab");
  EXPECT_FALSE(wayTo("Beat 30 slimes")->object->IsActive()) << "that is done in any run";
  EXPECT_FALSE(wayTo("Empty the harvest cart")->object->IsActive()) << "there is none before the second world";
  Tap("Close");
  go("Make a hero stronger");
  EXPECT_TRUE(isOpen("CharacterCollectionScreenPresenter"));
  Tap("Back");
  go("Open a pack");
  EXPECT_TRUE(isOpen("InAppShopPresenter"));
  Tap("Back");
  go("Play 2 runs");
  EXPECT_FALSE(IsInMenu());
  EXPECT_EQ(Energy(), 30);
}

TEST_F(QuestsPopupTest, GoLeadsToEventsThatAreOpen) {
  struct Pages final : virtual Service, IEventPageRequester {
    void RequestEventPage(const Events::ActiveEventContext& event) override { opened.push_back(event.Event->Id); }
    std::vector<std::string> opened;
  };
  OpenMenu();
  const auto pages = std::make_shared<Pages>();
  // A scope on top of the menu's own. The quest bindings are configured once more here, so that
  // their handler asks these pages, which only write down the event's id.
  const auto scope = Scope::Build(Find<SceneScope>()->GetScope(), [&](Builder& builder) {
    builder.RegisterInstance(pages);
    MainMenuQuestBindings::Configure(builder);
  });
  The<Events::EventController>().RefreshEvents();
  const auto focus = [&] {  // on a quest about balls: the last handler is the one with these pages
    scope->GetAll<IQuestFocusHandler>().back()->OnFocus(QuestType::UseDozovuviBalls);
  };
  focus();
  EXPECT_TRUE(pages->opened.empty()) << "it opens with the third world";
  for (int world = 1; world < 3; ++world) The<IGameProgressController>().FinishCurrentWorld();
  focus();
  EXPECT_THAT(pages->opened, testing::ElementsAre("dozovuvi"));
}

// --- games that are killed

// A player takes what waits for him, and the next day begins. Wherever that ends, he owns what he took, and the rest
// still waits: together it is always the same.
struct KilledQuestsTest : QuestsPopupTest {
  static void SleepUntilTomorrow() {
    // Day 20459 is January 6th 2026, so this is noon on the day after the start: (491016 + 12) *
    // 60 = 29461680, which fits an int.
    constexpr int tomorrow = (20459 * 24 + 12) * 60;  // in minutes since 1970: games in tests start on January 5th
    Application::Close();
    Preferences::SetInt("GameTime", tomorrow);
  }
  static void TakeAll(std::string_view tab, std::string_view button) {
    ChooseTab(tab);
    // The button is looked up anew after each tap, and the loop ends when none is left or the one
    // found can't be tapped.
    for (Ref<Button> waits; (waits = ButtonCalled(button)) && waits->interactable;) Tap(button);
    Pass(1.7);
    while (ButtonCalled("Shade")) Tap("Shade");
    Pass(1.7);
  }
  // Tasks come before chests, because their trophies are what opens them.
  static void TakeAll() {
    OpenQuests();
    TakeAll("CalendarTab", "Claim");
    TakeAll("TodayTab", "Claim");
    TakeAll("TodayTab", "Open");
    TakeAll("AwardsTab", "Claim");
  }

  // What he owns once he has taken everything on both days, from what was stored by then.
  static std::string Wealth(const Files::Path& stored) {
    Application::Close();
    // From here on the game works on the given folder, which is why it is closed first.
    Files::SetData(stored);
    TakeAllAtOnce();
    SleepUntilTomorrow();
    Do(QuestType::Login, 1);
    TakeAllAtOnce();
    std::string all;
    for (const char* resource : {"gold", "gems", "hero_keys", "talent_keys", "balls"})
      all += fmt::format("{} {}, ", Amount(resource), resource);
    return all;
  }
  // Claims through the controllers and pays by hand, without the popup. Tasks again come before
  // chests. Tasks and the calendar are asked first whether something waits, since claiming in vain
  // throws; chests just return an empty list.
  static void TakeAllAtOnce() {
    const auto give = [](const ResourceReward& reward) { Balances().Update(reward.ResourceId, reward.Amount); };
    auto& quests = The<TimedQuestsController>();
    for (const auto& task : quests.GetProgress("daily_quests"))
      if (task.State == QuestState::Claimable) quests.ClaimQuestProgress("daily_quests", task.Type);
    for (const auto& chest : quests.ClaimRewards("daily_quests")) std::ranges::for_each(chest.ResourceRewards, give);
    auto& calendar = The<LoginQuestsController>();
    if (calendar.AreRewardsClaimable())
      for (const auto& day : calendar.ClaimRewards("login_calendar")) std::ranges::for_each(day.ResourceRewards, give);
    auto& deeds = The<AchievementController>();
    for (const auto& deed : deeds.GetAchievements())
      while (deeds.GetAchievement(deed.Type).State == QuestState::Claimable)
        give(*deeds.ClaimAchievementReward(deed.Type));
  }
};

TEST_F(KilledQuestsTest, LoseNothingAndPayNothingTwice) {
  OpenMenu();
  Do(QuestType::PlayMainGameMode, 2);
  Do(QuestType::KillTomatoes, 30);
  // Has the counted runs and tomatoes stored before the first copy is made. A copy without them
  // would have less to claim and end up poorer.
  Application::paused.Raise();
  Pass(0.1);
  std::vector<Files::Path> kills;
  // Just before a file is written, the whole folder is copied: that is what a game killed at this
  // moment leaves behind.
  BeforeEachFile([&] {
    kills.push_back(before / fmt::format("killed-quests-{}", kills.size()));
    std::filesystem::remove_all(kills.back());
    std::filesystem::copy(folder, kills.back(), std::filesystem::copy_options::recursive);
  });
  TakeAll();
  SleepUntilTomorrow();
  StartGame();
  TakeAll();
  // Wealth writes files too, and would otherwise add further copies to the list.
  BeforeEachFile(nullptr);
  const std::string expected = Wealth(folder);
  EXPECT_GT(kills.size(), 10u);
  for (const Files::Path& killed : kills) {
    EXPECT_EQ(Wealth(killed), expected) << killed;
    // The game still runs on this folder, so it is closed before the folder goes.
    Application::Close();
    std::filesystem::remove_all(killed);
  }
}

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
