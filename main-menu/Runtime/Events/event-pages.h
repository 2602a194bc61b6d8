// The way to the page of an event, for code that doesn't know the pages.
#pragma once

#include "game-commons/Runtime/Events/events.h"

namespace Talvero::Ottrel::MainMenu {

struct IEventPageRequester {
  virtual void RequestEventPage(const Events::ActiveEventContext& event) = 0;
};

}  // namespace Talvero::Ottrel::MainMenu
