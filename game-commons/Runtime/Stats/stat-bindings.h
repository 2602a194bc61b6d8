#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Stats {

// For the whole application: which stats there are and where they start.
struct RootStatBindings {
  static void Configure(Builder& builder);
};

// For each scene: its stats, worked out anew from all modifiers that its scope has.
struct ScopedStatBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
