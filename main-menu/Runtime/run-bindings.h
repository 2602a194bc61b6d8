// What every scene registers from which a run can begin.
#pragma once

#include "game-commons/Runtime/Analytics/game-dispatchers.h"
#include "game-commons/Runtime/Characters/character-bindings.h"
#include "game-commons/Runtime/Decks/UI/hero-draft.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "main-menu/Runtime/Ftue/menu-reports.h"
#include "main-menu/Runtime/run-starter.h"

namespace Talvero::Ottrel::MainMenu {

struct RunBindings {
  static void Configure(Builder& builder) {
    builder.Register<ActiveRunProvider>();
    builder.Register<PlayRunHandler>();
    builder.Register<RunStarter>();
    DeckBindings::Configure(builder);
    ScopedStatBindings::Configure(builder);
    ScopedCharacterBindings::Configure(builder);
    builder.Register<FtueController>();
    builder.Register<MetaFtueAnalyticsHandler>();
    ScopedAnalyticsBindings::Configure(builder);
  }
};

}  // namespace Talvero::Ottrel::MainMenu
