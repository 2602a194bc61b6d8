// What quests count, when they start over, and what they pay: once.
#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Quests/login-quests.h"
#include "game-commons/Runtime/Quests/timed-quests.h"

#include <gmock/gmock.h>

#include <random>

#include "commons/Runtime/Json/json-bindings.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"
#include "tests/collection.h"
#include "tests/errors.h"
#include "tests/hand-clock.h"
#include "tests/own-data.h"

namespace Talvero::Ottrel::Commons {
namespace {

using namespace Talvero::Commons;
using namespace std::chrono_literals;
using std::chrono::days;
using testing::ElementsAre;
using testing::IsEmpty;
using enum QuestRewardState;

// Runs the quest controllers on small settings written out here, with a clock that is moved by
// hand and files in a folder of the test's own. Progress goes in through the bus, and the
// controllers are asked what became of it. Open stands for a restart: it builds the controllers
// anew, so whatever is still known afterwards was read from the files.
struct QuestsTest : testing::Test, OwnData {
  QuestsTest() {
    // Days begin at six in the morning, so 1:00 on May 2nd still belongs to May 1st.
    time->ResetTimeAfterMidnight = 6h;
    // Both daily tasks together bring 10 + 15 = 25 trophies. Either one opens the first chest at
    // 10, but only both reach the second at 20. Tomatoes are in both sets, to show that one
    // message counts in each.
    timed->TimedQuests = {
        {.Id = "daily",
         .Duration = {24h},
         .TimedQuests =
             {{10,
               {.Type = QuestType::KillTomatoes, .Description = "Beat {0}", .DescriptionIsFormat = true, .Target = 12}},
              {15, {.Type = QuestType::OpenGacha, .Description = "Open a pack {0}", .Target = 1}}},
         .RewardTiers = {{.RequiredTrophies = 10, .ResourceRewards = {ResourceReward("gold", 1)}},
                         {.RequiredTrophies = 20, .ResourceRewards = {ResourceReward("gold", 2)}}}},
        {.Id = "weekly",
         .Duration = {7 * 24h},
         .TimedQuests = {{5, {.Type = QuestType::KillTomatoes, .Target = 100}}},
         .RewardTiers = {{.RequiredTrophies = 5}}}};
    // The braces hold a count and a value: seven equal gifts in the calendar that can start over,
    // two in the one that can't.
    calendars->Configurations = {
        {.Id = "week", .Rewards = {7, LoginQuestReward{{ResourceReward("gold", 1)}, {}}}, .CanReset = true},
        {.Id = "once", .Rewards = {2, LoginQuestReward{{ResourceReward("gems", 1)}, {}}}}};
    // The number before a reward is the last step it is paid for: steps 1 and 2 bring gold, step 3
    // brings gems.
    achievements->Achievements = {{.Type = QuestType::KillBosses,
                                   .DescriptionFormat = "Beat {0} bosses",
                                   .Targets = {10, 50, 1000},
                                   .Rewards = {{2, ResourceReward("gold", 5)}, {3, ResourceReward("gems", 5)}}},
                                  {.Type = QuestType::Login,
                                   .DescriptionFormat = "Come on {0} days",
                                   .Targets = {2},
                                   .Rewards = {{1, ResourceReward("gems", 1)}}}};
    Open();
  }
  // The game is disposed of while the settings, the clock and the folder still exist.
  ~QuestsTest() override { game->Dispose(); }

  void Open() {
    // Writes that are already due reach the disk, as the next game reads them from there. Progress
    // that a controller has only counted and not yet handed over is lost, as in a game that is
    // killed.
    Files::WriteDue();
    // There is no game yet when the constructor calls this.
    if (game) game->Dispose();
    game = Scope::Build(nullptr, [this](Builder& builder) {
      JsonBindings::Configure(builder);
      builder.RegisterInstance(clock);
      // The game shares these objects with the test, so a setting that is changed later needs no
      // new registration.
      for (const Instance& each : std::vector<Instance>{time, timed, calendars, achievements})
        builder.RegisterInstance(each);
      builder.Register<ScheduleProvider>();
      builder.Register<News>();
      builder.Register<QuestMessageBus>();
      builder.Register<TimedQuestsController>();
      builder.Register<LoginQuestsController>();
      builder.Register<AchievementController>();
      builder.Register<TimedQuestsProgressRepository>().With(folder);
      builder.Register<LoginQuestsProgressRepository>().With(folder);
      builder.Register<AchievementProgressRepository>().With(folder);
    });
  }
  template <class T>
  T& The() {
    // The reference belongs to the current game. Open disposes of that one, so it has to be asked
    // for again afterwards.
    return *game->Get<T>();
  }
  void Do(QuestType type, int amount = 1) { The<QuestMessageBus>().SendProgress(type, amount); }
  std::string Stored(std::string_view records) const {
    // Without this the file could still be older than what the controllers have stored. A missing
    // file reads as an empty text.
    Files::WriteDue();
    return Files::Read(folder / fmt::format("{}_Store.json", records)).value_or("");
  }

  // Stays the handle by which time is moved, even when the clock below is replaced by one that
  // wraps it.
  const std::shared_ptr<HandClock> hand = std::make_shared<HandClock>(MakeDate(2026, 5, 1, 12h));
  // Handed over in Open, so another clock takes effect only with the next game.
  Instance clock = hand;
  const std::shared_ptr<TimeSettings> time = std::make_shared<TimeSettings>();
  const std::shared_ptr<TimedQuestSettings> timed = std::make_shared<TimedQuestSettings>();
  const std::shared_ptr<LoginQuestsSettings> calendars = std::make_shared<LoginQuestsSettings>();
  const std::shared_ptr<AchievementSettings> achievements = std::make_shared<AchievementSettings>();
  std::shared_ptr<Scope> game;
};

// --- tasks and chests

struct TimedQuestsTest : QuestsTest {
  TimedQuestsController& Quests() { return The<TimedQuestsController>(); }
  std::vector<std::string> Tasks(std::string_view set = "daily") {
    std::vector<std::string> all;
    for (const auto& task : Quests().GetProgress(set))
      all.push_back(fmt::format("{}: {}/{} {}", task.Description, task.CurrentProgress, task.RequiredProgress,
                                NameOf(task.State)));
    return all;
  }
};

TEST_F(TimedQuestsTest, TasksCountUpToTheirTargetInEverySet) {
  Do(QuestType::KillTomatoes, 5);
  // The second description keeps its {0}, because it isn't marked as a format.
  EXPECT_THAT(Tasks(), ElementsAre("Beat 12: 5/12 InProgress", "Open a pack {0}: 0/1 InProgress"));
  EXPECT_FALSE(Quests().AreQuestsActionable());
  Do(QuestType::KillTomatoes, 10);
  Do(QuestType::TakeDamage, 10);  // no quest counts that
  // 5 + 10 makes 15. The daily task stops at its target of 12, while the weekly one goes on to 15
  // of 100.
  EXPECT_THAT(Tasks(), ElementsAre("Beat 12: 12/12 Claimable", "Open a pack {0}: 0/1 InProgress"));
  EXPECT_THAT(Tasks("weekly"), ElementsAre(": 15/100 InProgress"));
  EXPECT_TRUE(Quests().AreQuestsActionable("daily"));
  EXPECT_FALSE(Quests().AreQuestsActionable("weekly"));
  // Asking about an unknown set is allowed and gives false; claiming from one throws.
  EXPECT_FALSE(Quests().AreQuestsActionable("monthly"));

  Quests().ClaimQuestProgress("daily", QuestType::KillTomatoes);
  Do(QuestType::KillTomatoes, 20);
  EXPECT_THAT(Tasks(), ElementsAre("Beat 12: 12/12 Claimed", "Open a pack {0}: 0/1 InProgress"));
}

TEST_F(TimedQuestsTest, TrophiesOpenEachChestOnce) {
  // This is no mere look: each call claims the chests that are ready, and so changes what the next
  // call returns.
  const auto gold = [this] {
    std::vector<int> amounts;
    for (const auto& tier : Quests().ClaimRewards("daily")) amounts.push_back(tier.ResourceRewards[0].Amount);
    return amounts;
  };
  EXPECT_THAT(gold(), IsEmpty());
  // One pack brings 15 trophies, which is past the first chest at 10 and short of the second at
  // 20.
  Do(QuestType::OpenGacha);
  Quests().ClaimQuestProgress("daily", QuestType::OpenGacha);
  EXPECT_THAT(Quests().GetRewardContext("daily").TierStates, ElementsAre(ReadyToClaim, Unclaimed));
  EXPECT_THAT(gold(), ElementsAre(1));
  EXPECT_THAT(Quests().GetRewardContext("daily").TierStates, ElementsAre(Claimed, Unclaimed));
  Do(QuestType::KillTomatoes, 12);
  Quests().ClaimQuestProgress("daily", QuestType::KillTomatoes);
  // The restart shows that both the trophies, 15 + 10 = 25, and the first chest's claim are
  // stored. Otherwise the first chest would pay again.
  Open();
  EXPECT_EQ(Quests().GetRewardContext("daily").CurrentTrophies, 25);
  EXPECT_THAT(gold(), ElementsAre(2));
  EXPECT_THAT(gold(), IsEmpty());
}

TEST_F(TimedQuestsTest, SetsStartOverWhenTheirTimeIsUp) {
  // One minute before the day ends at six.
  hand->now = MakeDate(2026, 5, 2, 5h + 59min);
  EXPECT_EQ(Quests().TimeToComplete("daily"), 1min);
  Do(QuestType::KillTomatoes, 12);
  EXPECT_TRUE(Quests().AreQuestsActionable());
  hand->now += 2min;
  // The finished task is still in the old set, but from the end of its time on it no longer counts
  // as something to claim, even before Refresh.
  EXPECT_FALSE(Quests().AreQuestsActionable()) << "it is too late";
  EXPECT_EQ(Quests().TimeToComplete("daily"), -1min);
  Quests().Refresh();
  EXPECT_THAT(Tasks(), ElementsAre("Beat 12: 0/12 InProgress", "Open a pack {0}: 0/1 InProgress"));
  EXPECT_THAT(Tasks("weekly"), ElementsAre(": 12/100 InProgress"));
  // The new day ends at six the next morning, not 24 hours after the Refresh, so the minute that
  // passed before it is taken off.
  EXPECT_EQ(Quests().TimeToComplete("daily"), 24h - 1min);
}

TEST_F(TimedQuestsTest, NothingIsClaimedThatIsNotDone) {
  // Gives the message of the exception, or "none" if the claim went through. A claim that goes
  // through changes the state, which is why the same one is refused the second time.
  const auto refusal = [this](const char* set, QuestType type) -> std::string {
    try {
      Quests().ClaimQuestProgress(set, type);
    } catch (const std::exception& error) {
      return error.what();
    }
    return "none";
  };
  Do(QuestType::OpenGacha);
  EXPECT_EQ(refusal("daily", QuestType::OpenGacha), "none");
  const std::string controller = "TimedQuestsController: ";
  EXPECT_EQ(refusal("daily", QuestType::OpenGacha),
            controller + "Quest OpenGacha in configuration id daily has already been claimed");
  EXPECT_EQ(refusal("daily", QuestType::KillTomatoes),
            controller + "Quest KillTomatoes in configuration id daily is not claimable");
  EXPECT_EQ(refusal("daily", QuestType::Login),
            controller + "No quest configuration found for type Login in configuration id daily");
  EXPECT_EQ(refusal("monthly", QuestType::Login), controller + "No configuration found for id monthly");
}

TEST_F(TimedQuestsTest, WhatIsCountedIsStoredEveryTenSecondsAndWhenTheGameIsPutAway) {
  const std::string before = Stored("TimedQuestsProgress");
  const auto pass = [this](int seconds) {
    for (int i = 0; i < seconds * 10; ++i) {
      // Sets the frame's length by hand, so ten ticks make a second and no real time has to pass.
      Time::BeginFrame(0.1);
      Quests().Tick();
    }
  };
  pass(1);
  Do(QuestType::KillTomatoes, 3);
  pass(8);
  // Nine seconds have passed by now, and two more lead beyond the tenth.
  EXPECT_EQ(Stored("TimedQuestsProgress"), before);
  pass(2);
  const std::string after = Stored("TimedQuestsProgress");
  EXPECT_NE(after, before);
  Do(QuestType::KillTomatoes, 3);
  // Coming back stores nothing. Only being put away does, and then at once, without waiting for
  // the ten seconds.
  Quests().OnApplicationPause(false);
  EXPECT_EQ(Stored("TimedQuestsProgress"), after);
  Quests().OnApplicationPause(true);
  EXPECT_NE(Stored("TimedQuestsProgress"), after);
}

// --- the calendar

struct LoginQuestsTest : QuestsTest {
  LoginQuestsController& Calendars() { return The<LoginQuestsController>(); }
  void ComeOn(DateTime when) {
    // The clock goes first, because the day is counted when the message arrives.
    hand->now = when;
    Do(QuestType::Login);
  }
  // A letter for each day: claimed, ready or neither.
  std::string Days(std::string_view calendar = "week") {
    std::string text;
    // The state serves as an index, so its values have to stay 0 for neither, 1 for ready and 2
    // for claimed.
    for (const auto& day : Calendars().GetContext(calendar)) text += "-RC"[static_cast<int>(day.State)];
    return text;
  }
};

TEST_F(LoginQuestsTest, EachDayOnWhichThePlayerComesBringsOneGift) {
  EXPECT_FALSE(Calendars().AreRewardsClaimable());
  ComeOn(MakeDate(2026, 5, 1, 12h));
  ComeOn(MakeDate(2026, 5, 1, 23h));
  ComeOn(MakeDate(2026, 5, 2, 1h));  // still the day before
  EXPECT_EQ(Days(), "R------");
  ComeOn(MakeDate(2026, 5, 2, 12h));
  // Three days after the last visit, yet this brings just one gift: missed days are neither made
  // up for nor punished.
  ComeOn(MakeDate(2026, 5, 5, 12h));
  EXPECT_EQ(Days(), "RRR----");
  EXPECT_EQ(Calendars().ClaimRewards("week").size(), 3u);
  EXPECT_EQ(Days(), "CCC----");
  // Nothing is ready any more, and the calendar then throws rather than return an empty list.
  EXPECT_THROW(Calendars().ClaimRewards("week"), std::logic_error);
  Open();
  EXPECT_EQ(Days(), "CCC----");
}

TEST_F(LoginQuestsTest, ACalendarStartsOverTheDayAfterItsLastGift) {
  // Nine visits for seven gifts. The calendar stays full until it is claimed and doesn't start
  // over by itself.
  for (int day = 1; day <= 9; ++day) ComeOn(MakeDate(2026, 5, day, 12h));
  EXPECT_EQ(Days(), "RRRRRRR") << "it waits for the player";
  Calendars().ClaimRewards("week");
  Calendars().ClaimRewards("once");
  Do(QuestType::Login);
  EXPECT_EQ(Days(), "R------") << "the days beyond its last one didn't count, so this one does";
  Calendars().ClaimRewards("week");
  // Gift 1 of the new round was taken on the 9th, so these six days bring gifts 2 to 7, the last
  // one on the 15th.
  for (int day = 10; day <= 15; ++day) {
    ComeOn(MakeDate(2026, 5, day, 12h));
    Calendars().ClaimRewards("week");
  }
  Do(QuestType::Login);
  EXPECT_EQ(Days(), "CCCCCCC") << "not on the same day";
  // A new day is enough for the new round to show its first gift; no login is sent after this. The
  // other calendar can't start over and stays claimed.
  hand->now += days(1);
  Open();
  EXPECT_EQ(Days(), "R------");
  EXPECT_EQ(Days("once"), "CC");
}

// A player who sets his clock as he likes gets no day twice. If he is to wait for the next one, then for a day at most.
TEST_F(LoginQuestsTest, ClocksThatAreSetNeitherRepeatNorLockAnything) {
  constexpr TimeSpan zone = 9h, day = days(1), month = days(30);
  // A fixed seed, so a failure comes back in the next run.
  std::minstd_rand chance(1);
  // A restart with a new clock around the same hand, followed by a login. It returns how many
  // gifts that brought, and asks first, since claiming nothing throws.
  const auto restart = [this] {
    clock = std::make_shared<SteadyClock>(hand);
    Open();
    Do(QuestType::Login);
    int gifts = 0;
    if (Calendars().AreRewardsClaimable("week")) gifts = static_cast<int>(Calendars().ClaimRewards("week").size());
    return gifts;
  };
  const auto today = [this] { return The<ScheduleProvider>().GetPeriodsElapsed(days(1)); };
  int gifts = restart();
  const int first = today();
  for (int i = 0; i < 60; ++i) {
    const TimeSpan step = std::array{zone, day, month}[chance() % 3];
    hand->now += chance() % 2 ? step : -step;
    gifts += restart();
    // One gift for the first day and at most one for each day that the schedule has moved on
    // since: while today() is still first, the limit is 1.
    ASSERT_LE(gifts, today() - first + 1);
    const TimeSpan left = The<TimedQuestsController>().TimeToComplete("daily");
    // A set may neither be overdue after a restart nor last longer than its one day, wherever the
    // clock was set.
    ASSERT_TRUE(left > 0s && left <= day) << ToText(left);
    if (i % 5) continue;
    int next = 0;
    // After a clock was set back, the first of these days may bring nothing, but by the second one
    // a gift has to come.
    for (int passed = 0; passed < 2; ++passed) {  // as time goes on by itself
      hand->now += day;
      next += restart();
    }
    ASSERT_GE(next, 1);
    // These gifts count towards the limit too, as the schedule has moved on with them.
    gifts += next;
  }
}

// --- achievements

struct AchievementsTest : QuestsTest {
  AchievementController& Deeds() { return The<AchievementController>(); }
  std::string Bosses() {
    const AchievementContext deed = Deeds().GetAchievement(QuestType::KillBosses);
    return fmt::format("{}: {}/{} {}, {} {}", deed.Description, deed.CurrentProgress, deed.RequiredProgress,
                       NameOf(deed.State), deed.Reward.Amount, deed.Reward.ResourceId);
  }
  std::string Claim() {
    const auto won = Deeds().ClaimAchievementReward(QuestType::KillBosses);
    return won ? won->ResourceId : "nothing";
  }
};

TEST_F(AchievementsTest, StepsAreClaimedOneAfterTheOther) {
  EXPECT_EQ(Bosses(), "Beat 10 bosses: 0/10 InProgress, 5 gold");
  EXPECT_EQ(Claim(), "nothing");
  // 60 is past both 10 and 50, but a claim pays one step only, so it takes two.
  Do(QuestType::KillBosses, 60);
  EXPECT_TRUE(Deeds().IsAnyAchievementClaimable());
  EXPECT_EQ(Claim(), "gold");
  EXPECT_EQ(Bosses(), "Beat 50 bosses: 50/50 Claimable, 5 gold");
  EXPECT_EQ(Claim(), "gold");
  // The progress shown is cut at the current target, 50 of 50 before, while the full 60 is kept
  // for the next step.
  EXPECT_EQ(Bosses(), "Beat 1,000 bosses: 60/1000 InProgress, 5 gems");
  EXPECT_EQ(Claim(), "nothing") << "it isn't reached";
  // 60 and the largest int don't fit into an int together, so the count has to stop at a limit
  // instead of turning negative.
  Do(QuestType::KillBosses, std::numeric_limits<int>::max());
  Open();
  EXPECT_FALSE(Deeds().IsAnyAchievementClaimable()) << "it was killed before it stored that";
  Do(QuestType::KillBosses, std::numeric_limits<int>::max());
  EXPECT_EQ(Claim(), "gems");
  EXPECT_EQ(Bosses(), "Beat 1,000 bosses: 1000/1000 Claimed, 5 gems");
  EXPECT_EQ(Claim(), "nothing");
  // One error for each of the three claims that brought nothing: before the first step, at 60 of
  // 1000 and after the last one.
  EXPECT_EQ(TakeErrors(), 3);
}

TEST_F(AchievementsTest, ADayCountsOnce) {
  const auto come = [this] {
    Do(QuestType::Login);
    return Deeds().IsAnyAchievementClaimable();
  };
  EXPECT_FALSE(come());
  EXPECT_FALSE(come());
  // It is noon on the hand clock, so this is still the same day whether days begin at six or at
  // midnight.
  time->ResetTimeAfterMidnight = 0h;
  EXPECT_FALSE(come()) << "also when an update lets days begin earlier";
  hand->now += days(1);
  EXPECT_TRUE(come());
}

// --- what quests hear of

struct QuestFeedsTest : testing::Test, Collection {
  QuestFeedsTest() {
    // Writes down what goes over the bus, in the order it is sent, which the tests below rely on.
    root->Get<QuestMessageBus>()->Progress.Add(*root->Get<News>(), [this](QuestType type, int amount) {
      heard.push_back(fmt::format("{} {}", NameOf(type), amount));
    });
  }
  // Empties the list as it returns it, so a check sees only what came since the last one.
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
};

TEST_F(QuestFeedsTest, WhatThePlayerSpendsCounts) {
  for (const char* resource : {"gems", "gold", "energy"}) Give(resource, 50);
  EXPECT_THAT(Heard(), IsEmpty());
  Give("gems", -30);
  Give("gold", -7);
  Give("energy", -5);
  // Spending is reported as a positive amount, gains aren't reported, and neither is energy that
  // is used up.
  EXPECT_THAT(Heard(), ElementsAre("UseGems 30", "UseGold 7"));
}

TEST_F(QuestFeedsTest, PurchasesCountForWhatTheyBring) {
  ShopItemConfig pack{.Cost = std::make_shared<RealMoneyCost>(),
                      .ResourceRewards = {ResourceReward("energy", 5), ResourceReward("balls", 5)}};
  const auto buy = [&] {
    for (const auto& listener : root->GetAll<Metagame::IPurchaseCompletedListener>())
      listener->OnPurchaseCompleted(pack, {});
  };
  buy();
  // Five balls and five energy count as 1 each: it is the purchase that counts, not the amount in
  // it.
  EXPECT_THAT(Heard(), ElementsAre("GetDozovuviBalls 1", "BuyEnergy 1", "BuyInShop 1"));
  // The same listeners hear of this purchase, but it is paid in a currency of the game and brings
  // only gold, so no quest moves.
  pack = {.Cost = std::make_shared<CurrencyCost>(), .ResourceRewards = {ResourceReward("gold", 5)}};
  buy();
  EXPECT_THAT(Heard(), IsEmpty());
}

// --- what is authored

TEST(QuestDocumentsTest, CanAllBePlayed) {
  const auto timed = ReadConfig<TimedQuestSettings>("TimedQuestSettings");
  for (const auto& set : timed->TimedQuests) {
    // A task is claimed by its set and type alone, so a second one of the same type couldn't be
    // told apart.
    std::set<QuestType> types;
    int trophies = 0;
    for (const auto& task : set.TimedQuests) {
      EXPECT_TRUE(types.insert(task.Quest.Type).second) << set.Id << " has " << NameOf(task.Quest.Type) << " twice";
      EXPECT_GT(task.Quest.Target, 0);
      trophies += task.RewardedTrophies;
    }
    int before = 0;
    // The exchange returns the previous tier's trophies and keeps this one's for the next round:
    // 10 and 20 are checked as 10 > 0 and 20 > 10. So tiers have to rise, and the first must be
    // above zero.
    for (const auto& tier : set.RewardTiers)
      EXPECT_GT(tier.RequiredTrophies, std::exchange(before, tier.RequiredTrophies));
    // By now this is the last tier, which the trophies of all tasks together have to reach. A set
    // without tiers fails here as well, with 0.
    EXPECT_TRUE(before > 0 && before <= trophies) << "the last chest of " << set.Id << " can't be opened";
  }
  const auto achievements = ReadConfig<AchievementSettings>("AchievementSettings");
  for (const auto& deed : achievements->Achievements) {
    EXPECT_FALSE(deed.Rewards.empty()) << NameOf(deed.Type);
    int before = 0;
    for (const int target : deed.Targets) EXPECT_GT(target, std::exchange(before, target)) << NameOf(deed.Type);
    // Still 0 if the award has no targets at all, which the loop above wouldn't notice.
    EXPECT_GT(before, 0) << NameOf(deed.Type);
  }
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
