/*
 * Splits a length of time into whole days, hours, minutes and seconds, and adds them up again.
 * 90061 seconds become 1, 1, 1, 1.
 */
#include "commons/Runtime/Engine/serializable-time-span.h"

#include "engine/data/describe.h"

namespace Talvero::Commons {

namespace chrono = std::chrono;

REGISTER_PLAIN("Days, Hours, Minutes, Seconds", &SerializableTimeSpan::Days, &SerializableTimeSpan::Hours,
               &SerializableTimeSpan::Minutes, &SerializableTimeSpan::Seconds)

SerializableTimeSpan::SerializableTimeSpan(TimeSpan span)
    : Days(chrono::duration_cast<chrono::days>(span).count()),
      Hours(chrono::duration_cast<chrono::hours>(span).count() % 24),
      Minutes(chrono::duration_cast<chrono::minutes>(span).count() % 60),
      Seconds(chrono::duration_cast<chrono::seconds>(span).count() % 60) {}

// The parts may exceed their usual limits: 36 hours count as a day and a half, and come back as 1
// day and 12 hours when split again.
SerializableTimeSpan::operator TimeSpan() const {
  return chrono::days(Days) + chrono::hours(Hours) + chrono::minutes(Minutes) + chrono::seconds(Seconds);
}

}  // namespace Talvero::Commons
