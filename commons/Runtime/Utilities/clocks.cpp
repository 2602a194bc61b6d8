#include "commons/Runtime/Utilities/clocks.h"

#include "engine/data/preferences.h"
#include "engine/log.h"

namespace Talvero::Commons::inline Utilities {

using std::chrono::duration;
using std::chrono::duration_cast;

// --- the game's

// When they were last noted, in minutes since 1970.
static constexpr std::string_view GameTime = "GameTime", DeviceTime = "DeviceTime";

// How fast time goes while it is ahead: an hour is made up for in ten, which nobody feels.
constexpr double CatchingUp = 0.9;

static DateTime Noted(std::string_view which) { return FromUnixSeconds(int64_t(60) * Preferences::GetInt(which)); }

// How long the game was closed is only known from the device's clock, which may have been changed: a day at the most is
// believed.
SteadyClock::SteadyClock(std::shared_ptr<IDateTimeProvider> device) : device(std::move(device)) {
  const DateTime time = this->device->UtcNow();
  const TimeSpan closed = std::clamp<TimeSpan>(time - Noted(DeviceTime), TimeSpan(0), std::chrono::days(1));
  now = std::max(time, Noted(GameTime));
  if (now > time) now += duration_cast<TimeSpan>(closed * CatchingUp);
  Note();
}

DateTime SteadyClock::UtcNow() const {
  const double seconds = Time::UnscaledNow();
  const duration<double> passed(std::max(seconds - seenAt, 0.0) * CatchingUp);
  now = std::max(device->UtcNow(), now + duration_cast<TimeSpan>(passed));
  seenAt = seconds;
  if (now - noted > std::chrono::minutes(1)) Note();
  return now;
}

void SteadyClock::Note() const {
  noted = now;
  Preferences::SetInt(GameTime, static_cast<int>(ToUnixSeconds(now) / 60));
  Preferences::SetInt(DeviceTime, static_cast<int>(ToUnixSeconds(device->UtcNow()) / 60));
}

// --- others

void SyncedDateTimeProvider::Initialize(double serverEpochSecondsUtc) {
  if (synced) return Log::Error("Syncing the server time more than once is not allowed.");
  serverStart = serverEpochSecondsUtc - Time::UnscaledNow();
  synced = true;
}

DateTime SyncedDateTimeProvider::UtcNow() const {
  if (!synced) return unsynced->UtcNow();
  return FromUnixSeconds(0) + duration_cast<TimeSpan>(duration<double>(serverStart + Time::UnscaledNow()));
}

ScaledTimeProvider::ScaledTimeProvider(float scale, std::shared_ptr<IDateTimeProvider> base)
    : base(std::move(base)), start(this->base->UtcNow()), scale(scale) {}

DateTime ScaledTimeProvider::UtcNow() const {
  return start + duration_cast<TimeSpan>((base->UtcNow() - start) * double(scale));
}

}  // namespace Talvero::Commons::inline Utilities
