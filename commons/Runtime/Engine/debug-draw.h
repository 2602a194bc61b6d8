// Shapes over the room that show developers what happens there, for so many seconds (0: in this frame). The game is the
// same without them. F3 shows everything solid, and in rooms more (gameplay/Runtime/Rooms/room-drawing.cpp).
#pragma once

#include "commons/talvero.h"
#include "engine/physics/physics.h"

namespace Talvero::Commons::DebugDraw {

void DrawCircle(Vec2 center, float radius, Color color, float seconds = 0);
void DrawBox(Vec2 center, Vec2 size, Color color, float seconds = 0, float degrees = 0);
void Bounds(Box box, float seconds = 0);  // its sides in white and green, its lower and upper edge in blue
void Capsule(Vec2 start, Vec2 end, float radius, Color color, float seconds = 0);
void DrawCapsule(Vec2 center, Vec2 size, bool vertical, float degrees, Color color, float seconds = 0);
void DrawX(Vec2 center, float size, Color color, float seconds = 0);  // the size is that of its arms, sideways
void DrawDirectedLine(Vec2 from, Vec2 to, float headSize, Color color, float seconds = 0);
void DrawEdgeArc(Vec2 center, int segments, float minAngle, float maxAngle, float radius, Color color = {0, 1, 0});

void DrawCollider(const Collider& collider, Vec2 place, float seconds = 0);  // alone, as it was authored
// All that is solid on it and below; polygons may be shown at another place than their own.
void DrawColliderGizmos(const SceneObject& object, Color color = {0, 1, 0, 1},
                        const std::optional<Placement>& polygons = std::nullopt);

void WatchForKey();  // F3, until the game ends

}  // namespace Talvero::Commons::DebugDraw
