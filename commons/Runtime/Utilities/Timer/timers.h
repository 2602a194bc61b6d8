// What happens by the clock: every few seconds, at the start of each game day, in periods that come round for everyone
// at the same moment.
#pragma once

#include "commons/Runtime/Utilities/clocks.h"
#include "engine/event.h"

namespace Talvero::Commons::inline Utilities::inline Timer {

// --- every few seconds

struct ITimerListener {
  virtual void OnTimerTick() = 0;
};

// Listeners are services or components, and leave when they end. A listener that throws in its tick isn't called again.
class TimerService final : public virtual Service, public ITickable, public IDisposable {
 public:
  explicit TimerService(std::shared_ptr<IDateTimeProvider> clock);
  ~TimerService() override;

  void RegisterListener(ITimerListener& listener, TimeSpan span);  // in whole seconds, such as 5s
  void UnregisterListener(ITimerListener& listener);
  bool HasListener(const ITimerListener& listener) const;
  void Tick() override;
  void Dispose() override;

 private:
  struct TimerContext;
  int SecondsSinceStart() const;

  const std::shared_ptr<IDateTimeProvider> clock;
  const DateTime start;
  int lastTick = 0;  // in seconds since the start
  std::vector<std::unique_ptr<TimerContext>> contexts;
};

// --- by the day

// When a game day starts and from when periods are counted: the document "TimeSettings".
class TimeSettings : public Object {
 public:
  TimeSpan ResetTimeAfterMidnight{};
  DateTime OriginDateUtc{};  // only its date counts

  static TimeSettings Default();  // what a new document begins with
  std::string ToJson() const;
  DESCRIBE(TimeSettings, (), ResetTimeAfterMidnight, OriginDateUtc)
};

class DailyTimerService final : public virtual Service, public IInitializable, public ITickable {
 public:
  TimeSpan TimeUntilNextReset() const { return timeUntilNextReset; }  // as of this frame
  DateTime NextResetTimeUtc() const { return nextReset; }
  // With the moment of the reset. Days that began while the game was closed are not told: ask DaysSince.
  Event<DateTime>& OnDayStarted() { return dayStarted; }
  int DaysSince(DateTime date) const;  // how many game days have started since
  void Initialize() override { Tick(); }
  void Tick() override;

 private:
  DateTime LastReset(DateTime time) const;

  Needs<TimeSettings> settings;
  Needs<IDateTimeProvider> clock;
  TimeSpan timeUntilNextReset{};
  DateTime nextReset{};
  Event<DateTime> dayStarted;
};

// Periods of any length, counted from the day of origin.
class ScheduleProvider final : public virtual Service {
 public:
  DateTime GetScheduleStartTime(TimeSpan duration) const;  // of the period that runs now
  int GetPeriodsElapsed(TimeSpan duration) const;

 private:
  DateTime Origin() const;

  Needs<IDateTimeProvider> clock;
  Needs<TimeSettings> settings;
};

struct TimerBindings {
  static void Configure(Builder& builder) { builder.Register<TimerService>(); }
};

}  // namespace Talvero::Commons::inline Utilities::inline Timer
