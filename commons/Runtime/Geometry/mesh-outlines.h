// From triangles to outlines. Triangles are three indices each into a list of points, as Mesh::Triangles() has them.
#pragma once

#include "commons/talvero.h"
#include "engine/geometry.h"

namespace Talvero::Commons::inline Geometry {

// Between two points, by their indices.
struct Edge {
  uint32_t a, b;
  Edge Reversed() const { return {b, a}; }
  bool operator==(const Edge&) const = default;
};
using Contour = std::vector<uint32_t>;  // closed, by the points' indices

std::vector<Edge> GetEdges(std::span<const uint32_t> triangles);  // three of each

// Without those that run both ways, which lie between two triangles.
std::vector<Edge> FindBoundary(std::vector<Edge> edges);

// Each followed by one that begins where it ends, if there is one.
std::vector<Edge> SortEdges(std::vector<Edge> edges);

// Along sorted edges, each point once.
Path GetPolygon(std::span<const Edge> edges, std::span<const Vec2> points);

// All outlines of the triangles, those of holes too, whichever way round the triangles are.
std::vector<Contour> ExtractAllContours2D(std::span<const uint32_t> triangles);

// Neighbours together, as long as what they make up is convex. Merged pieces turn counter-clockwise.
std::vector<Contour> MergeTrianglesIntoConvexPolygons(std::span<const Vec2> points,
                                                      std::span<const uint32_t> triangles);

}  // namespace Talvero::Commons::inline Geometry
