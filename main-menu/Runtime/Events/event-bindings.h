// Live events in the menu: their tickets, their pages, and the way into those
// that are played as runs.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Ottrel::MainMenu {

struct EventBindings {
  static void Configure(Builder& builder);
};
struct EventPageBindings {
  static void Configure(Builder& builder);
};
struct DailyEventBindings {
  static void Configure(Builder& builder);
};
struct DeathAlleyBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
