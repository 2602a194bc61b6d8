// What happens around the rooms, as events of the cloud service for analytics: for the whole game, and for each scene
// with a player in it.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

struct RootAnalyticsBindings {
  static void Configure(Builder& builder);
};
struct ScopedAnalyticsBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Analytics
