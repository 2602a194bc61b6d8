/*
 * Keeps lines that are asked for until their time is up, and adds them to a draw list, with the
 * outlines of colliders when these are switched on. DebugLine stores each line with its end, and
 * AddDebugDrawing draws what is stored, then drops what has ended.
 */
#include <algorithm>

#include "engine/drawing/draw-list.h"
#include "engine/physics/physics.h"
#include "engine/time.h"

namespace Engine {

struct DebugMark {
  Vec2 from, to;
  Color color;
  double until;
};
static std::vector<DebugMark> marks;
static bool showsColliders = false;

void Graphics::DebugLine(Vec2 from, Vec2 to, Color color, float seconds) {
  static double present = 0;  // the time of the last frame that had lines: not every frame is drawn
  const double now = Time::UnscaledNow();
  if (std::exchange(present, now) != now)
    std::erase_if(marks, [now](const DebugMark& mark) { return mark.until < now; });
  marks.push_back({from, to, color, now + seconds});
}

void Graphics::ShowColliders(bool on) { showsColliders = on; }
bool Graphics::ShowsColliders() { return showsColliders; }

static void AddOutline(DrawList& list, const Collider& collider, float width) {
  const Color color = collider.IsTrigger() ? Color(0, 0.8f, 1) : Color(0, 1, 0);
  const bool closed = !dynamic_cast<const EdgeCollider*>(&collider);
  const Placement place = collider.object->Drawn();
  for (std::vector<Vec2>& path : collider.Outline()) {
    for (Vec2& point : path) point = place.Point(point);
    list.AddLine(path, width, color, closed);
  }
}

void AddDebugDrawing(DrawList& list) {
  list.ResetLook();
  // Must come after ResetLook, as Pixel measures in the present space.
  const float width = 2 * list.Pixel();
  for (const DebugMark& mark : marks) list.AddLine(std::array{mark.from, mark.to}, width, mark.color);
  if (showsColliders)
    for (const Ref<Collider>& collider : FindAll<Collider>())
      if (collider->enabled) AddOutline(list, *collider, width);
  // A line of 0 seconds ends in the frame that asked for it: the < in DebugLine keeps it until it
  // is drawn here, and the <= removes it afterwards.
  std::erase_if(marks, [](const DebugMark& mark) { return mark.until <= Time::UnscaledNow(); });
}

}  // namespace Engine
