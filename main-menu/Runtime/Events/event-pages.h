// The way to the page of an event. Whoever has the pages opens them.
#pragma once

#include "game-commons/Runtime/Events/events.h"

namespace Talvero::Ottrel::MainMenu {

struct IEventPageRequester {
  virtual void RequestEventPage(const Events::ActiveEventContext& event) = 0;
};

}  // namespace Talvero::Ottrel::MainMenu
