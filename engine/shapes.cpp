// Filled outlines with an edge and a band along their upper sides.
#include "engine/describe.h"
#include "engine/draw-list.h"
#include "engine/geometry.h"

namespace Engine {

struct ShapeRenderer::Filling {
  Paths paths;
  std::vector<Corner> corners;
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

// The stretches of an outline that one could stand on.
static void FindTops(Path path, bool solidOnTheLeft, Paths& tops) {
  if (solidOnTheLeft) std::reverse(path.begin(), path.end());
  const size_t count = path.size();
  auto facesUp = [&](size_t i) {
    const Vec2 way = path[(i + 1) % count] - path[i % count];
    return way.x > 0.5f * glm::length(way);
  };
  size_t first = 0;
  while (first < count && facesUp(first)) ++first;
  for (size_t i = first; i < first + count; ++i) {
    if (!facesUp(i)) continue;
    if (i == first || !facesUp(i - 1)) tops.push_back({path[i % count]});
    tops.back().push_back(path[(i + 1) % count]);
  }
}

const ShapeRenderer::Filling& ShapeRenderer::Filled() {
  if (filling && filling->paths == paths) return *filling;
  filling = std::make_shared<Filling>();
  filling->paths = paths;
  filling->triangles = Triangulate(paths);
  for (const Path& path : paths)
    if (path.size() > 2) FindTops(path, SolidOnTheLeft(paths, path), filling->tops);
  for (const Path& path : paths)
    for (const Vec2 point : path) filling->corners.push_back({point, pattern ? point / pattern->size : Vec2(0), {}});
  return *filling;
}

Box ShapeRenderer::LocalBounds() const {
  if (paths.empty() || paths[0].empty()) return {};
  Box box{paths[0][0], paths[0][0]};
  for (const Path& path : paths)
    for (const Vec2 point : path) box.Include(point);
  return {box.min - edgeWidth / 2, box.max + edgeWidth / 2};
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
  const Filling& filled = Filled();
  const Color own = list.color;
  list.color = own * fill;
  list.AddTriangles(pattern ? list.PatternOf(*pattern) : Picture{}, filled.corners, filled.triangles);
  list.color = own;
  if (topWidth > 0 && top.a > 0) {
    const Color shade = top * Color{0.75f, 0.75f, 0.8f};
    for (const Path& line : filled.tops) AddTop(list, line, topWidth * 1.3f, shade);
    for (const Path& line : filled.tops) AddTop(list, line, topWidth, top);
  }
  const bool edged = edgeWidth > 0 && edge.a > 0;
  for (const Path& path : paths) list.AddLine(path, edged ? edgeWidth : list.Pixel(), edged ? edge : fill, true);
}

REGISTER(ShapeRenderer)

}  // namespace Engine
