#include "commons/Runtime/Utilities/Timer/timers.h"

#include "engine/data/json.h"

namespace Talvero::Commons::inline Utilities::inline Timer {

using std::chrono::days;
using std::chrono::duration_cast;
using std::chrono::seconds;

REGISTER(TimeSettings)

TimeSettings TimeSettings::Default() {
  TimeSettings settings;
  settings.ResetTimeAfterMidnight = std::chrono::hours(6);
  settings.OriginDateUtc = MakeDate(1970, 1, 1);
  return settings;
}

std::string TimeSettings::ToJson() const {
  const TimeSettings fresh = Default();
  return WriteWholeJson(TypeOf(fresh), &fresh);
}

static int WholeSeconds(TimeSpan span) { return int(duration_cast<seconds>(span).count()); }

// The reset on the calendar day of a time.
static DateTime ResetOfDay(DateTime time, const TimeSettings& settings) {
  return time - TimeOfDay(time) + settings.ResetTimeAfterMidnight;
}

// --- every few seconds

// One registration. It stays in its place until the next tick, so that listeners may come and go during one.
struct TimerService::TimerContext final : Owned {
  TimerContext(ITimerListener& listener, int spanInSeconds, int now)
      : listener(&listener), spanInSeconds(spanInSeconds), lastTick(now) {
    dynamic_cast<const Owner&>(listener).Own(*this);
  }
  void End() override { ended = true; }

  ITimerListener* const listener;
  const int spanInSeconds;
  int lastTick;
  bool ended = false;
};

TimerService::TimerService(std::shared_ptr<IDateTimeProvider> clock)
    : clock(std::move(clock)), start(this->clock->UtcNow()) {}
TimerService::~TimerService() = default;

int TimerService::SecondsSinceStart() const { return WholeSeconds(clock->UtcNow() - start); }

void TimerService::RegisterListener(ITimerListener& listener, TimeSpan span) {
  contexts.push_back(std::make_unique<TimerContext>(listener, WholeSeconds(span), SecondsSinceStart()));
}

void TimerService::UnregisterListener(ITimerListener& listener) {
  for (auto& context : contexts)
    if (context->listener == &listener) context->End();
}

bool TimerService::HasListener(const ITimerListener& listener) const {
  return std::ranges::any_of(contexts,
                             [&](auto& context) { return context->listener == &listener && !context->ended; });
}

void TimerService::Tick() {
  const int now = SecondsSinceStart();
  if (now == lastTick) return;
  lastTick = now;

  std::erase_if(contexts, [](auto& context) { return context->ended; });
  for (auto& context : contexts) context->lastTick = std::min(context->lastTick, now);  // the clock may be set back
  for (size_t i = 0, count = contexts.size(); i < count; ++i) {
    TimerContext& context = *contexts[i];
    if (context.ended || now - context.lastTick < context.spanInSeconds) continue;
    const std::type_info& type = typeid(*context.listener);
    const auto drop = [&](const std::string& thrown) {
      Log::Guarded("timer", [&] {
        throw std::runtime_error(
            fmt::format("Got exception of type {} during {} Tick function.", thrown, SimpleNameOf(type)));
      });
      UnregisterListener(*context.listener);
    };
    try {
      context.listener->OnTimerTick();
      context.lastTick = now;
    } catch (const std::exception& problem) {
      drop(fmt::format("{} {}", SimpleNameOf(typeid(problem)), problem.what()));
    } catch (...) {
      drop("unknown");
    }
  }
}

void TimerService::Dispose() {
  for (auto& context : contexts) context->End();
}

// --- by the day

DateTime DailyTimerService::LastReset(DateTime time) const {
  const DateTime reset = ResetOfDay(time, *settings);
  return time < reset ? reset - days(1) : reset;
}

int DailyTimerService::DaysSince(DateTime date) const {
  return int(duration_cast<days>(LastReset(clock->UtcNow()) - LastReset(date)).count());
}

void DailyTimerService::Tick() {
  const DateTime now = clock->UtcNow();
  const DateTime known = std::exchange(nextReset, LastReset(now) + days(1));
  timeUntilNextReset = nextReset - now;
  if (known == DateTime{}) return;
  for (DateTime passed = known; passed < nextReset; passed += days(1)) dayStarted.Raise(passed);
}

// --- in periods

DateTime ScheduleProvider::Origin() const { return ResetOfDay(settings->OriginDateUtc, *settings); }

int ScheduleProvider::GetPeriodsElapsed(TimeSpan duration) const {
  if (duration <= TimeSpan(0)) throw std::invalid_argument("Periods of no length never pass.");
  const TimeSpan elapsed = clock->UtcNow() - Origin();
  const int64_t whole = elapsed / duration;
  return int(elapsed % duration < TimeSpan(0) ? whole - 1 : whole);
}

DateTime ScheduleProvider::GetScheduleStartTime(TimeSpan duration) const {
  return Origin() + GetPeriodsElapsed(duration) * duration;
}

}  // namespace Talvero::Commons::inline Utilities::inline Timer
