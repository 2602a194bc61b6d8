// Streak events: rounds, wins in a row, and what the tiers pay.
#include <gmock/gmock.h>

#include "commons/Runtime/Events/streak-events.h"
#include "tests/hand-clock.h"
#include "tests/hand-store.h"
#include "tests/in-the-menu.h"
#include "tests/market.h"

namespace Talvero::Commons::Events {
namespace {

using namespace std::chrono_literals;
using namespace StreakEventExtensions;
using testing::ElementsAre;
using testing::IsEmpty;

// The answer is a plain flag, so a test can close and open the event between two calls. Both
// arguments are ignored.
struct Doorman final : virtual Service, IEventQualifier {
  bool PlayerQualifiesForEvent(std::string_view, std::string&) const override { return isOpen; }
  bool isOpen = true;
};

// The scope is given the very race, clock and doorman that the fixture holds, so a test can change
// them after the services exist and the next call follows.
struct StreakEventsTest : testing::Test, OwnData {
  StreakEventsTest() {
    race->id = "race";
    race->duration = {.durationSeconds = 24 * 3600, .startingHourUtc = 6};
    race->streakScores = {1, 2, 3};
    // Each requirement counts from the end of the tier before, so the tiers end at 10, 30 and 60
    // points.
    for (const int required : {10, 20, 30}) race->tiers.emplace_back().requiredScore = required;
    race->tiers[0].resourceReward = ResourceReward("gold", 5);
    race->tiers[1].resourceReward = ResourceReward("gold", 7);
    race->tiers[2].resourceReward = ResourceReward("gold", 0);
    scope = Scope::Build(nullptr, [&](Builder& builder) {
      Metagame::InstallEconomy(builder);
      builder.RegisterInstance(clock).As<IDateTimeProvider>();
      builder.RegisterInstance(std::make_shared<HandStore>());
      builder.RegisterInstance(race);
      builder.RegisterInstance(doorman);
      CommonEventBindings::Configure(builder);
    });
  }
  ~StreakEventsTest() override { scope->Dispose(); }

  // Hands back the rounds begun by this call. The scheduler must report success even when it had
  // none to begin.
  std::vector<std::shared_ptr<ActiveStreakEvent>> Schedule() {
    std::vector<std::shared_ptr<ActiveStreakEvent>> begun;
    EXPECT_TRUE(scope->Get<StreakEventScheduler>()->TryScheduleEvents(begun));
    return begun;
  }
  // Needs a Schedule before it. The round is looked up anew each time, because a later Schedule
  // may replace it.
  ActiveStreakEvent& Round() { return *scope->Get<ActiveStreakEventRepository>()->Get("race"); }
  StreakEventLevelContext Level() {
    return StreakEventLevelContext(*scope->Get<StreakEventController>()->GetEventContext("race"));
  }
  // The recorder writes into the level it is given: RewardPayload names the reward if a tier was
  // paid and is empty otherwise.
  std::string Win() {
    auto level = Level();
    scope->Get<StreakEventResultRecorder>()->RecordWin(level);
    return level.RewardPayload;
  }
  int Balance() { return scope->Get<PlayerResourceHandler>()->GetPlayerResource("gold")->Amount; }

  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>(MakeDate(2026, 5, 4, 3h));
  const std::shared_ptr<Doorman> doorman = std::make_shared<Doorman>();
  const std::shared_ptr<StreakEventConfiguration> race = std::make_shared<StreakEventConfiguration>();
  std::shared_ptr<Scope> scope;
};

TEST_F(StreakEventsTest, TiersFollowEachOther) {
  const struct {
    int progress, tier;
    float within;
  } cases[] = {{0, 0, 0}, {10, 1, 0}, {45, 2, 15}, {60, 2, 30}, {75, 2, 30}};
  // 45 points fill 10 and 20 and leave 15 for the third tier. At exactly 10 the next tier has
  // begun; past 60 both values stay at the last tier's end.
  for (const auto& [progress, tier, within] : cases) {
    EXPECT_EQ(GetTierForProgress(*race, progress).index, tier) << progress;
    EXPECT_EQ(GetInternalTierProgress(*race, static_cast<float>(progress)), within) << progress;
  }
}

TEST_F(StreakEventsTest, WinsInARowAreWorthMoreUntilALoss) {
  Schedule();
  // The wins add 1, 2, 3 and 3 again: the last score repeats for longer streaks.
  for (const int total : {1, 3, 6, 9}) {
    Win();
    EXPECT_EQ(Round().Progress, total);
  }
  scope->Get<StreakEventResultRecorder>()->RecordLoss(Level());
  EXPECT_EQ(Round().Progress, 9) << "what was won before stays";
  // The loss put the streak back to its start, so this win adds 1 to the 9.
  Win();
  EXPECT_EQ(Round().Progress, 10);
}

TEST_F(StreakEventsTest, EachTierPaysOnce) {
  Schedule();
  const int before = Balance();
  race->streakScores = {25, 30, 5};
  // 8 + 25 = 33 passes the ends at 10 and 30, so one win pays 5 + 7.
  Round().Progress = 8;
  EXPECT_EQ(Win(), "streak_event_reward_race");
  EXPECT_EQ(Balance(), before + 12) << "two tiers at once";
  Round().Progress = 30;  // right on the second one
  // Makes the next win the third in a row, worth 5. Going from 30 to 35 reaches no new end, and
  // the tier that ended at 30 isn't paid again.
  Round().EventWinStreak = 2;
  EXPECT_EQ(Win(), "");
  EXPECT_EQ(Balance(), before + 12);
}

TEST_F(StreakEventsTest, ARoundEndsWithItsTimeOrItsLastTier) {
  EXPECT_EQ(Schedule().size(), 1u);
  // The end is today's starting hour plus 24 hours, although the clock still stands at 03:00.
  EXPECT_EQ(Round().EndTime, MakeDate(2026, 5, 5, 6h));
  EXPECT_THAT(Schedule(), IsEmpty());
  const auto active = [&] { return scope->Get<StreakEventController>()->GetActiveStreakEvents().size(); };
  EXPECT_EQ(active(), 1u);

  // 60 points fill the last tier, which ends the round before its time and makes room for a fresh
  // one.
  Round().Progress = 60;
  EXPECT_EQ(active(), 0u);
  EXPECT_EQ(Schedule().size(), 1u);
  EXPECT_EQ(Round().Progress, 0);

  // Exactly at its EndTime a round is already over.
  clock->now = MakeDate(2026, 5, 5, 6h);
  EXPECT_EQ(active(), 0u);
  // The closed door and the disabled configuration are tried one at a time, to show that either is
  // enough to prevent a round.
  doorman->isOpen = false;
  EXPECT_THAT(Schedule(), IsEmpty());
  doorman->isOpen = true;
  race->disabled = true;
  EXPECT_THAT(Schedule(), IsEmpty());
  race->disabled = false;
  EXPECT_EQ(Schedule().size(), 1u);
}

TEST_F(StreakEventsTest, WhatNobodyKnowsIsLeftAlone) {
  Schedule();
  auto level = Level();
  level.EventId = "other";
  scope->Get<StreakEventResultRecorder>()->RecordWin(level);
  scope->Get<StreakEventResultRecorder>()->RecordLoss(level);
  EXPECT_EQ(Round().Progress, 0);
  EXPECT_THAT(scope->Get<StreakEventController>()->GetLockedEventConfigurations(), IsEmpty());
}

// --- the screens

struct StreakScreensTest : Ottrel::InTheMenu {
  StreakScreensTest() {
    Scenes::Load("Streaks");
    Frames(30);
  }
  static std::string TextOf(std::string_view path) {
    const SceneObject* part = ButtonCalled("streak-button")->object;
    for (size_t at = 0; at <= path.size(); at = path.find('/', at) + 1) {
      part = part->Child(path.substr(at, path.find('/', at) - at));
      // The break is needed: npos + 1 wraps to 0 and would start the path again.
      // "Progress/Bar/Label" is cut at 0, 9 and 13.
      if (path.find('/', at) == std::string_view::npos) break;
    }
    return part->Get<Text>()->text;
  }
};

TEST_F(StreakScreensTest, ShowWhatALevelHasChanged) {
  EXPECT_EQ(TextOf("Progress/Bar/Label"), "0/3");
  const auto opacity = [] { return ButtonCalled("streak-button")->object->Child("Slider")->Get<CanvasGroup>()->alpha; };
  float most = opacity();
  EXPECT_EQ(most, 0);
  Click("Win");
  // Looks at the slider after each frame, since it has faded out again by the end.
  for (int i = 0; i < 300; ++i, most = std::max(most, opacity())) Application::Frame();
  EXPECT_EQ(most, 1) << "the slider shows itself";
  EXPECT_EQ(opacity(), 0);
  EXPECT_EQ(TextOf("Progress/Bar/Label"), "1/3");
  EXPECT_EQ(TextOf("Progress/Score"), "x2");
  const SceneObject& slider = *ButtonCalled("streak-button")->object->Child("Slider");
  const SceneObject &slots = *slider.Child("Slots"), &window = *slider.Child("Indicator"), &lit = *window.Child("Lit");
  // After one win the window stands over the second slot. The lit row is its child, yet must stay
  // in line with the fixed slots while the window moves.
  EXPECT_NEAR(window.Position().x, slots.Children()[1]->Position().x, 1e-3f);
  for (size_t i = 0; i < slots.Children().size(); ++i)
    EXPECT_NEAR(lit.Children()[i]->Position().x, slots.Children()[i]->Position().x, 1e-3f)
        << "the lit row lies over it";
  Click("Win");
  Frames(300);
  // The second win adds 2 to the 1, which fills the tier of 3, so the label starts on the next
  // one.
  EXPECT_EQ(TextOf("Progress/Bar/Label"), "0/10");
  Click("Lose");
  Frames(300);
  EXPECT_EQ(TextOf("Progress/Bar/Label"), "0/10");
  EXPECT_EQ(TextOf("Progress/Score"), "x1");
}

TEST_F(StreakScreensTest, ThePopupLeadsToItsExplanation) {
  Click("streak-button");
  Frames(40);
  Click("Info");
  Frames(40);
  Click("Close");
  Frames(40);
  Click("Close");
  Frames(40);
  EXPECT_FALSE(ButtonCalled("Info"));
}

}  // namespace
}  // namespace Talvero::Commons::Events
