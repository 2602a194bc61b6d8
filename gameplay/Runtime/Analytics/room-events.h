// What analytics hear of a room: as it begins, once it is won, and which skills the player takes.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Gameplay {

// The dispatchers that write what happens in a room.
struct GameplayAnalyticsBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Gameplay
