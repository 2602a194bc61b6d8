// Throws: one in each physics step, the oldest first. What the player throws may come with copies of itself, later, and
// with more heroes fanned out beside it.
#pragma once

#include "commons/talvero.h"
#include "engine/math.h"

namespace Talvero::Ottrel::Gameplay {

// The aims of the heroes beside a throw: up, down, further up ...
Vec2 SplitShotAim(Vec2 aim, int index, float angleStep);

}  // namespace Talvero::Ottrel::Gameplay
