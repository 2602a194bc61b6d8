// Quests live as long as the game: they count in the menu and in runs.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Commons::inline Quests {

struct RootQuestBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
