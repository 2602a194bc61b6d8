/*
 * Turns triangles into outlines or convex pieces by looking at which edges they share. One way
 * leads through GetEdges, FindBoundary, SortEdges and GetPolygon in that order; it needs
 * neighbouring triangles to turn the same way round, as an edge is dropped only together with its
 * reverse. ExtractAllContours2D and MergeTrianglesIntoConvexPolygons compare edges without their
 * direction, so there the triangles may turn either way. Points are told apart by index, save in
 * GetPolygon, which compares their places.
 */
#include "commons/Runtime/Geometry/mesh-outlines.h"
#include "engine/lists.h"

#include <algorithm>
#include <deque>
#include <map>

namespace Talvero::Commons::inline Geometry {

// Indices left over at the end are ignored. The edges of triangle n stand at 3n to 3n + 2, which
// FindNeighbours relies on.
std::vector<Edge> GetEdges(std::span<const uint32_t> triangles) {
  std::vector<Edge> edges;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3)
    for (size_t side = 0; side < 3; ++side) edges.push_back({triangles[i + side], triangles[i + (side + 1) % 3]});
  return edges;
}

std::vector<Edge> FindBoundary(std::vector<Edge> edges) {
  for (int last = static_cast<int>(edges.size()) - 1; last > 0; --last)
    for (int other = last - 1; other >= 0; --other) {
      if (edges[other] != edges[last].Reversed()) continue;
      // The later edge goes first, so that other still points at its twin. Two are gone, so last
      // steps down twice, here and in the loop; it is signed because it can reach -1.
      edges.erase(edges.begin() + last--);
      edges.erase(edges.begin() + other);
      break;
    }
  return edges;
}

std::vector<Edge> SortEdges(std::vector<Edge> edges) {
  for (size_t i = 0; i + 2 < edges.size(); ++i) {
    const auto next = edges.begin() + static_cast<std::ptrdiff_t>(i) + 1;
    const auto follower = std::find_if(next, edges.end(), [&](const Edge& edge) { return edge.a == edges[i].b; });
    if (follower != edges.end()) std::iter_swap(next, follower);
  }
  return edges;
}

Path GetPolygon(std::span<const Edge> edges, std::span<const Vec2> points) {
  Path path;
  for (const Edge& edge : edges) {
    if (path.empty() || !Same(points[edge.a], path.back())) path.push_back(points[edge.a]);
    // For edges 0-1, 1-2 and 2-0 the first gives both its points, the second only 2, and the third
    // none, as its end is the front again.
    if (!Same(points[edge.b], path.front())) path.push_back(points[edge.b]);
  }
  return path;
}

// --- outlines

static std::pair<uint32_t, uint32_t> EitherWay(const Edge& edge) { return std::minmax(edge.a, edge.b); }

// Goes on from the end of an edge until it is back at its start, or nothing follows. Takes what it passes.
static Contour TakeContour(std::vector<Edge>& edges) {
  const Edge first = edges.front();
  edges.erase(edges.begin());
  Contour contour{first.a, first.b};
  while (true) {
    const uint32_t current = contour.back();
    const auto next =
        std::ranges::find_if(edges, [&](const Edge& edge) { return edge.a == current || edge.b == current; });
    if (next == edges.end()) return contour;
    // Read before the erase, after which next is no longer valid.
    const uint32_t end = next->a == current ? next->b : next->a;
    edges.erase(next);
    if (end == first.a) return contour;
    contour.push_back(end);
  }
}

std::vector<Contour> ExtractAllContours2D(std::span<const uint32_t> triangles) {
  std::vector<Edge> edges = GetEdges(triangles);
  std::map<std::pair<uint32_t, uint32_t>, int> uses;
  for (const Edge& edge : edges) ++uses[EitherWay(edge)];
  std::erase_if(edges, [&](const Edge& edge) { return uses[EitherWay(edge)] > 1; });
  std::vector<Contour> contours;
  while (!edges.empty()) contours.push_back(TakeContour(edges));
  return contours;
}

// --- convex pieces

static bool IsConvex(const Contour& ring, std::span<const Vec2> points) {
  // Holds the sign of the turns so far. Points in a straight line turn by 0 and are let through.
  float side = 0;
  for (size_t i = 0; i < ring.size(); ++i) {
    const Vec2 a = points[ring[i]], b = points[ring[(i + 1) % ring.size()]], c = points[ring[(i + 2) % ring.size()]];
    const float turn = Cross(b - a, c - b);
    if (turn * side < 0) return false;
    if (turn != 0) side = turn;
  }
  return true;
}

// The ring with another triangle's points; empty when that isn't convex.
static Contour Merged(Contour ring, std::span<const uint32_t> triangle, std::span<const Vec2> points) {
  for (const uint32_t corner : triangle)
    if (!IsIn(corner, ring)) ring.push_back(corner);
  Vec2 middle(0);
  for (const uint32_t corner : ring) middle += points[corner] / static_cast<float>(ring.size());
  const auto angle = [&](uint32_t corner) {
    const Vec2 way = points[corner] - middle;
    return std::atan2(way.y, way.x);
  };
  // Sorted by angle around their middle, the corners go round once, which IsConvex takes for
  // granted as it looks at signs alone. A corner that lies too far in shows as a turn the other
  // way.
  std::ranges::sort(ring, [&](uint32_t a, uint32_t b) { return angle(a) < angle(b); });
  return IsConvex(ring, points) ? ring : Contour();
}

// The neighbours of each triangle, in the order in which they are met.
static std::vector<std::vector<size_t>> FindNeighbours(std::span<const uint32_t> triangles) {
  std::vector<std::vector<size_t>> neighbours(triangles.size() / 3);
  std::map<std::pair<uint32_t, uint32_t>, size_t> owners;
  const std::vector<Edge> edges = GetEdges(triangles);
  for (size_t i = 0; i < edges.size(); ++i) {
    // The first triangle with an edge stays its owner; a third one on the same edge becomes a
    // neighbour of that first one alone.
    const auto [owner, isNew] = owners.try_emplace(EitherWay(edges[i]), i / 3);
    if (isNew) continue;
    neighbours[i / 3].push_back(owner->second);
    neighbours[owner->second].push_back(i / 3);
  }
  return neighbours;
}

std::vector<Contour> MergeTrianglesIntoConvexPolygons(std::span<const Vec2> points,
                                                      std::span<const uint32_t> triangles) {
  const std::vector<std::vector<size_t>> neighbours = FindNeighbours(triangles);
  const auto corners = [&](size_t triangle) { return triangles.subspan(triangle * 3, 3); };
  std::vector<bool> used(neighbours.size());
  std::vector<Contour> polygons;
  for (size_t first = 0; first < neighbours.size(); ++first) {
    if (used[first]) continue;
    used[first] = true;
    Contour& polygon = polygons.emplace_back(corners(first).begin(), corners(first).end());
    // Spreads breadth first. A triangle that is refused stays unused: it may fit when another
    // neighbour reaches it after the polygon has grown, or else it ends up in a later polygon.
    for (std::deque<size_t> reached{first}; !reached.empty(); reached.pop_front())
      for (const size_t next : neighbours[reached.front()]) {
        Contour larger = used[next] ? Contour() : Merged(polygon, corners(next), points);
        if (larger.empty()) continue;
        polygon = std::move(larger);
        used[next] = true;
        reached.push_back(next);
      }
  }
  return polygons;
}

}  // namespace Talvero::Commons::inline Geometry
