/*
 * Checks timers that tick after a span, the daily reset, and periods counted from an origin date.
 * Time comes from a clock set by hand: tests move it and then call Tick, which is when listeners
 * and day events are told. The fixtures build their services before SetUp gives the clock its
 * date, so a first Tick may see a jump of two thousand years.
 */
#include "commons/Runtime/Utilities/Timer/timers.h"

#include <gmock/gmock.h>

#include "commons/Runtime/Engine/config-documents.h"
#include "tests/errors.h"
#include "tests/hand-clock.h"
#include "tests/make.h"

namespace Talvero::Commons::inline Utilities {
namespace {

using namespace std::chrono_literals;
using std::chrono::days;
using testing::ElementsAre;

class TimersTest : public testing::Test {
 protected:
  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>(DateTime());
  const std::shared_ptr<TimeSettings> settings = std::make_shared<TimeSettings>();

  void SetUp() override {
    clock->now = MakeDate(2026, 5, 4, 12h);
    // Game days therefore run from 06:00 to 06:00 in these tests.
    settings->ResetTimeAfterMidnight = 6h;
    settings->OriginDateUtc = MakeDate(1970, 1, 1);
  }
};

// --- every few seconds

struct Listener : virtual Service, ITimerListener {
  int ticks = 0;
  // Holds an empty lambda from the start, because calling an empty std::function throws.
  std::function<void()> onTick = [] {};
  void OnTimerTick() override {
    // Counted before the callback, so a tick that throws is still counted.
    ++ticks;
    onTick();
  }
};

struct SecondTimersTest : TimersTest {
  // Declared before the listeners and so destroyed after them: a listener may still be registered
  // when it goes.
  TimerService timers{clock};
  Listener listener, other;

  void Pass(TimeSpan time) {
    clock->now += time;
    timers.Tick();
  }
};

TEST_F(SecondTimersTest, TickInTheirOwnSpan) {
  Pass(10s);
  timers.RegisterListener(listener, 5s);
  Pass(4s);
  EXPECT_EQ(listener.ticks, 0);
  Pass(1s);
  EXPECT_EQ(listener.ticks, 1);
  Pass(400ms);
  EXPECT_EQ(listener.ticks, 1);
  // The last tick was 7.4 s ago, yet there is one tick, not a second for lost time. The next is
  // due 5 s from here, so 4 s bring nothing.
  Pass(7s);  // a slow frame: the next span starts here
  EXPECT_EQ(listener.ticks, 2);
  Pass(4s);
  EXPECT_EQ(listener.ticks, 2);
}

TEST_F(SecondTimersTest, GoOnWhenTheClockIsSetBack) {
  timers.RegisterListener(listener, 5s);
  Pass(3s);
  // If the old time were kept, the next tick would be an hour away. The 5 s after the jump are
  // enough.
  Pass(-1h);
  Pass(5s);
  EXPECT_EQ(listener.ticks, 1);
}

// As a widget does when the player changes the tab and comes back at once.
TEST_F(SecondTimersTest, GoOnForAListenerThatReturnsWithinASecond) {
  timers.RegisterListener(listener, 1s);
  timers.UnregisterListener(listener);
  EXPECT_FALSE(timers.HasListener(listener));
  timers.RegisterListener(listener, 1s);
  EXPECT_TRUE(timers.HasListener(listener));
  Pass(1s);
  Pass(1s);
  EXPECT_EQ(listener.ticks, 2);
}

TEST_F(SecondTimersTest, LetListenersComeAndGoDuringATick) {
  // Held by pointer, because the service is given references and the vector moves its elements as
  // it grows.
  std::vector<std::unique_ptr<Listener>> late;
  listener.onTick = [&] {
    timers.UnregisterListener(other);
    // Registering many at once makes the service's list grow while it is being walked. The
    // newcomers tick from the next pass on.
    for (int i = 0; i < 20; ++i) timers.RegisterListener(*late.emplace_back(new Listener), 1s);
    timers.UnregisterListener(listener);
  };
  timers.RegisterListener(listener, 1s);
  timers.RegisterListener(other, 1s);
  Pass(1s);
  Pass(1s);
  EXPECT_EQ(listener.ticks, 1);
  // Removed before its turn in the same pass, so it must not be called any more.
  EXPECT_EQ(other.ticks, 0);
  EXPECT_EQ(late.back()->ticks, 1);
}

TEST_F(SecondTimersTest, DropAListenerThatFailedOrEnded) {
  Listener stranger;
  listener.onTick = [] { throw std::runtime_error("no more"); };
  // Something that isn't a std::exception must be caught too.
  stranger.onTick = [] { throw 5; };
  for (Listener* each : {&listener, &stranger, &other}) timers.RegisterListener(*each, 1s);
  {
    Listener ended;
    // Is destroyed while still registered; the passes below must not touch it.
    timers.RegisterListener(ended, 1s);
  }
  Pass(1s);
  Pass(1s);
  // One for each failing listener in two passes, since a listener is dropped after its first
  // failure.
  EXPECT_EQ(TakeErrors(), 2);
  EXPECT_EQ(listener.ticks, 1);
  EXPECT_EQ(stranger.ticks, 1);
  EXPECT_EQ(other.ticks, 2);
  EXPECT_FALSE(timers.HasListener(listener));
}

// --- by the day

struct DailyTimerTest : TimersTest {
  std::shared_ptr<DailyTimerService> daily = Make<DailyTimerService>(settings, clock);
  Listener owner;
  std::vector<DateTime> started;

  void SetUp() override {
    TimersTest::SetUp();
    daily->OnDayStarted().Add(owner, [this](DateTime reset) { started.push_back(reset); });
  }
  void At(DateTime time) {
    clock->now = time;
    daily->Tick();
  }
};

TEST_F(DailyTimerTest, CountsDownToTheReset) {
  At(MakeDate(2026, 5, 4, 5h + 59min));
  EXPECT_EQ(daily->TimeUntilNextReset(), 1min);
  EXPECT_EQ(daily->NextResetTimeUtc(), MakeDate(2026, 5, 4, 6h));
  At(MakeDate(2026, 5, 4, 6h));
  EXPECT_EQ(daily->NextResetTimeUtc(), MakeDate(2026, 5, 5, 6h));
}

TEST_F(DailyTimerTest, TellsEveryDayThatStarts) {
  At(MakeDate(2026, 5, 4, 5h));
  // The first Tick reports no days, however long ago the service was built.
  EXPECT_THAT(started, ElementsAre());
  At(MakeDate(2026, 5, 4, 6h));
  // The day already began at exactly 06:00, so this isn't reported again.
  At(MakeDate(2026, 5, 4, 7h));
  EXPECT_THAT(started, ElementsAre(MakeDate(2026, 5, 4, 6h)));

  started.clear();
  // After days away, each missed day is told with its own reset time, oldest first.
  At(MakeDate(2026, 5, 7, 7h));
  EXPECT_THAT(started, ElementsAre(MakeDate(2026, 5, 5, 6h), MakeDate(2026, 5, 6, 6h), MakeDate(2026, 5, 7, 6h)));

  started.clear();
  At(MakeDate(2026, 5, 6, 7h));  // the player turned the clock back
  EXPECT_THAT(started, ElementsAre());
}

TEST_F(DailyTimerTest, CountsGameDays) {
  // Before 06:00 this still belongs to the game day of 3 May. At 05:30 no day has passed, at 07:00
  // one has, though that is just two hours later.
  const DateTime morning = MakeDate(2026, 5, 4, 5h);
  clock->now = MakeDate(2026, 5, 4, 5h + 30min);
  EXPECT_EQ(daily->DaysSince(morning), 0);
  clock->now = MakeDate(2026, 5, 4, 7h);
  EXPECT_EQ(daily->DaysSince(morning), 1);
  EXPECT_EQ(daily->DaysSince(MakeDate(2026, 4, 30, 7h)), 4);
  EXPECT_EQ(daily->DaysSince(MakeDate(2026, 5, 6, 7h)), -2);
}

// --- in periods

TEST_F(TimersTest, PeriodsStartOnTheTick) {
  const auto schedule = Make<ScheduleProvider>(clock, settings);
  for (const DateTime start : {MakeDate(1970, 1, 3, 6h), MakeDate(2026, 5, 4, 6h)}) {
    clock->now = start;
    const int count = schedule->GetPeriodsElapsed(days(1));
    EXPECT_EQ(schedule->GetScheduleStartTime(days(1)), start);
    // One unit before the start still belongs to the period before.
    clock->now = start - TimeSpan(1);
    EXPECT_EQ(schedule->GetPeriodsElapsed(days(1)), count - 1);
    EXPECT_EQ(schedule->GetScheduleStartTime(days(1)), start - days(1));
  }
  clock->now = MakeDate(1970, 1, 3, 6h);
  // Periods count from the origin date plus the reset time, 06:00 on 1 January, so two have
  // passed.
  EXPECT_EQ(schedule->GetPeriodsElapsed(days(1)), 2);
  clock->now = MakeDate(1970, 1, 1, 5h);
  // An hour before the first period gives -1: the count rounds down, not towards zero.
  EXPECT_EQ(schedule->GetPeriodsElapsed(days(1)), -1);
  EXPECT_THROW(schedule->GetPeriodsElapsed(0s), std::invalid_argument);
}

TEST(TimeSettings, AreAuthored) {
  const auto settings = ReadConfig<TimeSettings>("TimeSettings");
  // The authored file resets at midnight, unlike the default of 06:00 checked below.
  EXPECT_EQ(settings->ResetTimeAfterMidnight, 0h) << "the daily challenge has new rooms with each date";
  EXPECT_EQ(settings->OriginDateUtc, FromUnixSeconds(0));
  EXPECT_EQ(TimeSettings().ToJson(),
            R"({"ResetTimeAfterMidnight":"06:00:00","OriginDateUtc":"1970-01-01T00:00:00.0000000Z"})");
}

}  // namespace
}  // namespace Talvero::Commons::inline Utilities
