/*
 * Measures colliders, outlines them and lets them grow, with a case for each shape it knows. An
 * outline is first laid out in the collider's own space, offset included. The object's transform
 * then carries it into the world; of the areas, a polygon's alone takes that way.
 */
#include "commons/Runtime/Geometry/colliders.h"

#include "engine/log.h"

namespace Talvero::Commons::inline Geometry {

// The edge radius adds to both sides: 2 by 1 with a radius of 0.1 makes 2.2 by 1.2, with the
// corners counted as full ones.
static Vec2 OuterSize(const BoxCollider& box) { return box.Size() + 2 * box.EdgeRadius(); }

float GetArea(const Collider& collider) {
  if (dynamic_cast<const PolygonCollider*>(&collider)) return SignedArea(GetPolygon(collider));
  if (const auto* circle = dynamic_cast<const CircleCollider*>(&collider))
    return circle->Radius() * Pi * circle->Radius();
  if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) return OuterSize(*box).x * OuterSize(*box).y;
  throw std::invalid_argument("Unsupported collider type for area calculation: " + SimpleNameOf(typeid(collider)));
}

static Path UprightCapsule(Vec2 center, Vec2 size) {
  const float radius = size.x / 2, straight = std::max(0.0f, size.y - size.x) / 2;
  Path path;
  AddArc(path, center + Vec2(0, straight), radius, 0, 162, 9);
  AddArc(path, center - Vec2(0, straight), radius, 198, 342, 8);
  return path;
}

static Vec2 Turned(Vec2 v) { return {v.y, v.x}; }

static Path LocalPolygon(const Collider& collider) {
  Path path;
  const Vec2 center = collider.Offset();
  if (const auto* polygon = dynamic_cast<const PolygonCollider*>(&collider)) {
    if (!polygon->GetPaths().empty()) path = polygon->GetPaths()[0];
  } else if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
    const Box corners = Box::Around(center, OuterSize(*box));
    path = {corners.min, {corners.max.x, corners.min.y}, corners.max, {corners.min.x, corners.max.y}};
  } else if (const auto* circle = dynamic_cast<const CircleCollider*>(&collider)) {
    // Stops at 342, since 360 would give the first point again.
    AddArc(path, center, circle->Radius(), 0, 342, 19);
  } else if (const auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
    if (capsule->Vertical()) return UprightCapsule(center, capsule->Size());
    // A lying capsule is built upright with x and y swapped; the same swap then takes its points
    // back.
    path = UprightCapsule(Turned(center), Turned(capsule->Size()));
    std::transform(path.begin(), path.end(), path.begin(), Turned);
  }
  return path;
}

Path GetPolygon(const Collider& collider) {
  Path path = LocalPolygon(collider);
  for (Vec2& point : path) point = collider.object->World().Point(point);
  return path;
}

void GrowRelative(Collider& collider, Vec2 sizeDelta, Vec2 initialOffset, Vec2 initialSize) {
  if (auto* circle = dynamic_cast<CircleCollider*>(&collider)) {
    circle->SetRadius(circle->Radius() + sizeDelta.x);
  } else if (auto* box = dynamic_cast<BoxCollider*>(&collider)) {
    box->SetSize(box->Size() + sizeDelta);
    // Half the growth since the first size goes into the offset. From size 2 at offset 0 to size 3
    // it becomes 0.5, and the corner stays at 0.5 - 1.5 = -1. This needs the new size, so SetSize
    // comes first.
    box->SetOffset(initialOffset + (box->Size() - initialSize) * 0.5f);
  } else {
    Log::Error(
        "No scaling anything other than boxes or circles as of now. Ask an engineer if you want it for another "
        "shape but it's not gonna work for polygons.");
  }
}

}  // namespace Talvero::Commons::inline Geometry
