// Filled outlines with an edge and a band along their upper sides.
#include "engine/describe.h"
#include "engine/draw-list.h"
#include "engine/geometry.h"

namespace Engine {

struct Mesh::Filling {
  Paths paths;
  std::vector<Vec2> points;
  std::vector<uint32_t> triangles;
  Paths tops;  // open lines where the outline faces up, from left to right
};

// A hole runs the other way round than an outline, whichever way either was authored.
static bool SolidOnTheLeft(const Paths& paths, const Path& path) {
  bool solid = SignedArea(path) > 0;
  for (const Path& other : paths)
    if (&other != &path && Contains(other, path[0])) solid = !solid;
  return solid;
}

static bool LiesOn(const Paths& outlines, Vec2 point) {
  constexpr float Near = 0.01f;
  for (const Path& path : outlines)
    for (size_t i = 0; i < path.size(); ++i) {
      const Vec2 start = path[i], way = path[(i + 1) % path.size()] - start;
      const float part = Clamp01(glm::dot(point - start, way) / std::max(glm::dot(way, way), Near * Near));
      if (glm::distance(point, start + way * part) < Near) return true;
    }
  return false;
}

// The stretches of an outline that one could stand on, as far as something has grown there.
static void FindTops(Path path, bool solidOnTheLeft, const Paths& grown, Paths& tops) {
  if (solidOnTheLeft) std::reverse(path.begin(), path.end());
  const size_t count = path.size();
  auto facesUp = [&](size_t i) {
    const Vec2 start = path[i % count], way = path[(i + 1) % count] - start;
    return way.x > 0.5f * glm::length(way) && (grown.empty() || LiesOn(grown, start + way * 0.5f));
  };
  size_t first = 0;
  while (first < count && facesUp(first)) ++first;
  for (size_t i = first; i < first + count; ++i) {
    if (!facesUp(i)) continue;
    if (i == first || !facesUp(i - 1)) tops.push_back({path[i % count]});
    tops.back().push_back(path[(i + 1) % count]);
  }
}

const Mesh::Filling& Mesh::Filled() const {
  if (filling && filling->paths == paths) return *filling;
  filling = std::make_shared<Filling>();
  filling->paths = paths;
  filling->triangles = Triangulate(paths);
  for (const Path& path : paths) {
    if (path.size() > 2) FindTops(path, SolidOnTheLeft(paths, path), grown, filling->tops);
    filling->points.insert(filling->points.end(), path.begin(), path.end());
  }
  return *filling;
}

std::span<const Vec2> Mesh::Points() const { return Filled().points; }
std::span<const uint32_t> Mesh::Triangles() const { return Filled().triangles; }

const Mesh& ShapeRenderer::Shape() const {
  if (mesh) return *mesh;
  if (own.paths != paths) own.paths = paths, own.grown = grown;
  return own;
}

Box ShapeRenderer::LocalBounds() const {
  const std::span<const Vec2> points = Shape().Points();
  if (points.empty()) return {};
  Box box{points[0], points[0]};
  for (const Vec2 point : points) box.Include(point);
  const float edge = surface ? surface->edgeWidth / 2 : 0;
  return {box.min - edge, box.max + edge};
}

// The line moved down into the shape by half the band's width, and as much shorter, so that the band ends at the walls.
static void AddTop(DrawList& list, const Path& line, float width, Color color) {
  static std::vector<Vec2> inside;
  inside.clear();
  const float half = width / 2;
  for (size_t i = 0; i < line.size(); ++i) {
    const Vec2 in = i > 0 ? Normalized(line[i] - line[i - 1]) : Vec2(0);
    const Vec2 out = i + 1 < line.size() ? Normalized(line[i + 1] - line[i]) : Vec2(0);
    const Vec2 way = Normalized(in + out), down(way.y, -way.x);
    const float stretch = i > 0 && i + 1 < line.size() ? 1 / std::max(glm::dot(way, in), 0.3f) : 1;
    const float shorter = i == 0 ? half : i + 1 == line.size() ? -half : 0;
    inside.push_back(line[i] + down * half * stretch + way * shorter);
  }
  list.AddLine(inside, width, color);
}

void ShapeRenderer::Draw(DrawList& list) {
  static const Surface Plain{};
  static std::vector<Corner> corners;
  const Surface& look = surface ? *surface : Plain;
  const Mesh::Filling& filling = Shape().Filled();

  corners.clear();
  for (const Vec2 point : filling.points)
    corners.push_back({point, look.pattern ? point / look.pattern->size + look.pattern->pivot : Vec2(0), {}});
  const Color own = list.color;
  list.color = own * look.fill;
  list.AddTriangles(look.pattern ? list.PatternOf(*look.pattern) : Picture{}, corners, filling.triangles);
  list.color = own;

  if (look.topWidth > 0 && look.top.a > 0) {
    if (look.topEdge.a > 0)
      for (const Path& line : filling.tops) AddTop(list, line, look.topWidth * 1.3f, look.topEdge);
    for (const Path& line : filling.tops) AddTop(list, line, look.topWidth, look.top);
  }
  const bool edged = surface && look.edgeWidth > 0 && look.edge.a > 0;
  for (const Path& path : filling.paths)
    list.AddLine(path, edged ? look.edgeWidth : list.Pixel(), edged ? look.edge : look.fill, true);
}

REGISTER(Mesh)
REGISTER(Surface)
REGISTER(ShapeRenderer)

}  // namespace Engine
