// What a room's beginning sets off.
#pragma once

#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomStarted {  // news: the player may throw
  const ActiveRun& Run;
};

// Brings something into the room that the run's modifiers ask for, as soon as the player may throw.
struct IRoomStartModifierApplier {
  virtual void Apply() = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
