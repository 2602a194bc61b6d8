// The small services that every other one may need.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons::inline Utilities {

struct UtilityBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Utilities
