#include "commons/Runtime/Engine/debug-draw.h"

#include "engine/render.h"

namespace Talvero::Commons {

using Graphics::DebugLine;

void DebugDraw::DrawCircle(Vec2 center, float radius, Color color, float seconds) {
  for (float angle = 0; angle < 360; angle += 10)
    DebugLine(center + Rotated({radius, 0}, angle), center + Rotated({radius, 0}, angle + 10), color, seconds);
}

void DebugDraw::DrawBox(Vec2 center, Vec2 size, Color color, float seconds, float degrees) {
  const Placement place = Placement::At(center, degrees, size * 0.5f);
  const Vec2 corners[] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
  for (int i = 0; i < 4; ++i) DebugLine(place.Point(corners[i]), place.Point(corners[i + 1]), color, seconds);
}

void DebugDraw::DrawCapsule(Vec2 center, Vec2 size, bool vertical, float degrees, Color color, float seconds) {
  const float length = vertical ? size.y : size.x, radius = (vertical ? size.x : size.y) / 2;
  const Vec2 way = Rotated(vertical ? Vec2(0, 1) : Vec2(1, 0), degrees) * (length / 2 - radius);
  DebugLine(center - way, center + way, color, seconds);
  DrawCircle(center - way, radius, color, seconds);
  DrawCircle(center + way, radius, color, seconds);
}

void DebugDraw::DrawX(Vec2 center, float size, Color color, float seconds) {
  for (const Vec2 arm : {Vec2(size, size), Vec2(size, -size)}) DebugLine(center - arm, center + arm, color, seconds);
}

void DebugDraw::DrawDirectedLine(Vec2 from, Vec2 to, float headSize, Color color, float seconds) {
  DebugLine(from, to, color, seconds);
  const Vec2 back = Normalized(from - to) * headSize;
  for (const float angle : {-45.0f, 45.0f}) DebugLine(to, to + Rotated(back, angle), color, seconds);
}

}  // namespace Talvero::Commons
