// What blocks and heroes need to know of their colliders: how large they are, and how they grow.
#pragma once

#include "commons/talvero.h"
#include "engine/geometry.h"
#include "engine/physics/physics.h"

namespace Talvero::Commons::inline Geometry {

// Boxes and circles are measured as authored; a polygon in the world, and negative when it turns clockwise. Fails for
// other kinds.
float GetArea(const Collider& collider);

// The outline in the world, with round parts in steps of 18 degrees; empty for kinds without an inside.
Path GetPolygon(const Collider& collider);

// A circle's radius grows by the x. A box grows away from its lower left corner, where its first size and offset had
// it.
void GrowRelative(Collider& collider, Vec2 sizeDelta, Vec2 initialOffset, Vec2 initialSize);

}  // namespace Talvero::Commons::inline Geometry
