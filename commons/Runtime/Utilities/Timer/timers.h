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

// Listeners are services or components, and leave when they end. Whoever fails in its tick is not called again.
struct ITimerService {
  virtual void RegisterListener(ITimerListener& listener, TimeSpan span) = 0;  // in whole seconds, such as 5s
  virtual void UnregisterListener(ITimerListener& listener) = 0;
  virtual bool HasListener(const ITimerListener& listener) const = 0;
};

class TimerService final : public virtual Service, public ITimerService, public ITickable, public IDisposable {
 public:
  explicit TimerService(std::shared_ptr<IDateTimeProvider> clock);
  ~TimerService() override;

  void RegisterListener(ITimerListener& listener, TimeSpan span) override;
  void UnregisterListener(ITimerListener& listener) override;
  bool HasListener(const ITimerListener& listener) const override;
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

  static TimeSettings Default();  // what a new document should say
  std::string ToJson() const;
  DESCRIBE(TimeSettings, (), ResetTimeAfterMidnight, OriginDateUtc)
};

struct IDailyTimerService {
  virtual TimeSpan TimeUntilNextReset() const = 0;  // as of this frame
  virtual DateTime NextResetTimeUtc() const = 0;
  // With the moment of the reset. Days that began while the game was closed are not told: ask DaysSince.
  virtual Event<DateTime>& OnDayStarted() = 0;
  virtual int DaysSince(DateTime date) const = 0;  // how many game days have started since
};

class DailyTimerService final : public virtual Service,
                                public IDailyTimerService,
                                public IInitializable,
                                public ITickable {
 public:
  TimeSpan TimeUntilNextReset() const override { return timeUntilNextReset; }
  DateTime NextResetTimeUtc() const override { return nextReset; }
  Event<DateTime>& OnDayStarted() override { return dayStarted; }
  int DaysSince(DateTime date) const override;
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
struct IScheduleProvider {
  virtual DateTime GetScheduleStartTime(TimeSpan duration) const = 0;  // of the period that runs now
  virtual int GetPeriodsElapsed(TimeSpan duration) const = 0;
};

class ScheduleProvider final : public virtual Service, public IScheduleProvider {
 public:
  DateTime GetScheduleStartTime(TimeSpan duration) const override;
  int GetPeriodsElapsed(TimeSpan duration) const override;

 private:
  DateTime Origin() const;

  Needs<IDateTimeProvider> clock;
  Needs<TimeSettings> settings;
};

struct TimerBindings {
  static void Configure(Builder& builder) { builder.Register<TimerService>(); }
};

}  // namespace Talvero::Commons::inline Utilities::inline Timer
