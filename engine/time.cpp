#include "engine/time.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

namespace Engine {

using namespace std::chrono;

// From the first day of year 1 to the one the system counts from.
static constexpr days BeforeUnix = sys_days(1970y / 1 / 1) - sys_days(1y / 1 / 1);

static sys_time<TimeSpan> ToSystem(DateTime time) { return sys_time<TimeSpan>(time.time_since_epoch() - BeforeUnix); }
static DateTime FromSystem(sys_time<TimeSpan> time) { return DateTime(time.time_since_epoch() + BeforeUnix); }

DateTime MakeDate(int year, int month, int day, TimeSpan timeOfDay) {
  const auto date = std::chrono::year(year) / month / day;
  if (!date.ok() || year < 1 || year > 9999) {
    throw std::invalid_argument(fmt::format("There is no date {}-{}-{}.", year, month, day));
  }
  return FromSystem(sys_days(date) + timeOfDay);
}

year_month_day CalendarDay(DateTime time) { return floor<days>(ToSystem(time)); }
TimeSpan TimeOfDay(DateTime time) { return ToSystem(time) - floor<days>(ToSystem(time)); }
int64_t ToUnixSeconds(DateTime time) { return floor<seconds>(ToSystem(time)).time_since_epoch().count(); }
DateTime FromUnixSeconds(int64_t seconds) { return FromSystem(sys_seconds(std::chrono::seconds(seconds))); }
double ToSeconds(TimeSpan span) { return duration<double>(span).count(); }

std::string ToText(DateTime time) {
  const year_month_day day = CalendarDay(time);
  const hh_mm_ss clock(TimeOfDay(time));
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}Z", int(day.year()), unsigned(day.month()),
                     unsigned(day.day()), clock.hours().count(), clock.minutes().count(), clock.seconds().count(),
                     clock.subseconds().count());
}

std::string ToText(TimeSpan span) {
  const hh_mm_ss clock(span);
  const auto wholeDays = clock.hours().count() / 24;
  std::string text = span < TimeSpan(0) ? "-" : "";
  if (wholeDays > 0) text += fmt::format("{}.", wholeDays);
  text +=
      fmt::format("{:02}:{:02}:{:02}", clock.hours().count() % 24, clock.minutes().count(), clock.seconds().count());
  if (clock.subseconds().count() > 0) {
    text += fmt::format(".{:07}", clock.subseconds().count());
    text.erase(text.find_last_not_of('0') + 1);
  }
  return text;
}

namespace {

// Reads a stored time from left to right.
class TimeReader {
 public:
  TimeReader(std::string_view text, const char* what) : whole(text), rest(text), what(what) {}

  bool Skip(char c) {
    if (!rest.starts_with(c)) return false;
    rest.remove_prefix(1);
    return true;
  }
  void Expect(char c) {
    if (!Skip(c)) Fail();
  }

  int64_t Digits(size_t least, size_t most) {
    size_t count = 0;
    int64_t value = 0;
    for (; count < rest.size() && count < most && std::isdigit(static_cast<unsigned char>(rest[count])); ++count) {
      value = value * 10 + (rest[count] - '0');
    }
    if (count < least) Fail();
    rest.remove_prefix(count);
    return value;
  }

  int64_t Below(int64_t limit, size_t least = 2, size_t most = 2) {
    const int64_t value = Digits(least, most);
    if (value >= limit) Fail();
    return value;
  }

  TimeSpan Clock() {
    TimeSpan time = hours(Below(24));
    Expect(':');
    time += minutes(Below(60));
    Expect(':');
    time += seconds(Below(60));
    if (Skip('.')) {
      const size_t before = rest.size();
      int64_t ticks = Digits(1, 7);
      for (size_t digits = before - rest.size(); digits < 7; ++digits) ticks *= 10;
      time += TimeSpan(ticks);
    }
    return time;
  }

  void End() const {
    if (!rest.empty()) Fail();
  }
  [[noreturn]] void Fail() const { throw std::invalid_argument(fmt::format("\"{}\" is no {}.", whole, what)); }

 private:
  std::string_view whole, rest;
  const char* what;
};

}  // namespace

DateTime ParseDateTime(std::string_view text) {
  TimeReader reader(text, "date and time like 2026-12-23T10:00:00Z");
  const auto year = reader.Digits(4, 4);
  reader.Expect('-');
  const auto month = reader.Digits(2, 2);
  reader.Expect('-');
  const auto day = reader.Digits(2, 2);
  reader.Expect('T');
  const TimeSpan clock = reader.Clock();
  reader.Expect('Z');
  reader.End();
  return MakeDate(int(year), int(month), int(day), clock);
}

TimeSpan ParseTimeSpan(std::string_view text) {
  TimeReader reader(text, "length of time like 1.06:30:00");
  const bool negative = reader.Skip('-');
  TimeSpan span{0};
  if (const size_t dot = text.find('.'); dot < text.find(':')) {
    span = days(reader.Below(TimeSpan::max() / days(1) + 1, 1, 8));
    reader.Expect('.');
  }
  const TimeSpan clock = reader.Clock();
  if (clock > TimeSpan::max() - span) reader.Fail();
  span += clock;
  reader.End();
  return negative ? -span : span;
}

namespace Time {

static struct {
  bool real = false;               // clocks of the system, not of the frames
  steady_clock::time_point start;  // when they are real
  double elapsed = 0;              // all frames so far
  double now = 0;                  // game time
  double owed = 0;                 // game time that physics hasn't stepped through yet
  float delta = 0, unscaledDelta = 0, scale = 1;
  int64_t frame = 0;
  bool inStep = false;
} state;

static const DateTime FixedStart = MakeDate(2026, 1, 5, hours(12));

float Delta() { return state.inStep ? FixedDelta : state.delta; }
float UnscaledDelta() { return state.inStep ? FixedDelta : state.unscaledDelta; }
float Now() { return static_cast<float>(state.inStep ? state.now - state.owed : state.now); }
int64_t Frame() { return state.frame; }
float Scale() { return state.scale; }

double UnscaledNow() {
  return state.real ? duration<double>(steady_clock::now() - state.start).count() : state.elapsed;
}

static auto& factors = *new std::vector<const Factor*>;  // never destroyed: a static owner may end later

static void Combine() {
  float slowest = 1, fastest = 1;
  for (const Factor* one : factors) {
    slowest = std::min(slowest, one->Get());
    fastest = std::max(fastest, one->Get());
  }
  state.scale = slowest < 1 ? slowest : fastest;
}

Factor::Factor(float factor) {
  factors.push_back(this);
  Set(factor);
}

Factor::~Factor() {
  std::erase(factors, this);
  Combine();
}

void Factor::Set(float wanted) {
  if (!(wanted >= 0) || std::isinf(wanted))
    throw std::invalid_argument(fmt::format("Time can't go {} times as fast.", wanted));
  factor = wanted;
  Combine();
}

DateTime UtcNow() {
  if (state.real) return FromSystem(floor<TimeSpan>(system_clock::now()));
  return FixedStart + round<TimeSpan>(duration<double>(state.elapsed));
}

void Restart() {
  state.real = state.inStep = false;
  state.elapsed = state.now = state.owed = 0;
  state.delta = state.unscaledDelta = 0;
}

void UseRealClocks() {
  state.real = true;
  state.start = steady_clock::now();
}

void BeginFrame(double seconds) {
  const double counted = std::min<double>(seconds, LongestFrame);
  ++state.frame;
  state.elapsed += seconds;
  state.now += counted * state.scale;
  state.owed += counted * state.scale;
  state.unscaledDelta = static_cast<float>(counted);
  state.delta = static_cast<float>(counted * state.scale);
}

bool BeginStep() {
  state.inStep = state.scale > 0 && state.owed >= FixedDelta;
  if (state.inStep) state.owed -= FixedDelta;
  return state.inStep;
}

float StepFraction() { return static_cast<float>(std::min(state.owed / FixedDelta, 1.0)); }

}  // namespace Time
}  // namespace Engine
