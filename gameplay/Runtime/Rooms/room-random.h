// Chance in a room. What shapes the room draws from the generator of its kind, in the order in which the systems act:
// the same seeds make the same room.
#pragma once

#include <map>

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomRngContext {
  std::shared_ptr<IRandom> UnseededRng;  // for what may differ when the room is played again
  std::map<SeedType, std::shared_ptr<IRandom>> SeededRngs;

  IRandom& GetRng(SeedType type) const;  // the unseeded one when the run has none of this kind
};

}  // namespace Talvero::Ottrel::Gameplay
