// The ball event: from the way in over its waves to the way home, also when the game is killed on the way.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/application.h"
#include "engine/data/json.h"
#include "gameplay/Runtime/Plinko/plinko-scope.h"
#include "gameplay/Runtime/Plinko/plinko-waves.h"
#include "tests/event-table.h"
#include "tests/killed-games.h"
#include "tests/own-data.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using namespace Events;
using testing::ElementsAre;
using testing::Pair;

// Ends each test's setup with a running headless game, so the helpers can ask for its services
// with The<> from the first line of a test. The event and its configuration are members because
// the game is given the event's bare address and goes on using it after Enter has returned.
struct PlinkoTest : testing::Test, OwnData {
  PlinkoTest() { Application::StartHeadless(); }

  // As the event's page does.
  void Enter(int balls, int wave = 5) {
    // Update takes a change, not a new balance, so this may be negative: from 25 balls to 3 it is
    // -22. Nothing is sent when the balance fits already.
    if (const int missing = balls - Amount("balls")) Balances().Update("balls", missing);
    configuration->LayoutId = "dozovuvi-board";
    configuration->InitialBallCount = wave;
    const auto price = std::make_shared<CurrencyCost>();
    price->ResourceId = "balls";
    event.Configuration = configuration;
    event.EntryCosts.Costs = {price};
    const auto instance = std::make_shared<ActivePlayerEvent>();
    instance->Id = {"dozovuvi", "today"};
    // The start is a task that goes on from frame to frame, so frames are run until it is done.
    // The limit of 200 keeps a start that hangs from hanging the test.
    const Task<> start = The<PlinkoEventStarter>().StartEventAsync({instance, &event}, {});
    for (int i = 0; i < 200 && !start.IsDone(); ++i) Application::Frame();
    start.Result();
    Frames(5);
  }

  static PlayerResourceHandler& Balances() { return The<PlayerResourceHandler>(); }
  static int Amount(std::string_view resource) { return Balances().GetAdjustedResourceAmount(resource); }
  static void Launch() {
    The<PlinkoBallLauncher>().LaunchLoadedBalls();
    Frames(1);
  }
  static void FinishWave() {
    // Launching is possible again once the wave is over, which makes it the sign to wait for.
    // After 6000 frames the assertion fails, but it leaves this helper alone, and the test that
    // called it goes on.
    for (int i = 0; i < 6000 && !The<PlinkoBallLauncher>().CanLaunch(); ++i) Application::Frame();
    ASSERT_TRUE(The<PlinkoBallLauncher>().CanLaunch());
    Frames(2);
  }
  static size_t Loaded() { return The<PlinkoLoadedBallsContext>().LoadedBalls.size(); }
  // False means that there is no such button, which the caller has to check. The frames afterwards
  // give whatever the click opens time to appear.
  static bool Click(std::string_view name) {
    const Ref<Button> button = ButtonCalled(name);
    if (!button) return false;
    button->Click();
    Frames(40);
    return true;
  }
  // Without an id the first bumper of that size will do. Tests look a bumper up again after each
  // Enter instead of keeping the one of the former visit.
  static PlinkoBumper& BumperOf(BumperSize size, std::string_view id = {}) {
    for (const Ref<PlinkoBumper>& bumper : FindAll<PlinkoBumper>())
      if (bumper->bumperSize == size && (id.empty() || bumper->Id == id)) return *bumper;
    throw std::runtime_error("no such bumper");
  }
  // As a ball does.
  static void Hit(PlinkoBumper& bumper, int times) {
    // The hits are lowered before the event is raised, so that whoever hears of the hit reads the
    // new number. Both numbers are read afresh in each round, since the hit that uses a bumper up
    // gives it new ones.
    for (; times > 0; --times) {
      bumper.bumper->SetHits(bumper.Hp() - 1, bumper.MaxHp());
      bumper.bumper->hit.Raise(bumper.Hp());
    }
  }

  const std::shared_ptr<PlinkoEventConfiguration> configuration = std::make_shared<PlinkoEventConfiguration>();
  Event event;
};

TEST_F(PlinkoTest, LoadsAsManyBallsAsThePlayerHasButNoMoreThanAWave) {
  struct Case {
    int owned, wave;
    size_t loaded;
  };
  // In turn: fewer balls than a wave, none at all, where a full wave is still loaded to be looked
  // at, more than a wave, and a wave of 0, for which 5 are taken.
  for (const auto& [owned, wave, loaded] : {Case{3, 10, 3}, Case{0, 10, 10}, Case{25, 10, 10}, Case{25, 0, 5}}) {
    Enter(owned, wave);
    EXPECT_EQ(Loaded(), loaded) << owned << " balls, " << wave << " a wave";
  }
}

// With 7 balls and waves of 5, the launch leaves 2, and these are what the next wave is loaded
// with.
TEST_F(PlinkoTest, AWaveIsPaidOnceAndCostsItsBalls) {
  Enter(7);
  const int gold = Amount("gold"), gems = Amount("gems");
  Launch();
  EXPECT_EQ(Amount("balls"), 2) << "paid before the first one flies";
  EXPECT_FALSE(ButtonCalled("Pause"));
  FinishWave();
  // Indexing the map gives 0 for a resource that wasn't won, so the comparisons below also hold
  // for a wave that brought gold alone.
  std::map<std::string, int> brought;
  for (const ResourceAmount& reward : The<PlinkoResourceAccumulator>().Consumed())
    brought[reward.ResourceId] = reward.Amount;
  EXPECT_EQ(Amount("gold") - gold, brought["gold"]);
  EXPECT_EQ(Amount("gems") - gems, brought["gems"]);
  // Without this a wave that brought nothing would pass, as 0 equals 0 twice.
  EXPECT_GT(brought["gold"] + brought["gems"], 0);
  EXPECT_EQ(Loaded(), 2u);
  EXPECT_TRUE(ButtonCalled("Pause"));
}

TEST_F(PlinkoTest, AGainPopsUpBesideItsCounter) {
  Enter(5);
  const auto texts = [] {
    std::vector<std::string> shown;
    for (const Ref<UI::PopText>& text : FindAll<UI::PopText>()) shown.push_back(text->textField->text);
    return shown;
  };
  auto& counters = The<PrizeCountersPresenter>();
  counters.Collect({"gold", 50}, {0, 0});
  Frames(75);
  EXPECT_THAT(texts(), testing::IsEmpty()) << "a new counter says it all";
  counters.Collect({"gold", 20}, {0, 0});
  // Both gains come before another frame runs, so they are shown as one text, 20 + 70 = 90.
  counters.Collect({"gold", 70}, {0, 0});
  Frames(75);
  EXPECT_THAT(texts(), testing::ElementsAre("90"));
}

TEST_F(PlinkoTest, ABallThatTouchesTwoSlotsCountsOnce) {
  Enter(5);
  Launch();
  Frames(80);
  // A reference to the game's own list, so its size follows each ball that leaves.
  auto& balls = The<ActivePlinkoBalls>().Balls;
  ASSERT_EQ(balls.size(), 5u);
  // Adds up the amounts of all resources, not just gold, in both lists. Consuming moves rewards
  // from one list to the other, and the sum must not change by that.
  const auto gold = [] {
    int all = 0;
    for (const auto* list :
         {&The<PlinkoResourceAccumulator>().Accumulated(), &The<PlinkoResourceAccumulator>().Consumed()})
      for (const ResourceAmount& reward : *list) all += reward.Amount;
    return all;
  };
  const int before = gold();
  Collider& collider = *balls[0]->object->Get<CircleCollider>();
  // The same collider is reported in slot 0 and then in slot 1 with no frame between. The first
  // message has to take the ball out of the list, so that the second finds nobody to pay: the sum
  // grows by 70 once, and five balls become four.
  for (const int slot : {0, 1}) MessageBus<PlinkoSlotTriggerContext>::SendMessage({&collider, slot});
  EXPECT_EQ(gold(), before + 70);
  EXPECT_EQ(balls.size(), 4u);
  // One that is lost brings nothing, and the last one ends the wave.
  while (!balls.empty()) MessageBus<PlinkoBallKillContext>::SendMessage({balls.back()});
  // The loop above ends only because each kill message removes its ball from the list. With the
  // last one gone, the rewards have to be on their way to the player.
  EXPECT_TRUE(The<PlinkoRewardConsumer>().IsConsuming());
  FinishWave();
  EXPECT_EQ(gold(), before + 70);
}

TEST_F(PlinkoTest, ABallThatGotOutDoesntKeepItsWaveWaiting) {
  Enter(2, 1);
  Launch();
  Frames(20);
  // Far beside the board, where no slot can catch it. The wave must end all the same, with nothing
  // won and the second of the two balls loaded.
  The<ActivePlinkoBalls>().Balls.at(0)->ballBody->SetPosition({30, 8});
  FinishWave();
  EXPECT_THAT(The<PlinkoResourceAccumulator>().Consumed(), ElementsAre());
  EXPECT_EQ(Loaded(), 1u);
}

TEST_F(PlinkoTest, WhatIsWonIsToldWithAllThatTheVisitHasBrought) {
  Enter(5);
  PlinkoResourceAccumulator& won = The<PlinkoResourceAccumulator>();
  std::vector<std::pair<int, int>> heard;
  // Hearers get the sum of the whole visit and what was just added. Consume doesn't reset that
  // sum, so 15 after the first 30 is told as 45, while GetCurrent counts from the last Consume: 15
  // + 5 = 20.
  won.ResourceUpdated.Add(won, [&](const std::string&, int all, int added) { heard.push_back({all, added}); });
  won.Update({"gold", 30});
  won.Consume();
  won.Update({"gold", 15});
  won.Update({"gold", 5});
  EXPECT_THAT(heard, ElementsAre(Pair(30, 30), Pair(45, 15), Pair(50, 5)));
  EXPECT_EQ(won.GetCurrent("gold"), 20);
}

TEST_F(PlinkoTest, CountersOfAllPrizesFitOnTheScreen) {
  Enter(5);
  const auto collect = [](const std::string& prize) { The<PrizeCountersPresenter>().Collect({prize, 1}, {0, 5}); };
  for (const char* prize : {"gold", "gems", "hero_keys", "talent_keys", "event_pass"}) collect(prize);
  // With the five above these make twelve counters, all of which have to find room together.
  for (const std::string hero : {"watermelon", "carrot", "coconut", "blowfish", "bamboo", "pomegranate", "bun"})
    collect(hero + "_blueprint");
  Frames(2);
  const Rect& counters = *The<PrizeCountersPresenter>().view->object->Get<Rect>();
  const Rect& screen = *counters.object->Parent()->Get<Rect>();
  // If the counters outgrew their parent, their first corner would no longer have the greater y.
  EXPECT_GT(counters.Corners()[0].y, screen.Corners()[0].y);
  FinishWave();
}

TEST_F(PlinkoTest, ABallOnTheEdgeOfTheBestSlotIsWatched) {
  Enter(1);
  Launch();
  Frames(20);
  // The height of the view before anything happens, to measure the zoom by and to check that it
  // comes back.
  const float calm = Camera::Main()->halfHeight;
  const PlinkoSlot& slot = *The<PlinkoShapeContext>().Slots.front();
  Body& ball = *The<ActivePlinkoBalls>().Balls.at(0)->ballBody;
  // Half a unit inside the slot's edge and 2.4 above it: with a slot 4 wide that is 1.5 beside its
  // centre. The ball is stopped as well, so that its former flight doesn't carry it away from
  // there.
  ball.SetPosition(Flat(slot.object->Position()) + Vec2(slot.trigger->Size().x / 2 - 0.5f, 2.4f));
  ball.SetVelocity({0, 0});
  Frames(12);
  EXPECT_LT(Time::Scale(), 0.5f);
  EXPECT_LT(Camera::Main()->halfHeight, 0.9f * calm);
  FinishWave();
  // Slow motion and zoom belong to the moment. If either outlived the wave, the rest of the game
  // would run slowly or too close.
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_NEAR(Camera::Main()->halfHeight, calm, 1e-3f);
}

TEST_F(PlinkoTest, LargeBumpersKeepTheirCracksAndThenHoldTheNextPrize) {
  Enter(50);
  PlinkoBumper& bumper = BumperOf(BumperSize::Large, "left");
  const int hp = bumper.MaxHp(), keys = Amount("hero_keys");
  // A whole number of hits. The 0.75 below is met because a quarter of the hits can be taken
  // exactly: 10 of 40 leave 30.
  Hit(bumper, hp / 4);
  EXPECT_NEAR(bumper.progressImage->fillAmount, 0.75f, 1e-4f);
  // What hasn't been stored at the end of a wave is as it was.
  Enter(50);
  EXPECT_EQ(BumperOf(BumperSize::Large, "left").Hp(), hp);
  Hit(BumperOf(BumperSize::Large, "left"), hp / 4);
  // This time the wave is played to its end, which is what stores the cracks.
  Launch();
  FinishWave();
  const int left = BumperOf(BumperSize::Large, "left").Hp();
  // At most, not exactly, because the balls of the wave may have hit the bumper too.
  EXPECT_LE(left, hp - hp / 4);
  Enter(50);
  EXPECT_EQ(BumperOf(BumperSize::Large, "left").Hp(), left);

  PlinkoBumper& last = BumperOf(BumperSize::Large, "left");
  // Just as many hits as are left, so the last one wins the prize and the bumper starts again with
  // the next prize and more hits.
  Hit(last, left);
  EXPECT_THAT(The<PlinkoResourceAccumulator>().Accumulated(), ElementsAre(ResourceAmount{"hero_keys", 1}));
  EXPECT_EQ(last.amount->text, "30") << "the next prize";
  EXPECT_GT(last.MaxHp(), hp);
  EXPECT_EQ(last.Hp(), last.MaxHp());
  EXPECT_EQ(Amount("hero_keys"), keys) << "not before the wave has ended";
  // Out of the way of the balls, so that the wave can't add hits to it and exactly one key is due.
  // The end of the wave has to bring it back.
  last.object->SetActive(false);
  Launch();
  FinishWave();
  EXPECT_EQ(Amount("hero_keys"), keys + 1);
  EXPECT_TRUE(last.object->ActiveSelf());
}

TEST_F(PlinkoTest, ABumperWithKeptCracksStandsOneHitAtLeast) {
  Enter(5);
  // Nearly used up: of 40 hits, for example, 0.4 would be left. Rounded down to 0 the bumper would
  // stand there with nothing to hit, so 1 is the least.
  The<PlinkoEventProgress>().FindBumper("left")->Progress = 0.99f;
  PlinkoBumper& bumper = BumperOf(BumperSize::Large, "left");
  EXPECT_TRUE(The<PlinkoBumperController>().TrySetBumperHp(bumper));
  EXPECT_EQ(bumper.Hp(), 1);
}

TEST_F(PlinkoTest, WhoHasNoBallsIsOfferedSomeOrHasFinished) {
  Enter(0);
  EXPECT_EQ(Loaded(), 5u) << "to be looked at";
  // The balls on show aren't owned, so the launch must neither fly them nor take the balance below
  // 0.
  Launch();
  Frames(40);
  EXPECT_EQ(Amount("balls"), 0);
  EXPECT_TRUE(The<ActivePlinkoBalls>().Balls.empty());
  ASSERT_TRUE(Click("Back"));
  EXPECT_FALSE(ButtonCalled("Resume"));
  ASSERT_TRUE(Click("Home"));
  Frames(120);
  EXPECT_TRUE(ButtonCalled("Play")) << "the menu";
}

TEST_F(PlinkoTest, BallsThatCameMeanwhileAreLoaded) {
  Enter(5);
  // Nothing is loaded now, yet 5 - 3 = 2 balls are owned. The launch has to load these two itself
  // and to pay for them.
  The<PlinkoLoadedBallsContext>().LoadedBalls.clear();
  Balances().Update("balls", -3);
  Launch();
  EXPECT_EQ(Amount("balls"), 0);
  Frames(60);
  EXPECT_EQ(The<ActivePlinkoBalls>().Balls.size(), 2u);
}

TEST_F(PlinkoTest, AnalyticsHearOfEachWave) {
  Scenes::Load("Start");
  Frames(30);
  Enter(8);
  for (int wave = 0; wave < 2; ++wave) {
    Launch();
    FinishWave();
  }
  std::vector<std::string> events;
  std::ifstream log(folder / "analytics.jsonl");
  for (std::string text; std::getline(log, text);) {
    const Json entry = Json::Parse(text);
    std::string event = entry["event"].AsText();
    if (!event.starts_with("plinko_")) continue;
    // Parameters are added in the order of the log, so "plinko_shoot 2 8" is the wave followed by
    // the balls spent.
    for (const Json::Member& one : entry["parameters"].AsObject())
      if (one.name == "current_wave" || one.name == "balls_spent") event += " " + one.value.AsText();
    events.push_back(event);
  }
  // Eight balls make a wave of 5 and one of 3. The balls spent are summed up over the visit, 5 and
  // then 8, and a resolved wave already names the number of the next one.
  EXPECT_THAT(events, ElementsAre("plinko_started", "plinko_shoot 1 5", "plinko_resolve 2", "plinko_shoot 2 8",
                                  "plinko_resolve 3"));
  EXPECT_EQ(UnsoundEvents(folder), "");
}

TEST_F(PlinkoTest, ThePageShowsWhatCanBeWon) {
  Enter(5);
  const auto instance = std::make_shared<ActivePlayerEvent>();
  instance->Id = {"dozovuvi", "today"};
  // Asked after Enter, which is what puts the configuration into the event that the rewards are
  // read from.
  const EventRewardInfo info = The<GenericRewardInfoProvider>().GetRewardInfo({instance, &event});
  std::vector<std::string> shown;
  for (const ResourceReward& reward : info.Rewards.ResourceRewards) shown.push_back(reward.ResourceId);
  EXPECT_THAT(shown, ElementsAre("gold", "hero_keys", "talent_keys"));
  EXPECT_FALSE(info.ShowAmounts);
}

// At any moment of three waves. What was paid for is either on its way, and lost with its prizes, or has been paid out.
struct KilledWaveDeathTest : PlinkoTest, testing::WithParamInterface<int> {};

TEST_P(KilledWaveDeathTest, IsPaidOnceOrNotAtAll) {
  Enter(20);
  // Gold and gems as one number. It serves just to see whether anything was added, so the weight
  // of a gem doesn't matter.
  const auto owned = [] { return Amount("gold") + 1000 * Amount("gems"); };
  const int before = owned();
  // Closed before the fork, so that the child doesn't inherit a running game. Parent and child
  // each start their own on the same data.
  Application::Close();
  const pid_t player = fork();
  ASSERT_GE(player, 0);
  if (player == 0) {
    Application::StartHeadless();
    Enter(20);
    // Set after the event was entered, so that the files counted are those that the waves write,
    // not those of the start.
    KillAfterFiles(GetParam());
    for (int wave = 0; wave < 3; ++wave) {
      Launch();
      FinishWave();
    }
    // Leaves the child at once, without going on with the other tests or running the parent's
    // clean-up a second time.
    _exit(0);
  }
  int status = 0;
  // The child has to be gone before the parent opens the same data.
  waitpid(player, &status, 0);
  Application::StartHeadless();
  const int spent = 20 - Amount("balls");
  // Balls are paid for by the wave, so a kill may leave 0, 5, 10 or 15 spent, but no part of a
  // wave.
  EXPECT_EQ(spent % 5, 0);
  const bool hasPaid = owned() > before;
  EXPECT_EQ(hasPaid, !The<EventProgressRepository<PlinkoEventProgress>>().GetAll().empty())
      << "prizes and cracks are stored together";
  // A wave that was paid for may have brought nothing, but prizes without any balls spent would be
  // a gift.
  EXPECT_TRUE(spent > 0 || !hasPaid);
}
INSTANTIATE_TEST_SUITE_P(Files, KilledWaveDeathTest, testing::Values(1, 2, 3, 4, 6, 9));

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
