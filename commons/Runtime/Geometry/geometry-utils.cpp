/*
 * Answers questions about points, segments, triangles and circles with cross and dot products.
 * Crossings are found as shares of the way along a line, and IsPart keeps those from 0 to 1, both
 * ends included. Comparisons with not-a-number are false, so IsPart also turns away what comes of
 * a triangle without area or the root of a negative number.
 */
#include "commons/Runtime/Geometry/geometry-utils.h"

#include "engine/drawing/render.h"
#include "engine/random.h"

namespace Talvero::Commons::inline Geometry {

static bool IsPart(float t) { return 0 <= t && t <= 1; }

Vec2 GetCenterOfMass(const Path& polygon) {
  const float area = SignedArea(polygon);
  if (area == 0) return Vec2(0);
  Vec2 sum(0);
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Vec2 point = polygon[i], next = polygon[(i + 1) % polygon.size()];
    sum += (point + next) * Cross(point, next);
  }
  // Each edge makes a triangle with the origin, weighed by its signed area. For a clockwise
  // polygon both sum and area change sign, which cancels out.
  return sum / (6 * area);
}

bool IsParallel(Vec2 a, Vec2 b, float eps) {
  const float squareA = glm::dot(a, a), squareB = glm::dot(b, b), cross = Cross(a, b);
  // Both sides are squared, so eps bounds the sine of the angle whatever the lengths. It is also
  // the least squared length: by default a vector shorter than 0.001 counts as having none.
  return std::min(squareA, squareB) >= eps && cross * cross <= eps * eps * squareA * squareB;
}

Vec3 Barycentric(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
  const float whole = Cross(b - a, c - a);
  const float v = Cross(p - a, c - a) / whole, w = Cross(b - a, p - a) / whole;
  return {1 - v - w, v, w};
}

std::optional<Vec3> TryGetBarycentricCoords(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
  const Vec3 coords = Barycentric(p, a, b, c);
  if (!IsPart(coords.x) || !IsPart(coords.y) || !IsPart(coords.z)) return std::nullopt;
  return coords;
}

Vec2 GetRandomPointIn2dMesh(const Mesh& mesh) {
  const auto points = mesh.Points();
  const auto triangles = mesh.Triangles();
  const int triangle = Random::Range(0, int(triangles.size() / 3));
  const auto corner = [&](int i) { return points[triangles[3 * triangle + i]]; };
  // The root evens out the spread, as a triangle widens away from its first corner: the nearer
  // half of the way holds only a quarter of the area.
  const float away = std::sqrt(Random::Value()), along = Random::Value();
  return corner(0) * (1 - away) + corner(1) * (away * (1 - along)) + corner(2) * (away * along);
}

Vec2 GetClosestPointOnLine(const Line2D& line, Vec2 point) {
  const Vec2 along = line.Direction();
  const float square = glm::dot(along, along);
  return square > 0 ? line.P1 + along * Clamp01(glm::dot(point - line.P1, along) / square) : line.P1;
}

std::optional<Vec2> TryGetIntersection(const Line2D& us, const Line2D& them) {
  const Vec2 between = them.P1 - us.P1;
  const float turn = Cross(us.Direction(), them.Direction());
  if (turn == 0) return std::nullopt;
  // For (0, 0) to (2, 0) and (1, -1) to (1, 1), turn is 4 and both shares are 2 / 4, which gives
  // (1, 0).
  const float onUs = Cross(between, them.Direction()) / turn, onThem = Cross(between, us.Direction()) / turn;
  if (!IsPart(onUs) || !IsPart(onThem)) return std::nullopt;
  return us.P1 + us.Direction() * onUs;
}

static bool Encloses(Vec2 center, float radius, const Line2D& line) {
  return std::max(glm::distance(line.P1, center), glm::distance(line.P2, center)) <= radius;
}

std::vector<Vec2> GetIntersections(const Line2D& us, Vec2 center, float radius) {
  std::vector<Vec2> points;
  if (Encloses(center, radius, us)) return points;
  const Vec2 along = us.Direction(), from = us.P1 - center;
  const float a = glm::dot(along, along), b = 2 * glm::dot(from, along);
  const float root = std::sqrt(b * b - 4 * a * (glm::dot(from, from) - radius * radius));  // not a number: they miss
  // With a root of 0 both shares are equal, and the point of touch is listed twice.
  for (const float t : {(-b - root) / (2 * a), (root - b) / (2 * a)})
    if (IsPart(t)) points.push_back(us.P1 + along * t);
  return points;
}

bool Intersects(const Line2D& us, Vec2 center, float radius, bool includeEnclosed) {
  return (includeEnclosed && Encloses(center, radius, us)) || !GetIntersections(us, center, radius).empty();
}

}  // namespace Talvero::Commons::inline Geometry
