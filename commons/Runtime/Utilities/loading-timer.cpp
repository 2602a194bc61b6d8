#include "commons/Runtime/Utilities/loading-timer.h"

namespace Talvero::Commons::inline Utilities {

int LoadingTimer::StartTracking() {
  starts[lastToken] = StartTime = Time::UnscaledNow();
  return lastToken++;
}

float LoadingTimer::FinishTracking(std::string_view description, int token) {
  const auto start = starts.extract(token);
  if (!start) return 0;
  const float seconds = Time::UnscaledNow() - start.mapped();
  records->lines.push_back(fmt::format("{}: {:.4f}", description, seconds));
  return seconds;
}

}  // namespace Talvero::Commons::inline Utilities
