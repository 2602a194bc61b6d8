/*
 * All shapes come down to DebugLine, with points worked out in world coordinates. Colliders supply
 * their own outline, which a Placement moves, turns and scales into the world. The drawing
 * components at the end repeat their calls in every LateUpdate, for what GetAllInChildren finds on
 * their object. DrawingKey draws nothing itself: it switches the engine's own display of
 * colliders.
 */
#include "commons/Runtime/Engine/debug-draw.h"

#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/input.h"

namespace Talvero::Commons {

using Graphics::DebugLine;

void DebugDraw::DrawCircle(Vec2 center, float radius, Color color, float seconds) {
  // Multiples of 10 are exact in a float, so this gives 36 chords and the last one closes the
  // circle at 360.
  for (float angle = 0; angle < 360; angle += 10)
    DebugLine(center + Rotated({radius, 0}, angle), center + Rotated({radius, 0}, angle + 10), color, seconds);
}

void DebugDraw::DrawBox(Vec2 center, Vec2 size, Color color, float seconds, float degrees) {
  // The corners lie at 1 and -1, so half the size is the scale: a box of 4 by 2 reaches 2 sideways
  // and 1 up and down.
  const Placement place = Placement::At(center, degrees, size * 0.5f);
  // The first corner comes again at the end, so that the fourth line closes the box.
  const Vec2 corners[] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
  for (int i = 0; i < 4; ++i) DebugLine(place.Point(corners[i]), place.Point(corners[i + 1]), color, seconds);
}

void DebugDraw::Bounds(Box box, float seconds) {
  const Vec2 lowerRight(box.max.x, box.min.y), upperLeft(box.min.x, box.max.y);
  // Colours tell the sides apart: blue for lower and upper, white for left, green for right.
  DebugLine(box.min, lowerRight, {0, 0, 1}, seconds);
  DebugLine(upperLeft, box.max, {0, 0, 1}, seconds);
  DebugLine(box.min, upperLeft, {1, 1, 1}, seconds);
  DebugLine(lowerRight, box.max, {0, 1, 0}, seconds);
}

void DebugDraw::Capsule(Vec2 start, Vec2 end, float radius, Color color, float seconds) {
  // start and end are the outermost tips, so the circles' centres lie a radius further in: from
  // (0, 0) to (10, 0) with radius 2 they are at (2, 0) and (8, 0).
  const Vec2 cap = Normalized(end - start) * radius;
  DebugLine(start + cap, end - cap, color, seconds);
  DrawCircle(start + cap, radius, color, seconds);
  DrawCircle(end - cap, radius, color, seconds);
}

void DebugDraw::DrawCapsule(Vec2 center, Vec2 size, bool vertical, float degrees, Color color, float seconds) {
  // The length includes both caps: an upright 2 by 6 has radius 1 and its tips 3 above and below
  // the centre.
  const float length = vertical ? size.y : size.x, radius = (vertical ? size.x : size.y) / 2;
  const Vec2 half = Rotated(vertical ? Vec2(0, 1) : Vec2(1, 0), degrees) * (length / 2);
  Capsule(center + half, center - half, radius, color, seconds);
}

void DebugDraw::DrawX(Vec2 center, float size, Color color, float seconds) {
  // size counts from the centre, so 1 gives a cross 2 wide.
  for (const Vec2 arm : {Vec2(size, size), Vec2(size, -size)}) DebugLine(center - arm, center + arm, color, seconds);
}

void DebugDraw::DrawDirectedLine(Vec2 from, Vec2 to, float headSize, Color color, float seconds) {
  DebugLine(from, to, color, seconds);
  // Points back from the tip; turned by 45 degrees to each side, it gives the two strokes of the
  // head.
  const Vec2 back = Normalized(from - to) * headSize;
  for (const float angle : {-45.0f, 45.0f}) DebugLine(to, to + Rotated(back, angle), color, seconds);
}

static void DrawOutline(const Collider& collider, const Placement& place, Color color, float seconds) {
  // An edge collider is an open line. For the others i begins at 0, which joins the last point to
  // the first: four points give four lines, but three when open.
  const bool closed = !dynamic_cast<const EdgeCollider*>(&collider);
  for (const std::vector<Vec2>& path : collider.Outline())
    for (size_t i = closed ? 0 : 1; i < path.size(); ++i)
      DebugLine(place.Point(path[i ? i - 1 : path.size() - 1]), place.Point(path[i]), color, seconds);
}

void DebugDraw::DrawEdgeArc(Vec2 center, int segments, float minAngle, float maxAngle, float radius, Color color) {
  const float step = std::abs(maxAngle - minAngle) / float(segments);
  for (int i = 0; i < segments; ++i) {
    // Counted from minAngle each time, so that rounding doesn't add up. From 0 to 90 in 3
    // segments, the lines begin at 0, 30 and 60.
    const Vec2 from = Rotated({radius, 0}, minAngle + float(i) * step);
    DebugLine(center + from, center + Rotated(from, step), color);
  }
}

void DebugDraw::DrawCollider(const Collider& collider, Vec2 place, float seconds) {
  // Shows the collider at another place, without the turn and scale of its own object.
  DrawOutline(collider, Placement::At(place, 0, Vec2(1)), {}, seconds);
}

void DebugDraw::DrawColliderGizmos(const SceneObject& object, Color color, const std::optional<Placement>& polygons) {
  for (const Ref<Collider>& collider : object.GetAllInChildren<Collider>()) {
    // A given placement counts for polygon colliders alone; the others stay where their objects
    // are.
    const bool isPolygon = dynamic_cast<const PolygonCollider*>(&*collider);
    DrawOutline(*collider, isPolygon && polygons ? *polygons : collider->object->World(), color, 0);
  }
}

class DrawingKey : public Component {
 public:
  void Update() override {
    if (Input::WasPressed("F3")) Graphics::ShowColliders(!Graphics::ShowsColliders());
  }
  DESCRIBE(DrawingKey, (Component))
};
REGISTER(DrawingKey)

void DebugDraw::WatchForKey() {
  // An object of its own, kept across scenes so that the key works in all of them. Call this once:
  // two watchers would switch the display twice for one press.
  SceneObject& watcher = CreateObject("DrawingKey");
  KeepAcrossScenes(watcher);
  watcher.Add<DrawingKey>();
}

// --- components that draw on the objects they are added to

class ColliderDrawer : public Component {
 public:
  Color gizmoColor{0, 1, 0};
  void LateUpdate() override { DebugDraw::DrawColliderGizmos(*object, gizmoColor); }
  DESCRIBE(ColliderDrawer, (Component), gizmoColor)
};

// Draws the outlines themselves, in the default colour; the boxes around them come from
// DrawColliderBounds.
class Draw2DColliderBounds : public Component {
 public:
  void LateUpdate() override { DebugDraw::DrawColliderGizmos(*object); }
  DESCRIBE(Draw2DColliderBounds, (Component))
};

// TPart needs only Bounds(), so colliders and renderers can share this.
template <class TPart>
static void DrawBoundsOf(const SceneObject& object) {
  for (const Ref<TPart>& part : object.GetAllInChildren<TPart>())
    DebugDraw::DrawBox(part->Bounds().Center(), part->Bounds().Size(), {1, 0.92f, 0.016f});
}

class DrawColliderBounds : public Component {
 public:
  void LateUpdate() override { DrawBoundsOf<Collider>(*object); }
  DESCRIBE(DrawColliderBounds, (Component))
};

class DrawRendererBounds : public Component {
 public:
  void LateUpdate() override { DrawBoundsOf<Renderer>(*object); }
  DESCRIBE(DrawRendererBounds, (Component))
};

REGISTER(ColliderDrawer)
REGISTER(Draw2DColliderBounds)
REGISTER(DrawColliderBounds)
REGISTER(DrawRendererBounds)

}  // namespace Talvero::Commons
