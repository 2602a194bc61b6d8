#include "commons/Runtime/Utilities/clocks.h"

#include "engine/log.h"

namespace Talvero::Commons::inline Utilities {

using std::chrono::duration;
using std::chrono::duration_cast;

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
