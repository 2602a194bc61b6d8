#include "engine/geometry.h"
#include "engine/lists.h"

#include <cmath>
#include <glm/gtc/noise.hpp>
#include <numeric>
#include <polyclipping/clipper.hpp>
#include <stdexcept>

namespace Engine {

namespace {

constexpr float Sliver = 1e-6f;    // twice the area of a triangle too thin to count
constexpr double ClipUnits = 100;  // per metre: the clipper counts in whole hundredths

float Turn(Vec2 a, Vec2 b, Vec2 c) { return Cross(b - a, c - b); }  // positive when a, b, c turn left

ClipperLib::Paths ToClipper(const Paths& paths) {
  ClipperLib::Paths result;
  result.reserve(paths.size());
  for (const Path& path : paths) {
    ClipperLib::Path& converted = result.emplace_back();
    converted.reserve(path.size());
    for (Vec2 point : path) {
      if (!IsFinite(point)) throw std::invalid_argument("An outline has a point that isn't finite.");
      converted.emplace_back(std::llrint(point.x * ClipUnits), std::llrint(point.y * ClipUnits));
    }
  }
  return result;
}

Paths FromClipper(const ClipperLib::Paths& paths) {
  Paths result;
  result.reserve(paths.size());
  for (const ClipperLib::Path& path : paths) {
    Path& converted = result.emplace_back();
    converted.reserve(path.size());
    for (const ClipperLib::IntPoint& point : path)
      converted.emplace_back(float(double(point.X) / ClipUnits), float(double(point.Y) / ClipUnits));
  }
  return result;
}

// Judged by the middles of its edges, because outlines may touch at corners.
bool LiesWithin(const Path& inner, const Path& outer) {
  size_t inside = 0;
  for (size_t i = 0; i < inner.size(); i++)
    inside += Contains(outer, (inner[i] + inner[(i + 1) % inner.size()]) * 0.5f);
  return inside * 2 > inner.size();
}

// For each path those that it lies in. Within an odd number of others it is a hole.
std::vector<std::vector<size_t>> FindAround(const Paths& paths) {
  std::vector<std::vector<size_t>> around(paths.size());
  if (paths.size() < 2) return around;
  for (size_t i = 0; i < paths.size(); i++)
    for (size_t j = 0; j < paths.size(); j++)
      if (i != j && LiesWithin(paths[i], paths[j])) around[i].push_back(j);
  return around;
}

// Cuts outlines into convex pieces by taking away one corner after the other. Each corner is added to the piece that
// was cut off next to it, as long as that one stays convex.
class PieceCutter {
 public:
  PieceCutter(const Paths& paths, size_t mostCorners) : most(mostCorners) {
    std::vector<uint32_t> first(paths.size());
    for (size_t i = 0; i < paths.size(); i++) {
      first[i] = uint32_t(points.size());
      points.insert(points.end(), paths[i].begin(), paths[i].end());
    }
    const auto around = FindAround(paths);
    for (size_t i = 0; i < paths.size(); i++) {
      if (around[i].size() % 2 != 0 || paths[i].size() < 3) continue;
      std::vector<Outline> holes;
      for (size_t j = 0; j < paths.size(); j++)
        if (around[j].size() == around[i].size() + 1 && IsIn(i, around[j]))
          holes.push_back(MakeOutline(paths[j], first[j], false));
      Outline outline = MakeOutline(paths[i], first[i], true);
      area += Area(outline);
      for (const Outline& hole : holes) area += Area(hole);
      OpenHoles(outline, holes);
      Cut(outline);
    }
  }

  std::vector<Vec2> points;  // of all paths
  std::vector<std::vector<uint32_t>> pieces;
  float area = 0;  // that the pieces should fill

 private:
  using Outline = std::vector<uint32_t>;  // a closed outline as indices into the points
  static constexpr uint32_t None = ~0u;

  Outline MakeOutline(const Path& path, uint32_t first, bool leftTurning) {
    Outline outline(path.size());
    std::iota(outline.begin(), outline.end(), first);
    if ((SignedArea(path) > 0) != leftTurning) std::ranges::reverse(outline);
    return outline;
  }

  float Area(const Outline& outline) const {
    float sum = 0;
    for (size_t i = 1; i + 1 < outline.size(); i++)
      sum += Cross(points[outline[i]] - points[outline[0]], points[outline[i + 1]] - points[outline[0]]);
    return sum / 2;
  }

  // Joins holes to the outline around them, each by a cut of no width, starting with the rightmost.
  void OpenHoles(Outline& outline, std::vector<Outline>& holes) {
    auto rightmost = [&](const Outline& hole) {
      return std::ranges::max_element(hole, [&](auto a, auto b) { return points[a].x < points[b].x; });
    };
    std::ranges::stable_sort(
        holes, [&](const Outline& a, const Outline& b) { return points[*rightmost(a)].x > points[*rightmost(b)].x; });
    for (Outline& hole : holes) {
      if (hole.size() < 3) continue;
      std::rotate(hole.begin(), hole.begin() + (rightmost(hole) - hole.begin()), hole.end());
      size_t bridge = FindBridge(outline, points[hole[0]], points[hole[1]]);
      if (bridge == outline.size()) continue;
      hole.push_back(hole[0]);
      hole.push_back(outline[bridge]);
      outline.insert(outline.begin() + bridge + 1, hole.begin(), hole.end());
    }
  }

  // The corner of the outline that a hole's rightmost point can see to its right, with nothing in between.
  size_t FindBridge(const Outline& outline, Vec2 from, Vec2 nextInHole) {
    for (size_t i = 0; i < outline.size(); i++)  // they may touch
      if (points[outline[i]] == from && OpensTowards(outline, i, nextInHole)) return i;

    size_t best = outline.size();
    float nearest = INFINITY;
    Vec2 hit{0};
    for (size_t i = 0; i < outline.size(); i++) {  // the edge that a ray to the right meets first
      size_t next = (i + 1) % outline.size();
      Vec2 a = points[outline[i]], b = points[outline[next]];
      if (a.y > from.y || b.y < from.y || a.y == b.y) continue;
      float x = a.x + (from.y - a.y) / (b.y - a.y) * (b.x - a.x);
      if (x < from.x || x - from.x >= nearest) continue;
      nearest = x - from.x;
      hit = {x, from.y};
      best = a.x > b.x ? i : next;
    }
    if (best == outline.size()) return best;

    // Corners that stand between the point and that edge's end hide it: then the one at the flattest angle is seen.
    Vec2 end = points[outline[best]];
    float flattest = INFINITY;
    for (size_t i = 0; i < outline.size(); i++) {
      Vec2 point = points[outline[i]];
      if (point.x < from.x || !InTriangle(from, hit, end, point)) continue;
      float slope = std::abs(point.y - from.y) / std::max(point.x - from.x, 1e-9f);
      if (slope > flattest || (slope == flattest && point.x >= points[outline[best]].x)) continue;
      if (!OpensTowards(outline, i, from)) continue;
      flattest = slope;
      best = i;
    }
    return best;
  }

  // Whether a point lies on the solid side of an outline's corner. Corners on earlier cuts exist twice, once for each
  // side.
  bool OpensTowards(const Outline& outline, size_t corner, Vec2 point) {
    Vec2 before = points[outline[(corner + outline.size() - 1) % outline.size()]], at = points[outline[corner]],
         after = points[outline[(corner + 1) % outline.size()]];
    bool leftOfFirst = Cross(at - before, point - at) >= 0, leftOfSecond = Cross(after - at, point - at) >= 0;
    return Turn(before, at, after) >= 0 ? leftOfFirst && leftOfSecond : leftOfFirst || leftOfSecond;
  }

  static bool InTriangle(Vec2 a, Vec2 b, Vec2 c, Vec2 point) {
    float ab = Cross(b - a, point - a), bc = Cross(c - b, point - b), ca = Cross(a - c, point - c);
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
  }

  struct Corner {
    uint32_t point, before, after;
    uint32_t piece;  // what was cut off beyond the edge to the next corner
    bool hollow;     // turns right: only such corners can lie within the triangle of another one
  };

  void Cut(const Outline& outline) {
    ring.resize(outline.size());
    auto count = uint32_t(outline.size());
    for (uint32_t i = 0; i < count; i++) ring[i] = {outline[i], (i + count - 1) % count, (i + 1) % count, None, false};
    hollow.clear();
    for (uint32_t i = 0; i < count; i++)
      if (ring[i].hollow = TurnAt(ring[i]) <= 0; ring[i].hollow) hollow.push_back(i);

    uint32_t at = 0;
    for (uint32_t left = count, tried = 0; left > 2;) {
      Corner& corner = ring[at];
      bool stuck = tried > left;  // the outline crosses itself: go on with any corner
      if (!stuck && !CanCut(corner)) {
        at = corner.after;
        tried++;
        continue;
      }
      if (TurnAt(corner) > Sliver) AddTriangle(corner);
      Corner &before = ring[corner.before], &after = ring[corner.after];
      before.after = corner.after;
      after.before = corner.before;
      corner.hollow = false;
      if (before.hollow) before.hollow = TurnAt(before) <= 0;
      if (after.hollow) after.hollow = TurnAt(after) <= 0;
      at = corner.after;
      left--;
      tried = 0;
    }
  }

  float TurnAt(const Corner& corner) {
    return Turn(points[ring[corner.before].point], points[corner.point], points[ring[corner.after].point]);
  }

  bool CanCut(const Corner& corner) {
    if (corner.hollow) return TurnAt(corner) == 0;
    Vec2 a = points[ring[corner.before].point], b = points[corner.point], c = points[ring[corner.after].point];
    Vec2 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
    for (size_t i = 0; i < hollow.size();) {
      if (!ring[hollow[i]].hollow) {  // no longer, or cut off
        hollow[i] = hollow.back();
        hollow.pop_back();
        continue;
      }
      Vec2 point = points[ring[hollow[i++]].point];
      if (point.x < low.x || point.x > high.x || point.y < low.y || point.y > high.y) continue;
      if (point != a && point != b && point != c && InTriangle(a, b, c, point)) return false;
    }
    return true;
  }

  void AddTriangle(const Corner& corner) {
    Corner &before = ring[corner.before], &after = ring[corner.after];
    if (Extend(before.piece, corner.point, before.point, after.point)) return;
    if (Extend(corner.piece, after.point, corner.point, before.point)) {
      before.piece = corner.piece;
      return;
    }
    before.piece = uint32_t(pieces.size());
    pieces.push_back({before.point, corner.point, after.point});
  }

  // Puts a new corner between two neighbours of a piece, unless that makes it hollow or gives it too many.
  bool Extend(uint32_t index, uint32_t from, uint32_t to, uint32_t added) {
    if (index == None || pieces[index].size() >= most) return false;
    std::vector<uint32_t>& piece = pieces[index];
    size_t count = piece.size(), i = std::ranges::find(piece, from) - piece.begin();
    size_t next = (i + 1) % count;
    if (i == count || piece[next] != to) return false;
    if (Turn(points[piece[(i + count - 1) % count]], points[from], points[added]) <= Sliver) return false;
    if (Turn(points[added], points[to], points[piece[(next + 1) % count]]) <= Sliver) return false;
    piece.insert(piece.begin() + i + 1, added);
    return true;
  }

  size_t most;  // corners of a piece
  std::vector<Corner> ring;
  std::vector<uint32_t> hollow;
};

}  // namespace

bool IsFinite(Vec2 point) { return std::isfinite(point.x) && std::isfinite(point.y); }

float SignedArea(const Path& path) {
  float sum = 0;
  for (size_t i = 1; i + 1 < path.size(); i++) sum += Cross(path[i] - path[0], path[i + 1] - path[0]);
  return sum / 2;
}

bool Contains(const Path& path, Vec2 point) {
  bool inside = false;
  for (size_t i = 0, last = path.size() - 1; i < path.size(); last = i++) {
    Vec2 a = path[last], b = path[i];
    if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x))
      inside = !inside;
  }
  return inside;
}

Path Cleaned(const Path& path, float closest) {
  Path kept;
  for (Vec2 point : path)
    if (IsFinite(point)) kept.push_back(point);

  // A point goes when it is too close to the one before, or hardly beside the line between its neighbours.
  auto idle = [&](size_t i) {
    Vec2 before = kept[(i + kept.size() - 1) % kept.size()], at = kept[i], after = kept[(i + 1) % kept.size()];
    if (glm::distance(before, at) < closest) return true;
    return std::abs(Cross(after - before, at - before)) <= glm::distance(before, after) * closest * 0.1f;
  };
  for (size_t i = 0, sound = 0; kept.size() > 2 && sound < kept.size();) {
    i %= kept.size();
    if (idle(i)) {
      kept.erase(kept.begin() + i);
      sound = 0;
      i += kept.size() - 1;  // the neighbour before it may have become idle
    } else {
      sound++;
      i++;
    }
  }
  if (kept.size() < 3 || std::abs(SignedArea(kept)) < closest * closest) kept.clear();
  return kept;
}

Paths Wound(Paths paths) {
  const auto around = FindAround(paths);
  for (size_t i = 0; i < paths.size(); i++)
    if ((SignedArea(paths[i]) > 0) != (around[i].size() % 2 == 0)) std::ranges::reverse(paths[i]);
  return paths;
}

Paths Difference(const Paths& subjects, const Paths& clips) {
  ClipperLib::Clipper clipper;
  clipper.AddPaths(ToClipper(subjects), ClipperLib::ptSubject, true);
  clipper.AddPaths(ToClipper(clips), ClipperLib::ptClip, true);
  ClipperLib::Paths solution;
  clipper.Execute(ClipperLib::ctDifference, solution, ClipperLib::pftNonZero, ClipperLib::pftNonZero);
  return FromClipper(solution);
}

std::vector<uint32_t> Triangulate(const Paths& paths) {
  std::vector<uint32_t> indices;
  for (const auto& triangle : PieceCutter(paths, 3).pieces)
    indices.insert(indices.end(), triangle.begin(), triangle.end());
  return indices;
}

Paths ConvexPieces(const Paths& paths, int corners) {
  auto cut = [&](const Paths& outlines) {
    PieceCutter cutter(outlines, corners);
    Paths pieces(cutter.pieces.size());
    float left = cutter.area;
    for (size_t i = 0; i < pieces.size(); i++) {
      for (uint32_t point : cutter.pieces[i]) pieces[i].push_back(cutter.points[point]);
      left -= SignedArea(pieces[i]);
    }
    return std::pair(pieces, std::abs(left) <= 0.001f * cutter.area);
  };
  auto [pieces, filled] = cut(paths);
  if (filled) return pieces;
  // Outlines that cross themselves or each other are taken apart first.
  ClipperLib::Paths simple;
  ClipperLib::SimplifyPolygons(ToClipper(paths), simple, ClipperLib::pftEvenOdd);
  return cut(FromClipper(simple)).first;
}

void AddArc(Path& path, Vec2 center, float radius, float from, float to, int steps) {
  for (int i = 0; i <= steps; ++i) {
    const float angle = std::lerp(from, to, static_cast<float>(i) / static_cast<float>(steps));
    path.push_back(center + radius * Rotated(Vec2(1, 0), angle));
  }
}

float Noise(Vec2 point) { return glm::simplex(point); }
float Noise(Vec3 point) { return glm::simplex(point); }

}  // namespace Engine
