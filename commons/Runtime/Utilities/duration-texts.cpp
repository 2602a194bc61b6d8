#include "commons/Runtime/Utilities/duration-texts.h"

#include <fmt/format.h>

#include "commons/Runtime/Engine/serializable-time-span.h"

namespace Talvero::Commons::inline Utilities {

static SerializableTimeSpan Parts(TimeSpan span) { return std::max(span, TimeSpan(0)); }

std::string FormattedTimePrecise(TimeSpan remaining) {
  const auto [days, hours, minutes, seconds] = Parts(remaining);
  if (days > 0) return fmt::format("{}d {}h", days, hours);
  if (hours > 0) return fmt::format("{:02}:{:02}:{:02}", hours, minutes, seconds);
  return fmt::format("{}:{:02}", minutes, seconds);
}

std::string FormattedTimeHms(TimeSpan remaining) {
  const auto [days, hours, minutes, seconds] = Parts(remaining);
  const std::string clock = fmt::format("{:02}:{:02}:{:02}", hours, minutes, seconds);
  return days > 0 ? fmt::format("{}d {}", days, clock) : clock;
}

// "2d 5h", or "2d" when there is nothing of the smaller unit.
static std::string InUnits(int large, char unit, int small, char smallUnit) {
  return small > 0 ? fmt::format("{}{} {}{}", large, unit, small, smallUnit) : fmt::format("{}{}", large, unit);
}

std::string FormattedTime(TimeSpan span, bool showDaysAsHours) {
  const auto [days, hours, minutes, seconds] = Parts(span);
  if (days > (showDaysAsHours ? 2 : 0)) return InUnits(days, 'd', hours, 'h');
  if (days > 0 || hours > 0) return InUnits(days * 24 + hours, 'h', minutes, 'm');
  if (minutes > 0) return InUnits(minutes, 'm', seconds, 's');
  return fmt::format("{}s", seconds);
}

}  // namespace Talvero::Commons::inline Utilities
