// Tells the player when only luck made it happen.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/math.h"

namespace Talvero::Ottrel::Gameplay {

struct LuckDisplayContext {
  Vec2 Position{0};
  float Delay = 0;            // seconds
  bool WithFeedback = false;  // the launcher rejoices too
};
using LuckDisplayQueue = ReferenceContextCollectionBase<LuckDisplayContext>;

}  // namespace Talvero::Ottrel::Gameplay
