// A clock that stands still until a test turns it.
#pragma once

#include "commons/Runtime/Utilities/clocks.h"

namespace Talvero {

struct HandClock final : virtual Service, Commons::IDateTimeProvider {
  explicit HandClock(DateTime now = MakeDate(2026, 5, 4, std::chrono::hours(10))) : now(now) {}
  DateTime UtcNow() const override { return now; }
  DateTime now;
};

}  // namespace Talvero
