// Players may be asked what they think of the game.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Ratings {

struct IRatingsController {
  virtual Task<> ShowRateUs() = 0;  // done when the store has asked, or won't
};

}  // namespace Talvero::Metagame::inline Ratings
