// Points, lines and triangles in the plane.
#pragma once

#include <optional>

#include "commons/talvero.h"
#include "engine/geometry.h"

namespace Engine {
class Mesh;
}

namespace Talvero::Commons::inline Geometry {

Vec2 GetCenterOfMass(const Path& polygon);  // (0, 0) when it has no area

// Opposite directions are parallel; what has no length is parallel to nothing.
bool IsParallel(Vec2 a, Vec2 b, float eps = 1e-6f);

// How much of each corner makes up the point. Outside the triangle some are negative.
Vec3 Barycentric(Vec2 p, Vec2 a, Vec2 b, Vec2 c);
std::optional<Vec3> TryGetBarycentricCoords(Vec2 p, Vec2 a, Vec2 b, Vec2 c);  // none for a point outside

// Each of the mesh's triangles is as likely, whatever its size.
Vec2 GetRandomPointIn2dMesh(const Mesh& mesh);

struct Line2D {
  Vec2 P1, P2;
  Vec2 Direction() const { return P2 - P1; }
};

Vec2 GetClosestPointOnLine(const Line2D& line, Vec2 point);

// Where two lines cross or touch; parallel ones never do.
std::optional<Vec2> TryGetIntersection(const Line2D& us, const Line2D& them);
inline bool DoesIntersect(const Line2D& us, const Line2D& them) { return TryGetIntersection(us, them).has_value(); }

// Where a line crosses a circle, from its start on. One that lies within crosses nothing.
std::vector<Vec2> GetIntersections(const Line2D& us, Vec2 center, float radius);
bool Intersects(const Line2D& us, Vec2 center, float radius, bool includeEnclosed = true);

}  // namespace Talvero::Commons::inline Geometry
