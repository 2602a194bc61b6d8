// Points, outlines, colours, boxes and flat placements: the numbers that scenes, physics and drawing share.
#pragma once

#include <cmath>
#include <cstdint>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string_view>
#include <vector>

namespace Engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Path = std::vector<Vec2>;  // an outline: the last point joins the first
using Paths = std::vector<Path>;

constexpr float Pi = 3.14159265f;
constexpr float ToRadians = Pi / 180.0f;
constexpr float ToDegrees = 180.0f / Pi;

inline Vec2 Flat(Vec3 point) { return {point.x, point.y}; }
inline Vec2 XZ(Vec3 point) { return {point.x, point.z}; }  // seen from above
inline Vec2 YZ(Vec3 point) { return {point.y, point.z}; }  // and from the side
inline float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// The vector at length 1; the zero vector when it is too short to have a direction.
Vec2 Normalized(Vec2 v);
Vec3 Normalized(Vec3 v);

// Whether two points are the same within what single precision can tell (distance below 1e-5).
bool Same(Vec2 a, Vec2 b);

// Turned counter-clockwise by an angle in degrees.
Vec2 Rotated(Vec2 v, float degrees);

// In degrees, counter-clockwise: where a direction points, seen from the x axis, and the shortest way round from one
// angle to another (-180 to 180).
float AngleOf(Vec2 direction);
float AngleBetween(float from, float to);

// Halves round to the even neighbour, as everywhere in the game.
int RoundToInt(float value);
int64_t RoundToInt64(double value);

float Clamp01(float value);
float Lerp(float from, float to, float t);  // t is held in 0..1
Vec2 Lerp(Vec2 from, Vec2 to, float t);     // t is held in 0..1
float MoveTowards(float from, float to, float most);
Vec2 MoveTowards(Vec2 from, Vec2 to, float most);

struct Color {
  float r = 1, g = 1, b = 1, a = 1;  // 0..1, not multiplied by a

  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  static Color FromText(std::string_view text);  // "#ff8800" or "#ff880080", as authored; fails for anything else
};

Color operator*(Color a, Color b);
Color Lerp(Color from, Color to, float t);

// An upright box between two corners.
struct Box {
  Vec2 min{0}, max{0};

  static Box Around(Vec2 center, Vec2 size) { return {center - size * 0.5f, center + size * 0.5f}; }
  Vec2 Center() const { return (min + max) * 0.5f; }
  Vec2 Size() const { return max - min; }
  Vec2 Extents() const { return (max - min) * 0.5f; }
  bool Contains(Vec2 point) const;
  bool Overlaps(const Box& other) const;
  Box Within(const Box& other) const {  // the part of it that lies in another; empty when none does
    return {glm::max(min, other.min), glm::min(max, other.max)};
  }
  bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
  void Include(Vec2 point);
  void Include(const Box& other);
  bool operator==(const Box&) const = default;
};
constexpr Box Everywhere{Vec2(-INFINITY), Vec2(INFINITY)};
constexpr Box Nowhere{Vec2(INFINITY), Vec2(-INFINITY)};  // until something is included

// A placement in the plane: where the x axis, the y axis and the origin go. Scale may be 0 or negative.
struct Placement {
  Vec2 x{1, 0}, y{0, 1}, origin{0};

  bool operator==(const Placement&) const = default;
  static Placement At(Vec2 position, float degrees, Vec2 scale = {1, 1});
  Vec2 Point(Vec2 local) const { return x * local.x + y * local.y + origin; }
  Vec2 Direction(Vec2 local) const { return x * local.x + y * local.y; }
  Vec2 InversePoint(Vec2 world) const;  // an axis of length 0 gives 0
  Vec2 InverseDirection(Vec2 world) const;
  Box Around(const Box& local) const;  // upright, and large enough for a box that is turned
  Placement operator*(const Placement& inner) const {
    return {Direction(inner.x), Direction(inner.y), Point(inner.origin)};
  }
};

}  // namespace Engine
