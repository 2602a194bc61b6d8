// What waits for its hero's next impact: earthquakes, pushes, shakes and shows.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

// A push away from a place, up and to both sides, when its time has come.
struct ActivePushOnImpact {
  float Delay = 0;  // seconds
  Vec2 Position{0};
  Vec2 Area{0};          // width and height of what it reaches
  Vec2 Impulse{0};       // on what is to the right of it
  bool XFalloff = true;  // weaker towards the sides
  Ref<Body> Ignored;
};
using ActivePushesOnImpact = ReferenceContextCollectionBase<ActivePushOnImpact>;

}  // namespace Talvero::Ottrel::Gameplay
