// Bands along lines, and what draws them: lines and trails.
#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"
#include "engine/time.h"

namespace Engine {

// --- bands

// A band is a row of sections that lie across the line, each joined to the one before by triangles.
class DrawList::Band {
 public:
  explicit Band(DrawList& list) : list(list), pixel(list.Pixel()) { line.clear(); }

  void Add(const LinePoint& point) {
    if (line.empty() || AreApart(line.back(), point)) line.push_back(point);
  }

  void Finish(bool closed) {
    if (closed && line.size() > 1 && !AreApart(line.front(), line.back())) line.pop_back();
    const size_t count = line.size();
    if (count < 2) return;
    if (!closed) AddEnd(line[0], line[1], true);
    for (size_t i = closed ? 0 : 1; i < (closed ? count : count - 1); ++i)
      AddCorner(line[(i + count - 1) % count], line[i], line[(i + 1) % count]);
    if (!closed) return AddEnd(line[count - 1], line[count - 2], false);
    AddSection(first->at, first->left, first->right);
  }

 private:
  struct Section {
    LinePoint at;
    Vec2 left, right;  // from the middle to where the band's edges would be if it were 2 wide
  };

  // Points that nearly coincide have no direction between them.
  bool AreApart(const LinePoint& a, const LinePoint& b) const { return glm::distance(a.point, b.point) > pixel / 4; }

  int ArcSteps(float degrees, float width) const {
    return std::clamp(int(degrees * ToRadians * std::sqrt(std::max(width / 2 / pixel, 1.0f))), 1, 24);
  }

  // Half a circle: both edges start at the tip and open up, or the other way round.
  void AddEnd(const LinePoint& at, const LinePoint& next, bool opens) {
    const Vec2 tip = Normalized(at.point - next.point);
    const int steps = ArcSteps(90, at.width);
    for (int i = 0; i <= steps; ++i) {
      const float turn = 90 * float(opens ? i : steps - i) / float(steps);
      const Vec2 a = Rotated(tip, -turn), b = Rotated(tip, turn);
      opens ? AddSection(at, a, b) : AddSection(at, b, a);
    }
  }

  // The outer edge goes round the corner, the inner one stays where both sides meet.
  void AddCorner(const LinePoint& before, const LinePoint& at, const LinePoint& after) {
    const Vec2 in = at.point - before.point, out = after.point - at.point;
    const float inLength = glm::length(in), outLength = glm::length(out), half = std::max(at.width / 2, 1e-6f);
    const Vec2 from = Vec2(-in.y, in.x) / inLength, to = Vec2(-out.y, out.x) / outLength;
    const float turn = std::atan2(Cross(from, to), glm::dot(from, to)) * ToDegrees;
    const float room = std::max(std::min(inLength, outLength) / half, 1.0f);
    const float toMeeting = 1 / std::max(std::cos(turn / 2 * ToRadians), 1e-3f);
    const Vec2 meeting = Rotated(from, turn / 2) * std::min(toMeeting, room);
    if (std::abs(turn) < 8.6f) return AddSection(at, meeting, -meeting);
    const int steps = ArcSteps(std::abs(turn), at.width);
    for (int i = 0; i <= steps; ++i) {
      const Vec2 round = Rotated(from, turn * float(i) / float(steps));
      turn > 0 ? AddSection(at, meeting, -round) : AddSection(at, round, -meeting);
    }
  }

  // Four corners: the edges fade out over a pixel. What is thinner than that gets fainter instead.
  void AddSection(const LinePoint& at, Vec2 left, Vec2 right) {
    static constexpr uint32_t strip[] = {-4u, -3u, 1, -4u, 1, 0, -3u, -2u, 2, -3u, 2, 1, -2u, -1u, 3, -2u, 3, 2};
    const float half = at.width / 2, inner = std::max(half - pixel / 2, 0.0f), outer = half + pixel / 2;
    const uint32_t color = list.Packed(at.color.WithAlpha(at.color.a * std::min(1.0f, at.width / pixel)));
    const std::span<Vertex> out = list.Add(nullptr, 4, first ? strip : std::span<const uint32_t>());
    out[0] = list.MakeVertex(at.point + left * outer, NoTexture, 0);
    out[1] = list.MakeVertex(at.point + left * inner, NoTexture, color);
    out[2] = list.MakeVertex(at.point + right * inner, NoTexture, color);
    out[3] = list.MakeVertex(at.point + right * outer, NoTexture, 0);
    if (!first) first = {at, left, right};
  }

  DrawList& list;
  const float pixel;
  std::optional<Section> first;  // a closed band ends where it began
  static inline std::vector<LinePoint> line;
};

void DrawList::AddLine(std::span<const LinePoint> points, bool closed) {
  Band band(*this);
  for (const LinePoint& point : points) band.Add(point);
  band.Finish(closed);
}

void DrawList::AddLine(std::span<const Vec2> points, float width, Color own, bool closed) {
  Band band(*this);
  for (const Vec2 point : points) band.Add({point, width, own});
  band.Finish(closed);
}

// --- LineRenderer

Box LineRenderer::LocalBounds() const {
  if (points.empty()) return {};
  Box box = Nowhere;
  for (const Vec2 point : points) box.Include(worldSpace ? object->World().InversePoint(point) : point);
  const float around = std::max(width, dot ? dot->size.y : 0) / 2;
  return {box.min - around, box.max + around};
}

void LineRenderer::Draw(DrawList& list) {
  if (points.size() < 2) return;
  if (worldSpace) list.place = {};
  if (dot) return AddDots(list);
  texture ? AddTexture(list) : AddBand(list);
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

// Cut where a picture ends and the next one begins: all pictures share their textures with others.
void LineRenderer::AddTexture(DrawList& list) const {
  const float length = Length(points), one = tileUV ? std::max(textureScale, 0.01f) : length;
  const Picture picture = list.PictureOf(*texture, {one, width});
  const auto sideAt = [&](size_t i) {
    const Vec2 in = i > 0 ? Normalized(points[i] - points[i - 1]) : Vec2(0);
    const Vec2 out = i + 1 < points.size() ? Normalized(points[i + 1] - points[i]) : Vec2(0);
    return Rotated(Normalized(in + out), 90);
  };
  float passed = 0, inPicture = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    const float stretch = glm::distance(points[i - 1], points[i]);
    const auto corner = [&](float at, float u, float v) {
      const float t = (passed + at) / length;
      const Vec2 side = Lerp(sideAt(i - 1), sideAt(i), at / stretch) * (width * widthOverLength(t) * (v - 0.5f));
      return Corner{Lerp(points[i - 1], points[i], at / stretch) + side, {u, v}, colors(t)};
    };
    for (float from = 0; from < stretch;) {
      const float to = std::min(stretch, from + one - inPicture), u = inPicture / one, end = u + (to - from) / one;
      const std::array corners{corner(from, u, 0), corner(to, end, 0), corner(to, end, 1), corner(from, u, 1)};
      static constexpr uint32_t quad[] = {0, 1, 2, 0, 2, 3};
      list.AddTriangles(picture, corners, quad);
      inPicture = to < stretch ? 0 : inPicture + to - from;
      from = to;
    }
    passed += stretch;
  }
}

void LineRenderer::AddDots(DrawList& list) const {
  const float length = Length(points), spacing = std::max(dotSpacing, 0.01f);
  const Vec2 size = dot->size * (width / dot->size.y);
  const Picture picture = list.PictureOf(*dot, size);
  float passed = 0, next = 0;
  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 way = points[i] - points[i - 1];
    const float stretch = glm::length(way), degrees = AngleOf(way);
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
  Box box = Nowhere;
  for (const Mark& mark : marks) box.Include(object->World().InversePoint(mark.point));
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
