// Filled outlines with an edge, a band along their upper sides, and pictures that hang from it or lie inside.
#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"
#include "engine/geometry.h"

namespace Engine {

// Where an outline faces up, from left to right: an open line, and how wide the band is at each of its points, 0..1.
struct Top {
  Path line;
  std::vector<float> widths;
  bool risesBefore = false, risesAfter = false;  // the outline goes on upwards there
};

struct Mesh::Filling {
  Paths paths;
  std::vector<Vec2> points;
  std::vector<uint32_t> triangles;
  std::vector<Top> tops;
};

// A hole runs the other way round than an outline, whichever way either was authored.
static bool SolidOnTheLeft(const Paths& paths, const Path& path) {
  bool solid = SignedArea(path) > 0;
  for (const Path& other : paths)
    if (&other != &path && Contains(other, path[0])) solid = !solid;
  return solid;
}

// The edges of outlines, sorted into upright columns: a question about a place looks only at those around it.
class Edges {
 public:
  explicit Edges(const Paths& outlines) {
    Box box = Nowhere;
    for (const Path& path : outlines)
      for (const Vec2 point : path) box.Include(point);
    if (box == Nowhere) return;
    left = box.min.x;
    columns.resize(size_t(box.max.x - left) + 1);
    for (const Path& path : outlines)
      for (size_t i = 0; i < path.size(); ++i) Add(path[i], path[(i + 1) % path.size()]);
  }

  // Whether a place is filled: neither outside nor in a hole.
  bool Surround(Vec2 place) const {
    bool inside = false;
    for (const Edge& edge : Around(place.x, 0).front())
      if ((edge.start.x > place.x) != (edge.start.x + edge.way.x > place.x))
        inside ^= place.y < edge.start.y + edge.way.y * (place.x - edge.start.x) / edge.way.x;
    return inside;
  }

  bool LieNear(Vec2 place, float distance) const {
    for (const std::vector<Edge>& column : Around(place.x, distance))
      for (const Edge& edge : column) {
        const float part =
            Clamp01(glm::dot(place - edge.start, edge.way) / std::max(glm::dot(edge.way, edge.way), 1e-4f));
        if (glm::distance(place, edge.start + edge.way * part) < distance) return true;
      }
    return false;
  }

 private:
  struct Edge {
    Vec2 start, way;
  };

  size_t ColumnAt(float x) const { return size_t(std::clamp(x - left, 0.0f, float(columns.size() - 1))); }
  std::span<const std::vector<Edge>> Around(float x, float distance) const {
    static const std::vector<Edge> none;
    if (columns.empty()) return {&none, 1};
    const size_t first = ColumnAt(x - distance), last = ColumnAt(x + distance);
    return std::span(columns).subspan(first, last - first + 1);
  }
  void Add(Vec2 start, Vec2 end) {
    const auto [from, to] = std::minmax(start.x, end.x);
    for (size_t i = ColumnAt(from); i <= ColumnAt(to); ++i) columns[i].push_back({start, end - start});
  }

  float left = 0;
  std::vector<std::vector<Edge>> columns;  // each is 1 wide
};

// The band thins out where it gets steep, and runs out slowly towards that and towards walls. Above a drop it ends.
static void SetWidths(Top& top) {
  Path& line = top.line;
  if (line.size() > 2 || top.risesBefore || top.risesAfter) {  // long stretches need points to widen at
    Path split{line[0]};
    for (size_t i = 1; i < line.size(); ++i) {
      const int pieces = int(std::ceil(glm::distance(line[i - 1], line[i])));
      for (int k = 1; k <= pieces; ++k) split.push_back(Lerp(line[i - 1], line[i], float(k) / float(pieces)));
    }
    line = std::move(split);
  }
  const size_t last = line.size() - 1;
  for (size_t i = 0; i <= last; ++i) {
    const Vec2 in = line[i] - line[i > 0 ? i - 1 : 0], out = line[i < last ? i + 1 : last] - line[i];
    const float part = Clamp01((Normalized(Normalized(in) + Normalized(out)).x - 0.4f) / 0.35f);
    top.widths.push_back(part * part * (3 - 2 * part));
  }
  const auto limit = [&](size_t i, size_t by) {
    top.widths[i] = std::min(top.widths[i], top.widths[by] + glm::distance(line[i], line[by]));
  };
  if (top.risesBefore) top.widths[0] *= 0.3f;
  if (top.risesAfter) top.widths[last] *= 0.3f;
  for (size_t i = 1; i <= last; ++i) limit(i, i - 1);
  for (size_t i = last; i > 0; --i) limit(i - 1, i);
}

// The stretches of an outline that one could stand on, as far as something has grown there. Rounding moves it a little.
static void FindTops(Path path, bool solidOnTheLeft, const Edges* grown, std::vector<Top>& tops) {
  if (solidOnTheLeft) std::ranges::reverse(path);
  const size_t count = path.size();
  std::vector<bool> facesUp(count);
  for (size_t i = 0; i < count; ++i) {
    const Vec2 start = path[i], way = path[(i + 1) % count] - start;
    facesUp[i] = way.x > 0.4f * glm::length(way) && (!grown || grown->LieNear(start + way * 0.5f, 0.08f));
  }
  const size_t first = std::ranges::find(facesUp, false) - facesUp.begin();
  for (size_t i = first; i < first + count; ++i) {
    if (!facesUp[i % count]) continue;
    const Vec2 start = path[i % count], end = path[(i + 1) % count];
    if (i == first || !facesUp[(i - 1) % count])
      tops.push_back({.line = {start}, .widths = {}, .risesBefore = path[(i + count - 1) % count].y > start.y});
    tops.back().line.push_back(end);
    tops.back().risesAfter = path[(i + 2) % count].y > end.y;
  }
}

const Mesh::Filling& Mesh::Filled() const {
  if (filling && filling->paths == paths) return *filling;
  filling = std::make_shared<Filling>();
  filling->paths = paths;
  filling->triangles = Triangulate(paths);
  const Edges grownEdges(grown);
  for (const Path& path : paths) {
    if (path.size() > 2)
      FindTops(path, SolidOnTheLeft(paths, path), grown.empty() ? nullptr : &grownEdges, filling->tops);
    filling->points.insert(filling->points.end(), path.begin(), path.end());
  }
  for (Top& top : filling->tops) SetWidths(top);
  return *filling;
}

std::span<const Vec2> Mesh::Points() const { return Filled().points; }
std::span<const uint32_t> Mesh::Triangles() const { return Filled().triangles; }

// More points where an outline bends, so that no corners are seen. It still runs through all that it has. What is level
// stays so, because things stand there, and so does what is long, like a tunnel: it would bend too far from its
// collider. What turns sharply is meant to be a corner.
static Path Rounded(const Path& path) {
  constexpr float Corner = 65 * ToRadians, Step = 6 * ToRadians, Long = 2;
  const size_t count = path.size();
  const auto way = [&](size_t i) { return path[(i + 1) % count] - path[i % count]; };
  const auto staysStraight = [](Vec2 way) { return std::abs(way.y) < 0.005f || glm::length(way) > Long; };
  const auto turn = [](Vec2 from, Vec2 to) { return std::atan2(Cross(from, to), glm::dot(from, to)); };
  // Where the line comes from at a point, and where it goes: the same unless there is a corner.
  const auto directions = [&](size_t i) -> std::pair<Vec2, Vec2> {
    const Vec2 in = way(i + count - 1), out = way(i);
    const float whole = turn(in, out), lengths = std::max(glm::length(in) + glm::length(out), 1e-6f);
    if (std::abs(whole) > Corner || (staysStraight(in) && staysStraight(out))) return {Normalized(in), Normalized(out)};
    const float part = staysStraight(in) ? 0 : staysStraight(out) ? 1 : glm::length(out) / lengths;
    const Vec2 direction = Rotated(Normalized(in), whole * part * ToDegrees);
    return {direction, direction};
  };
  Path round;
  for (size_t i = 0; i < count; ++i) {
    const Vec2 straight = way(i), from = directions(i).second, to = directions(i + 1).first;
    const float bend = std::abs(turn(from, straight)) + std::abs(turn(straight, to)), length = glm::length(straight);
    const int steps = std::clamp(int(std::ceil(bend / Step)), 1, 10);
    for (int k = 0; k < steps; ++k) {
      const float t = float(k) / float(steps), left = 1 - t;
      round.push_back(path[i] + straight * (t * t * (3 - 2 * t)) + (from * left - to * t) * (length * t * left));
    }
  }
  return round;
}

const Mesh& ShapeRenderer::Shape() const {
  if (mesh) return *mesh;
  const bool isRound = surface && surface->round;
  if (!isRound) angular.clear();
  Paths& known = isRound ? angular : own.paths;
  if (known == paths) return own;
  known = paths;
  own.grown = grown;
  if (isRound) {
    own.paths.clear();
    for (const Path& path : paths) own.paths.push_back(Rounded(path));
  }
  return own;
}

Box ShapeRenderer::LocalBounds() const {
  const std::span<const Vec2> points = Shape().Points();
  if (points.empty()) return {};
  Box box = Nowhere;
  for (const Vec2 point : points) box.Include(point);
  const float beyond = surface ? edge * surface->edgeWidth / 2 : 0;
  return {box.min - beyond, box.max + beyond};
}

// --- pictures on it

// A picture in upright strips, so that it can follow a line.
struct Trimming {
  static constexpr size_t Strips = 4;
  const Sprite* sprite;
  std::array<Vec2, Strips + 1> low, high;
};

struct Trimmings {
  std::shared_ptr<const void> shape;
  std::shared_ptr<const Surface> surface;
  uint32_t seed = 0;
  std::vector<Trimming> all;

  // 0..1 by chance, and always the same for a place.
  float Lot(int x, int y, uint32_t what) const {
    uint32_t lot = uint32_t(x) * 0x9e3779b1u ^ uint32_t(y) * 0x85ebca77u ^ (what + seed) * 0xc2b2ae3du;
    for (const uint32_t factor : {0x2c1b3c6du, 0x297a2d39u}) lot = (lot ^ lot >> 15) * factor;
    return float((lot ^ lot >> 15) >> 8) / float(1 << 24);
  }
};

// Every ground has stones of its own. What is cut out of it doesn't change them.
static uint32_t SeedOf(const Paths& grown) {
  uint32_t seed = 0;
  for (const Path& path : grown)
    for (const Vec2 point : path) seed = seed * 31 + uint32_t(RoundToInt(point.x * 4) + 1000 * RoundToInt(point.y * 4));
  return seed;
}

// One of the first most often, the last one seldom.
static const Sprite& Drawn(const std::vector<std::shared_ptr<Sprite>>& sprites, float lot, float another) {
  return *sprites[std::min(size_t(lot * another * float(sprites.size())), sprites.size() - 1)];
}

// Tufts and icicles: they follow the band, hang straight down and shrink with it.
static void AddFringe(const Top& top, const Edges& outlines, Trimmings& trimmings) {
  constexpr float Apart = 0.6f;
  const Path& line = top.line;
  for (int cell = int(std::floor(line[0].x / Apart)); float(cell) * Apart < line.back().x; ++cell) {
    const auto lot = [&](uint32_t what) { return trimmings.Lot(cell, 0, what); };
    const Sprite& sprite = Drawn(trimmings.surface->fringe, lot(1), lot(9));
    const float middle = (float(cell) + 0.15f + 0.7f * lot(0)) * Apart, size = 0.8f + 0.4f * lot(2);
    const float half = (lot(3) < 0.5f ? 0.5f : -0.5f) * size * sprite.size.x;
    if (middle - std::abs(half) < line[0].x || middle + std::abs(half) > line.back().x) continue;
    Trimming tuft{&sprite, {}, {}};
    for (size_t i = 0; i <= Trimming::Strips; ++i) {
      const float x = middle + half * (2 * float(i) / Trimming::Strips - 1);
      const auto after = std::lower_bound(line.begin() + 1, line.end() - 1, x, [](Vec2 p, float x) { return p.x < x; });
      const size_t next = after - line.begin();
      const float part = Clamp01((x - line[next - 1].x) / (line[next].x - line[next - 1].x));
      const float height = sprite.size.y * size * Lerp(top.widths[next - 1], top.widths[next], part);
      tuft.low[i] = Lerp(line[next - 1], line[next], part) - Vec2(0, height * sprite.pivot.y);
      tuft.high[i] = tuft.low[i] + Vec2(0, height);
    }
    const Vec2 way = tuft.low.back() - tuft.low.front();
    const bool isSteep = std::abs(way.y) > (sprite.pivot.y < 1 ? 0.25f : 0.7f) * std::abs(way.x);
    if (!isSteep && outlines.Surround(tuft.low[Trimming::Strips / 2] - Vec2(0, 0.1f))) trimmings.all.push_back(tuft);
  }
}

// Stones and lost things: whole, and well below the surface.
static void AddBuried(const Box& bounds, const Edges& outlines, Trimmings& trimmings) {
  constexpr Vec2 Room(2.3f, 1.5f);
  for (int row = int(std::floor(bounds.min.y / Room.y)); float(row) * Room.y < bounds.max.y; ++row)
    for (int column = int(std::floor(bounds.min.x / Room.x)); float(column) * Room.x < bounds.max.x; ++column) {
      const auto lot = [&](uint32_t what) { return trimmings.Lot(column, row, what); };
      if (lot(4) < 0.5f) continue;
      const Vec2 at = (Vec2(column, row) + 0.2f + 0.6f * Vec2(lot(5), lot(6))) * Room;
      const Sprite& sprite = Drawn(trimmings.surface->buried, lot(7), lot(9));
      if (!outlines.Surround(at) || outlines.LieNear(at, 0.5f + glm::length(sprite.size) / 2)) continue;
      const Placement lying = Placement::At(at, 50 * lot(8) - 25, sprite.size);
      Trimming& thing = trimmings.all.emplace_back(Trimming{&sprite, {}, {}});
      for (size_t i = 0; i <= Trimming::Strips; ++i) {
        thing.low[i] = lying.Point({float(i) / Trimming::Strips - 0.5f, -0.5f});
        thing.high[i] = thing.low[i] + lying.y;
      }
    }
}

// A picture's place tells which it is and how it lies. So a cut takes away those that it reaches, and moves no other.
const Trimmings& ShapeRenderer::Trimmed() const {
  const std::shared_ptr<Mesh::Filling>& filling = Shape().filling;
  if (trimmings && trimmings->shape == filling && trimmings->surface == surface) return *trimmings;
  trimmings = std::make_shared<Trimmings>(Trimmings{filling, surface, SeedOf(grown), {}});
  const Edges outlines(filling->paths);
  if (!surface->fringe.empty())
    for (const Top& top : filling->tops) AddFringe(top, outlines, *trimmings);
  if (!surface->buried.empty()) AddBuried(LocalBounds(), outlines, *trimmings);
  // The same pictures one after the other take fewer calls to the graphics card.
  std::ranges::stable_sort(trimmings->all,
                           [](const Trimming& a, const Trimming& b) { return a.sprite->name < b.sprite->name; });
  return *trimmings;
}

static void AddTrimmings(DrawList& list, const Trimmings& trimmings, bool hanging) {
  static constexpr auto triangles = [] {
    std::array<uint32_t, 6 * Trimming::Strips> indices{};
    for (uint32_t i = 0; i < indices.size(); ++i) indices[i] = i / 6 * 2 + std::array{0, 1, 2, 1, 3, 2}[i % 6];
    return indices;
  }();
  std::array<Corner, 2 * Trimming::Strips + 2> corners;
  for (const Trimming& one : trimmings.all) {
    if ((one.sprite->pivot.y == 1) != hanging) continue;
    for (size_t i = 0; i <= Trimming::Strips; ++i) {
      corners[2 * i] = {one.low[i], {float(i) / Trimming::Strips, 0}, {}};
      corners[2 * i + 1] = {one.high[i], {float(i) / Trimming::Strips, 1}, {}};
    }
    list.AddTriangles(list.PictureOf(*one.sprite, one.sprite->size), corners, triangles);
  }
}

// --- all of it

// The line moved down into the shape by half the band's width, and as much shorter, so that the band ends at the walls.
static void AddTop(DrawList& list, const Top& top, float width, Color color) {
  static std::vector<LinePoint> inside;
  inside.clear();
  const Path& line = top.line;
  for (size_t i = 0; i < line.size(); ++i) {
    const Vec2 in = i > 0 ? Normalized(line[i] - line[i - 1]) : Vec2(0);
    const Vec2 out = i + 1 < line.size() ? Normalized(line[i + 1] - line[i]) : Vec2(0);
    const Vec2 way = Normalized(in + out), down(way.y, -way.x);
    const float half = width / 2 * top.widths[i];
    const float stretch = i > 0 && i + 1 < line.size() ? 1 / std::max(glm::dot(way, in), 0.3f) : 1;
    const float shorter = i == 0 ? half : i + 1 == line.size() ? -half : 0;
    inside.push_back({line[i] + down * half * stretch + way * shorter, 2 * half, color});
  }
  list.AddLine(inside);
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
      for (const Top& top : filling.tops) AddTop(list, top, look.topWidth * 1.3f, look.topEdge);
    for (const Top& top : filling.tops) AddTop(list, top, look.topWidth, look.top);
  }
  const bool isTrimmed = !look.fringe.empty() || !look.buried.empty();
  if (isTrimmed) AddTrimmings(list, Trimmed(), true);
  const bool edged = surface && look.edgeWidth > 0 && look.edge.a > 0;
  for (const Path& path : filling.paths)
    list.AddLine(path, edged ? edge * look.edgeWidth : list.Pixel(), edged ? look.edge : look.fill, true);
  if (isTrimmed) AddTrimmings(list, Trimmed(), false);  // what stands on it covers the edge
}

REGISTER(Mesh)
REGISTER(Surface)
REGISTER(ShapeRenderer)

}  // namespace Engine
