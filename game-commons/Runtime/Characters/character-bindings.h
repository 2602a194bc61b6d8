#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// For the whole application: the player's heroes, and what they add to the player's stats.
struct RootCharacterBindings {
  static void Configure(Builder& builder);
};

// For each scene in which heroes can be drawn or grow.
struct ScopedCharacterBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
