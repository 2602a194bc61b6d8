/*
 * Checks the text forms of dates and spans, the conversion to Unix seconds, and the global game
 * clock. The clock tests feed frame lengths to BeginFrame and then call BeginStep until it returns
 * false, which is how a frame is divided into physics steps. Scale factors live as objects and act
 * on the shared clock until they are destroyed.
 */
#include "engine/time.h"

#include <gtest/gtest.h>

#include "engine/math.h"

using namespace Engine;
using namespace std::chrono_literals;

TEST(Times, AreStoredAsText) {
  // One TimeSpan unit is 100 nanoseconds, so 1234567 of them give the seven decimals .1234567.
  const DateTime noon = MakeDate(2026, 12, 23, 10h + 1234567 * TimeSpan(1));
  EXPECT_EQ(ToText(noon), "2026-12-23T10:00:00.1234567Z");
  EXPECT_EQ(ToText(DateTime{}), "0001-01-01T00:00:00.0000000Z");
  for (const DateTime time : {noon, DateTime{}, MakeDate(2024, 2, 29), FromUnixSeconds(-1)}) {
    EXPECT_EQ(ParseDateTime(ToText(time)), time) << ToText(time);
  }
  // A short fraction is read as a decimal: .5 is half a second, not five units.
  EXPECT_EQ(ParseDateTime("2026-12-23T10:00:00.5Z"), MakeDate(2026, 12, 23, 10h + 500ms));
  for (const char* wrong : {"", "2026-12-23", "2025-02-29T10:00:00Z", "2026-12-23T24:00:00Z", "2026-12-23T10:00:00",
                            "2026-12-23T10:00:00.Z", "2026-12-23T10:00:00Z "}) {
    EXPECT_THROW(ParseDateTime(wrong), std::invalid_argument) << wrong;
  }
}

TEST(Times, SpansAreStoredAsText) {
  // Days stand before a dot, one minus sign covers the whole span, and the fraction loses its
  // trailing zeros.
  const std::pair<TimeSpan, const char*> cases[] = {{0s, "00:00:00"},
                                                    {30h + 30min + 500ms, "1.06:30:00.5"},
                                                    {-(24h + 1s), "-1.00:00:01"},
                                                    {TimeSpan(1), "00:00:00.0000001"},
                                                    {90s, "00:01:30"},
                                                    {TimeSpan::max(), "10675199.02:48:05.4775807"}};
  for (const auto& [span, text] : cases) {
    EXPECT_EQ(ToText(span), text);
    EXPECT_EQ(ParseTimeSpan(text), span) << text;
  }
  // Hours need two digits and stay below 24. The last text lies just beyond the longest span and
  // must throw, not overflow.
  for (const char* wrong : {"", "1", "1.5", "25:00:00", "00:60:00", "1:00:00", "10675199.03:00:00"}) {
    EXPECT_THROW(ParseTimeSpan(wrong), std::invalid_argument) << wrong;
  }
}

TEST(Times, UnixSecondsCountBothWays) {
  EXPECT_EQ(ToUnixSeconds(MakeDate(1970, 1, 2)), 86400);
  EXPECT_EQ(FromUnixSeconds(951782400), MakeDate(2000, 2, 29));
  EXPECT_EQ(CalendarDay(MakeDate(2000, 2, 29, 23h)), std::chrono::year(2000) / 2 / 29);
}

class Clocks : public testing::Test {
 protected:
  // The clock is global, so steps left over from an earlier test are used up first.
  void SetUp() override {
    while (Time::BeginStep()) {
    }
  }

  static int StepsIn(double seconds) {
    Time::BeginFrame(seconds);
    int steps = 0;
    while (Time::BeginStep()) ++steps;
    return steps;
  }
};

TEST_F(Clocks, PhysicsStepsFollowGameTime) {
  int steps = 0;
  for (int frame = 0; frame < 60; ++frame) steps += StepsIn(1 / 60.0);
  // One second at 50 steps; the remainder carried between frames may shift the count by one.
  EXPECT_NEAR(steps, 50, 1);

  EXPECT_LE(StepsIn(3), 6);  // a slow frame counts as a tenth of a second
  EXPECT_EQ(Time::Delta(), Time::LongestFrame);

  const Time::Factor pause(0);
  const float before = Time::Now();
  const double unscaled = Time::UnscaledNow();
  EXPECT_EQ(StepsIn(1), 0);
  EXPECT_EQ(Time::Delta(), 0);
  EXPECT_EQ(Time::Now(), before);
  // The unscaled delta is capped as well, but the unscaled clock moves on by the full second.
  EXPECT_EQ(Time::UnscaledDelta(), Time::LongestFrame);
  EXPECT_DOUBLE_EQ(Time::UnscaledNow(), unscaled + 1);
}

TEST_F(Clocks, GoAsSlowlyAsSomeoneWants) {
  Time::Factor slow(0.5f), fast(3);
  // Factors aren't multiplied, or this would be 1.5. A factor of 1 asks for nothing, so later the
  // 3 applies.
  EXPECT_EQ(Time::Scale(), 0.5f);
  {
    const Time::Factor pause(0);
    slow.Set(0.2f);  // doesn't end the pause
    EXPECT_EQ(Time::Scale(), 0);
  }
  EXPECT_EQ(Time::Scale(), 0.2f);
  slow.Set(1);
  EXPECT_EQ(Time::Scale(), 3);
  EXPECT_THROW(fast.Set(-1), std::invalid_argument);
}

TEST_F(Clocks, TimeNeverRunsBackInsideAStep) {
  float last = Time::Now();
  for (int frame = 0; frame < 10; ++frame) {
    Time::BeginFrame(0.05);
    while (Time::BeginStep()) {
      EXPECT_GT(Time::Now(), last);
      EXPECT_EQ(Time::Delta(), Time::FixedDelta);
      last = Time::Now();
    }
    // Between steps the time may equal that of the last step; inside a step it must be later.
    EXPECT_GE(Time::Now(), last);
  }
}
