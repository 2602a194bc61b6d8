// Clocks. Game time can be slowed or stopped; unscaled time goes on, and so does the clock on the wall.
#pragma once

#include <chrono>
#include <cstdint>
#include <ratio>
#include <string>
#include <string_view>

namespace Engine {

// A length of time in steps of 100 nanoseconds, as stored.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

// UTC counted from the first day of the year 1, so that a date nobody set is the smallest one.
struct UtcClock {
  using duration = TimeSpan;
  using rep = duration::rep;
  using period = duration::period;
  using time_point = std::chrono::time_point<UtcClock, duration>;
  static constexpr bool is_steady = false;
};
using DateTime = UtcClock::time_point;

DateTime MakeDate(int year, int month, int day, TimeSpan timeOfDay = {});
std::chrono::year_month_day CalendarDay(DateTime time);
TimeSpan TimeOfDay(DateTime time);
int64_t ToUnixSeconds(DateTime time);
DateTime FromUnixSeconds(int64_t seconds);
double ToSeconds(TimeSpan span);

// "2026-12-23T10:00:00.1234567Z" and "1.06:30:00.5": how times are stored. Reading fails with an error on anything
// else.
std::string ToText(DateTime time);
std::string ToText(TimeSpan span);
DateTime ParseDateTime(std::string_view text);
TimeSpan ParseTimeSpan(std::string_view text);

namespace Time {

constexpr float FixedDelta = 0.02f;   // one physics step
constexpr float LongestFrame = 0.1f;  // a slower frame counts as this long

float Delta();          // seconds of game time since the last frame; FixedDelta inside a physics step
float UnscaledDelta();  // the same, whatever the scale
float Now();            // game time since the start
double UnscaledNow();   // seconds since the start
int64_t Frame();        // frames since the start

float Scale();  // how fast game time goes, and physics with it

// Code that slows, stops or speeds up game time keeps one of these, and the change ends with it. The smallest factor
// counts, so that a pause always wins; speeding up counts only when nothing slows it.
class Factor {
 public:
  explicit Factor(float factor = 1);
  ~Factor();
  Factor(const Factor&) = delete;
  Factor& operator=(const Factor&) = delete;

  void Set(float factor);  // 0 stops physics and game time, 1 wishes nothing
  float Get() const { return factor; }

 private:
  float factor = 1;
};

DateTime UtcNow();

// --- for the main loop

void Restart();                   // all clocks, from their fixed date
void UseRealClocks();             // until then all clocks, UTC too, start at a fixed date and go on with the frames
void BeginFrame(double seconds);  // since the last one
bool BeginStep();                 // whether another physics step is due; the clocks show its time until the next call
float StepFraction();             // how far drawing is from the last physics step to the next one, 0..1

}  // namespace Time
}  // namespace Engine
