// Live events in the menu, and the runs that they lead into.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/data/assets.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Analytics/analytics-context.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Runs/UI/run-end.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/gameplay-scope.h"
#include "tests/errors.h"
#include "tests/in-the-menu.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

using namespace std::chrono_literals;
using namespace Commons;
using namespace Commons::Events;

struct EventRunsTest : InTheMenu {
  // In the first world where all events are open, with one pass.
  void Come() {
    while (The<IGameProgressController>().GetCurrentWorldIndex() < 4)
      The<IGameProgressController>().FinishCurrentWorld();
    Balances().Update("event_pass", 1);
    OpenMenu();
  }
  static Ref<Gameplay::GameplayLifetimeScope> Room() { return Find<Gameplay::GameplayLifetimeScope>(); }
  static ActiveRun& Run() { return The<ActiveRun>(); }
  static ActiveEventContext Running(std::string_view id) {
    for (const ActiveEventContext& event : The<EventController>().GetActiveEventsForPlayer())
      if (event.Event->Id == id) return event;
    throw std::out_of_range("it doesn't run");
  }
  static ActivePlayerEvent& Record(std::string_view id) {
    return *The<ActivePlayerEventsRepository>().Get(Running(id).ActivePlayerEvent->Id);
  }
  static int Passes() { return Balances().GetAdjustedResourceAmount("event_pass"); }

  static void Enter(std::string_view ticket) {
    Click(ticket);
    Frames(40);
    Click("event-entry-button");
    if (ButtonCalled("event-entry-button")) Click("event-entry-button");
    Frames(90);
  }
  static void Win() {
    for (const auto& listener : Room()->GetScope()->GetAll<Gameplay::IRunRewardsListener>())
      listener->OnRunRewardsGranted(true);
  }
  static void Throw() {
    for (const auto& listener : Room()->GetScope()->GetAll<Gameplay::IGameplayEventListener>())
      listener->OnGameplayEvent(GameplayEvent::Throw, "carrot");
  }
  static void Leave(bool win) {
    Throw();
    The<IRunLoader>().UnloadRunAsync(win);
    Frames(60);
  }
};

TEST_F(EventRunsTest, TheFreeEntryOfADayIsUsedOnce) {
  Come();
  Enter("daily-challenge-ticket");
  ASSERT_TRUE(Room());
  EXPECT_EQ(Run().RunType, RunType::GameplayEvent);
  EXPECT_EQ(Run().Deck.Cards.size(), 2u);

  Leave(false);
  ASSERT_TRUE(ButtonCalled("event-entry-button")) << "the player is back on the event's page";
  EXPECT_FALSE(ButtonCalled("event-entry-button")->interactable);
  Click("event-entry-button");
  Frames(60);
  EXPECT_FALSE(Room());
}

TEST_F(EventRunsTest, ALostRunTellsWhatCanStillBeWon) {
  for (const auto& [ticket, hasAnotherTry] :
       {std::pair("daily-challenge-ticket", false), std::pair("zovez-iduza-ticket", true)}) {
    StartGame();
    Come();
    Enter(ticket);
    ASSERT_TRUE(Room());
    const auto end = The<UI::UiFactory>().CreateOverlay<Gameplay::RunLosePresenter>();
    EXPECT_EQ(end->view->Part("Earned/Missed").ActiveSelf(), hasAnotherTry) << ticket;
  }
}

TEST_F(EventRunsTest, AStageIsPaidWithOnePassAndLeadsToTheNext) {
  Come();
  Enter("zovez-iduza-ticket");
  ASSERT_TRUE(Room());
  EXPECT_EQ(Passes(), 0);
  Win();
  EXPECT_EQ(The<DeathAlleyStageProvider>().GetStage(Running("zovez_iduza")).index, 1);

  Leave(true);
  Balances().Update("event_pass", 1);
  Click("event-entry-button");
  Frames(90);
  ASSERT_TRUE(Room());
  EXPECT_EQ(The<GameplayAnalyticsContextProvider>().GetCurrent().LevelIndex, 1) << "analytics know the stage";
}

// The run itself isn't stored.
TEST_F(EventRunsTest, APrizeIsKeptThoughTheGameEndsRightAfterTheLastHit) {
  Come();
  Enter("zovez-iduza-ticket");
  const auto amounts = [] {
    std::map<std::string, int> all;
    for (const auto& balance : The<PlayerResourceRepository>().GetAll()) all[balance->ResourceId] = balance->Amount;
    return all;
  };
  const auto before = amounts();
  Run().CurrentRoomIndex = Run().TotalRoomCount - 1;
  The<Gameplay::IWonRoomKeeper>().KeepWonRoom();
  const auto won = amounts();
  EXPECT_GT(won.at("gold"), before.at("gold"));

  The<Gameplay::IWonRoomKeeper>().KeepWonRoom();
  The<Gameplay::RunRewardHandler>().PrepareRunRewards(true);
  The<Gameplay::RunRewardHandler>().GiveRunRewards(true, false);
  EXPECT_EQ(amounts(), won) << "once";
  StartGame();
  EXPECT_EQ(amounts(), won);
  EXPECT_EQ(The<DeathAlleyStageProvider>().GetStage(Running("zovez_iduza")).index, 1);
  EXPECT_EQ(The<AchievementController>().GetAchievement(QuestType::ClearDeathAlley).CurrentProgress, 1);
}

TEST_F(EventRunsTest, ClearedStagesCanUnlockThings) {
  Come();
  const auto scope =
      Scope::Build(Scopes::Root(), [](Builder& builder) { builder.Register<DeathAlleyEventProgressFeatureGate>(); });
  const auto gate = scope->Get<DeathAlleyEventProgressFeatureGate>();
  DeathAlleyProgressGate ladder;
  ladder.DeathAlleyEventId = "zovez_iduza";
  std::string reason;
  EXPECT_FALSE(gate->CanAccessFeature(&ladder, 0, reason));
  EXPECT_EQ(reason, "Complete stage 1 of Zovez Iduza to unlock");
  const auto progress = The<DeathAlleyProgressProvider>().GetProgress(Running("zovez_iduza"));
  progress->CurrentStageIndex = 1;
  The<DeathAlleyProgressProvider>().SaveProgress(*progress);
  EXPECT_TRUE(gate->CanAccessFeature(&ladder, 0, reason));
  EXPECT_EQ(reason, "");
  scope->Dispose();
}

TEST_F(EventRunsTest, WhoHasClearedAllStagesCantPayForNothing) {
  Come();
  const auto progress = The<DeathAlleyProgressProvider>().GetProgress(Running("zovez_iduza"));
  progress->CurrentStageIndex = The<DeathAlleyStageProvider>().GetIndexAndTotalCount(Running("zovez_iduza")).count;
  The<DeathAlleyProgressProvider>().SaveProgress(*progress);
  Enter("zovez-iduza-ticket");
  EXPECT_FALSE(Room());
  EXPECT_EQ(Passes(), 1);
}

TEST_F(EventRunsTest, AFailedLoadGivesBackWhatWasPaid) {
  Come();
  Click("zovez-iduza-ticket");
  Frames(40);
  const auto& kind = static_cast<const GameplayEventConfiguration&>(*Running("zovez_iduza").Event->Configuration);
  const_cast<GameplayEventConfiguration&>(kind).RunConfigurationAddress = "nowhere";
  Click("event-entry-button");
  Frames(90);
  EXPECT_TRUE(IsInMenu());
  EXPECT_EQ(Passes(), 1);
  EXPECT_FALSE(The<UnplayedEntryRepository>().Get());
  EXPECT_GT(TakeErrors(), 0);
}

TEST_F(EventRunsTest, ALaterRoomThatCantBeLoadedGivesBackTheWholeEntry) {
  Come();
  Enter("zovez-iduza-ticket");
  ASSERT_TRUE(Room());
  Throw();
  EXPECT_FALSE(The<UnplayedEntryRepository>().Get());
  const auto isIn = [](Talvero::Commons::GameplayState state) {
    return The<Talvero::Commons::GameplayStateHandler>().State() == state;
  };
  for (int i = 0; i < 1200 && !isIn(Talvero::Commons::GameplayState::Active); ++i) {
    if (ButtonCalled("Skill")) Click("Skill");
    Frames(1);
  }
  for (const auto& enemy : std::vector(The<Gameplay::RoomEnemyContext>().Enemies)) Destroy(*enemy->object);
  for (int i = 0; i < 1200 && !isIn(Talvero::Commons::GameplayState::Completed); ++i) {
    if (ButtonCalled("Skill")) Click("Skill");
    Frames(1);
  }
  The<WorldConfiguration>().rooms.clear();
  Frames(150);
  EXPECT_TRUE(IsInMenu());
  EXPECT_EQ(Passes(), 1);
  EXPECT_FALSE(The<UnplayedEntryRepository>().Get());
  EXPECT_GT(TakeErrors(), 0);
}

TEST_F(EventRunsTest, AGameThatIsClosedBeforeTheFirstThrowGivesTheEntryBack) {
  Come();
  for (const int frames : {2, 90}) {  // the loading screen has just begun to cover the menu, or the room is there
    Click("zovez-iduza-ticket");
    Frames(40);
    Click("event-entry-button");
    Frames(frames);
    ASSERT_EQ(Passes(), 0);
    StartGame();
    EXPECT_EQ(Passes(), 1);
    StartGame();
    EXPECT_EQ(Passes(), 1) << "once";
  }
}

TEST_F(EventRunsTest, AnEventThatEndsClosesItsPage) {
  Come();
  Click("zovez-iduza-ticket");
  Frames(40);
  Record("zovez_iduza").EndTime = The<IDateTimeProvider>().UtcNow();
  Click("event-entry-button");
  Frames(150);
  EXPECT_FALSE(Room());
  EXPECT_EQ(Passes(), 1);
  EXPECT_FALSE(ButtonCalled("event-entry-button"));
  EXPECT_FALSE(ButtonCalled("zovez-iduza-ticket"));
}

TEST_F(EventRunsTest, AnEventThatEndsWhileItsPageOpensClosesItToo) {
  Come();
  Record("zovez_iduza").EndTime = The<IDateTimeProvider>().UtcNow();
  Click("zovez-iduza-ticket");
  Frames(150);
  EXPECT_FALSE(ButtonCalled("event-entry-button"));
}

TEST_F(EventRunsTest, AnEventThatEndsDuringItsRunBeginsAnew) {
  Come();
  Enter("zovez-iduza-ticket");
  const EventInstanceId played = Record("zovez_iduza").Id;
  Record("zovez_iduza").EndTime = The<IDateTimeProvider>().UtcNow();
  Win();
  Leave(true);
  EXPECT_TRUE(ButtonCalled("event-entry-button"));
  EXPECT_NE(Record("zovez_iduza").Id.InstanceId(), played.InstanceId());
  EXPECT_EQ(The<DeathAlleyStageProvider>().GetStage(Running("zovez_iduza")).index, 0);
}

TEST_F(EventRunsTest, ADateIsTheSameChallengeForEverybody) {
  Come();
  Enter("daily-challenge-ticket");
  const ActiveRun first = Run();
  const std::string heroes = first.Deck.Cards[0].CharacterId;

  Application::Close();
  std::filesystem::remove_all(folder);
  Files::SetData(folder);
  Application::StartHeadless();
  Come();
  Enter("daily-challenge-ticket");
  EXPECT_EQ(Run().LastLoadedTerrain, first.LastLoadedTerrain);
  EXPECT_EQ(Run().SeedStates.States, first.SeedStates.States);
  EXPECT_EQ(Run().Deck.Cards[0].CharacterId, heroes);
}

// Stats of heroes are asked for one by one: a room's rule for all of them names each.
TEST_F(EventRunsTest, ARoomChangesAllHeroesAlike) {
  std::set<std::string> everybody;
  for (const auto& hero : The<CharacterCollection>().characters) everybody.insert(hero->id);
  for (const auto* event : {"daily-challenge-run", "zovez-iduza-run"})
    for (const auto& room : Assets::Load<Gameplay::GameplayEventRunConfiguration>(event)->rooms) {
      std::map<std::string, std::set<std::string>> changed;
      for (const auto& modifier : room->StatModifiers().Modifiers)
        if (!modifier->OwnerId.empty()) changed[modifier->StatId].insert(modifier->OwnerId);
      for (const auto& [stat, heroes] : changed) EXPECT_EQ(heroes, everybody) << event << ": " << stat;
    }
}

// Where an event sets a stat, nothing that is picked counts.
TEST_F(EventRunsTest, SkillsCountInEventsToo) {
  std::set<std::string> ofSkills;
  for (const Skill& skill : The<SkillCollectionProvider>().Get().Skills)
    for (const auto& change : skill.StatModifiers.Modifiers) ofSkills.insert(change->StatId);
  for (const auto* event : {"daily-challenge-run", "zovez-iduza-run"})
    for (const auto& rule : Assets::Load<Gameplay::GameplayEventRunConfiguration>(event)->statAdjustmentCurves)
      EXPECT_FALSE(rule.operation == StatModifierOperation::Set && ofSkills.contains(rule.statId))
          << event << ": " << rule.statId;
}

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
