// What the rest of a room knows of the screen around it.
#pragma once

#include "commons/talvero.h"

namespace Talvero::Ottrel::Gameplay {

// To hide the HUD or bring it back, set these.
struct HudVisibilityContext {
  bool RequestedVisibility = true;
  bool IsCovered = false;  // it fades while something is explained, and at the end of a room
};

// Hears of it as it comes and goes, each time with the hand of cards.
struct IHudVisibilityListener {
  virtual void OnHudShowing() {}
  virtual void OnHudShown() {}
  virtual void OnHudHiding() {}
  virtual void OnHudHidden() {}
};

// Moves the hand of hero cards on to the next hero.
struct IDiscardRequester {
  virtual void TryRequestDiscard() = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
