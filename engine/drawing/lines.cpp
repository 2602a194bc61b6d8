// Bands along lines, and what draws them: lines and trails.
#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"
#include "engine/time.h"

namespace Engine {

// --- bands

void DrawList::AddLine(std::span<const LinePoint> points, bool closed) {
  line.clear();
  for (const LinePoint& point : points) AddLinePoint(point);
  AddLineBand(closed);
}

void DrawList::AddLine(std::span<const Vec2> points, float width, Color own, bool closed) {
  line.clear();
  for (const Vec2 point : points) AddLinePoint({point, width, own});
  AddLineBand(closed);
}

// Points that nearly coincide have no direction between them.
void DrawList::AddLinePoint(const LinePoint& point) {
  if (line.empty() || glm::distance(line.back().point, point.point) > Pixel() / 4) line.push_back(point);
}

// Four corners across the band: its edges fade out over a pixel. Ways lead from the middle to where the edge would be
// at a half width of 1. What is thinner than a pixel gets fainter instead.
void DrawList::AddLineSection(const LinePoint& at, Vec2 left, Vec2 right, bool first) {
  static constexpr uint32_t strip[] = {-4u, -3u, 1, -4u, 1, 0, -3u, -2u, 2, -3u, 2, 1, -2u, -1u, 3, -2u, 3, 2};
  const float pixel = Pixel(), half = at.width / 2;
  const float inner = std::max(half - pixel / 2, 0.0f), outer = half + pixel / 2;
  Color own = at.color;
  own.a *= std::min(1.0f, at.width / pixel);
  const uint32_t packed = Packed(own);
  const std::span<Vertex> out = Add(nullptr, 4, first ? std::span<const uint32_t>() : strip);
  out[0] = MakeVertex(at.point + left * outer, NoTexture, 0);
  out[1] = MakeVertex(at.point + left * inner, NoTexture, packed);
  out[2] = MakeVertex(at.point + right * inner, NoTexture, packed);
  out[3] = MakeVertex(at.point + right * outer, NoTexture, 0);
}

static Vec2 LeftOf(Vec2 direction) { return {-direction.y, direction.x}; }

static int ArcSteps(float radians, float radiusInPixels) {
  return std::clamp(int(radians * std::sqrt(std::max(radiusInPixels, 1.0f))), 1, 24);
}

void DrawList::AddLineBand(bool closed) {
  if (closed && line.size() > 1 && glm::distance(line.front().point, line.back().point) <= Pixel() / 4) line.pop_back();
  const size_t count = line.size();
  if (count < 2) return;
  struct {
    const LinePoint* at = nullptr;
    Vec2 left, right;
  } start;
  auto section = [&](const LinePoint& at, Vec2 left, Vec2 right) {
    AddLineSection(at, left, right, !start.at);
    if (!start.at) start = {&at, left, right};
  };
  auto turned = [](Vec2 v, float radians) {
    return Vec2(v.x * std::cos(radians) - v.y * std::sin(radians), v.x * std::sin(radians) + v.y * std::cos(radians));
  };

  // Half a circle: both edges start at the tip and open up, or the other way round.
  auto end = [&](const LinePoint& at, Vec2 tip, bool opens) {
    const int steps = ArcSteps(Pi / 2, at.width / 2 / Pixel());
    for (int i = 0; i <= steps; ++i) {
      const float radians = Pi / 2 * float(opens ? i : steps - i) / float(steps);
      const Vec2 a = turned(tip, -radians), b = turned(tip, radians);
      opens ? section(at, a, b) : section(at, b, a);
    }
  };

  // The outer edge goes round the corner, the inner one stays where both sides meet.
  auto corner = [&](const LinePoint& before, const LinePoint& at, const LinePoint& after) {
    const Vec2 in = at.point - before.point, out = after.point - at.point;
    const float inLength = glm::length(in), outLength = glm::length(out), half = std::max(at.width / 2, 1e-6f);
    const Vec2 from = LeftOf(in / inLength), to = LeftOf(out / outLength);
    const float turn = std::atan2(Cross(from, to), glm::dot(from, to));
    const Vec2 middle = turned(from, turn / 2);
    const float room = std::max(std::min(inLength, outLength) / half, 1.0f);
    const Vec2 meeting = middle * std::min(1 / std::max(std::cos(turn / 2), 1e-3f), room);
    if (std::abs(turn) < 0.15f) return section(at, meeting, -meeting);
    const int steps = ArcSteps(std::abs(turn), half / Pixel());
    for (int i = 0; i <= steps; ++i) {
      const Vec2 round = turned(from, turn * float(i) / float(steps));
      turn > 0 ? section(at, meeting, -round) : section(at, round, -meeting);
    }
  };

  if (!closed) end(line[0], Normalized(line[0].point - line[1].point), true);
  for (size_t i = closed ? 0 : 1; i < (closed ? count : count - 1); ++i)
    corner(line[(i + count - 1) % count], line[i], line[(i + 1) % count]);
  if (!closed) return end(line[count - 1], Normalized(line[count - 1].point - line[count - 2].point), false);

  AddLineSection(*start.at, start.left, start.right, false);
}

// --- LineRenderer

Box LineRenderer::LocalBounds() const {
  if (points.empty()) return {};
  Box box{points[0], points[0]};
  for (const Vec2 point : points) box.Include(worldSpace ? object->World().InversePoint(point) : point);
  const float around = std::max(width, dot ? dot->size.y : 0) / 2;
  return {box.min - around, box.max + around};
}

void LineRenderer::Draw(DrawList& list) {
  if (points.size() < 2) return;
  if (worldSpace) list.place = {};
  dot ? AddDots(list) : AddBand(list);
}

static float Length(std::span<const Vec2> points) {
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1], points[i]);
  return std::max(length, 1e-6f);
}

// Long stretches get points in between, so that colours and widths can change along them.
void LineRenderer::AddBand(DrawList& list) const {
  static std::vector<LinePoint> band;
  band.clear();
  const float length = Length(points);
  float passed = 0;
  auto add = [&](Vec2 point, float t) { band.push_back({point, width * widthOverLength(t), colors(t)}); };
  for (size_t i = 1; i < points.size(); ++i) {
    const float stretch = glm::distance(points[i - 1], points[i]);
    const int pieces = int(std::ceil(16 * stretch / length));
    for (int k = 0; k < pieces; ++k) {
      const float t = float(k) / float(pieces);
      add(Lerp(points[i - 1], points[i], t), (passed + stretch * t) / length);
    }
    passed += stretch;
  }
  add(points.back(), 1);
  list.AddLine(band);
}

void LineRenderer::AddDots(DrawList& list) const {
  const float length = Length(points), spacing = std::max(dotSpacing, 0.01f);
  const Vec2 size = dot->size * (width / dot->size.y);
  const Picture picture = list.PictureOf(*dot, size);
  float passed = 0, next = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 way = points[i] - points[i - 1];
    const float stretch = glm::length(way), degrees = std::atan2(way.y, way.x) * ToDegrees;
    for (; next <= passed + stretch; next += spacing) {
      const float t = next / length;
      const Vec2 at = Lerp(points[i - 1], points[i], stretch > 0 ? (next - passed) / stretch : 0);
      list.AddQuad(picture, Placement::At(at, degrees, size * widthOverLength(t)), colors(t));
    }
    passed += stretch;
  }
}

// --- TrailRenderer

void TrailRenderer::Clear() { marks.clear(); }

void TrailRenderer::OnEnabled() { Clear(); }

// The newest mark moves with the object; it is left behind when it is far enough from the one before.
void TrailRenderer::LateUpdate() {
  const Vec2 here = object->Drawn().origin;
  const float now = Time::Now();
  std::erase_if(marks, [&](const Mark& mark) { return now - mark.time > seconds; });
  if (!emitting) return;
  const bool room = marks.size() < 2 || glm::distance(marks[marks.size() - 2].point, here) > width / 4;
  if (room) marks.push_back({here, now});
  marks.back() = {here, now};
}

Box TrailRenderer::LocalBounds() const {
  if (marks.empty()) return {};
  const Placement& world = object->World();
  Box box{world.InversePoint(marks[0].point), world.InversePoint(marks[0].point)};
  for (const Mark& mark : marks) box.Include(world.InversePoint(mark.point));
  return {box.min - width / 2, box.max + width / 2};
}

void TrailRenderer::Draw(DrawList& list) {
  static std::vector<LinePoint> band;
  band.clear();
  const float now = Time::Now();
  for (size_t i = marks.size(); i-- > 0;) {
    const float age = Clamp01((now - marks[i].time) / seconds);
    band.push_back({marks[i].point, width * widthOverLength(age), colors(age)});
  }
  list.place = {};
  list.AddLine(band);
}

REGISTER(LineRenderer)
REGISTER(TrailRenderer)

}  // namespace Engine
