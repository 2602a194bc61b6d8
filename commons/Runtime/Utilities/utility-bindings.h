// The small services that every other one may need.
#pragma once

#include "commons/Runtime/Utilities/clocks.h"

namespace Talvero::Commons::inline Utilities {

struct UtilityBindings {
  static void Configure(Builder& builder);
  // As fast as the device's clock, until it is set.
  static std::shared_ptr<ScaledTimeProvider> CreateScaledTimeProvider();
};

}  // namespace Talvero::Commons::inline Utilities
