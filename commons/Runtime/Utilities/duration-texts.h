// Lengths of time as the player reads them. What is over counts as 0.
#pragma once

#include <string>

#include "commons/talvero.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Utilities {

std::string FormattedTimePrecise(TimeSpan remaining);  // a countdown: "5:07", "03:05:07", "2d 5h"
std::string FormattedTimeHms(TimeSpan remaining);      // a clock: "00:05:07", "2d 03:05:07"

// At most two units: "45s", "5m 7s", "3h 5m", "2d 5h". One or two days can be told in hours: "27h 20m".
std::string FormattedTime(TimeSpan span, bool showDaysAsHours);

}  // namespace Talvero::Commons::inline Utilities
