#include "engine/math.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <stdexcept>

namespace Engine {

template <class Vector>
static Vector UnitOrZero(Vector v) {
  const float length = glm::length(v);
  return length > 1e-5f ? v / length : Vector(0);
}

Vec2 Normalized(Vec2 v) { return UnitOrZero(v); }
Vec3 Normalized(Vec3 v) { return UnitOrZero(v); }

bool Same(Vec2 a, Vec2 b) { return glm::length(a - b) < 1e-5f; }

Vec2 Rotated(Vec2 v, float degrees) {
  if (degrees == 0) return v;  // as most things are
  float sine, cosine;
  sincosf(degrees * ToRadians, &sine, &cosine);  // in half the time of the two by themselves
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

float AngleOf(Vec2 direction) { return std::atan2(direction.y, direction.x) * ToDegrees; }
float AngleBetween(float from, float to) { return std::remainder(to - from, 360.0f); }

int RoundToInt(float value) { return static_cast<int>(std::nearbyint(value)); }
int64_t RoundToInt64(double value) { return static_cast<int64_t>(std::nearbyint(value)); }

float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }
float Lerp(float from, float to, float t) { return from + (to - from) * Clamp01(t); }
Vec2 Lerp(Vec2 from, Vec2 to, float t) { return from + (to - from) * Clamp01(t); }

float MoveTowards(float from, float to, float most) {
  return std::abs(to - from) <= most ? to : from + std::copysign(most, to - from);
}

Vec2 MoveTowards(Vec2 from, Vec2 to, float most) {
  const float distance = glm::length(to - from);
  return distance <= most ? to : from + (to - from) / distance * most;
}

Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Color Color::FromText(std::string_view text) {
  uint32_t number = 0;
  const char *start = text.data() + 1, *last = text.data() + text.size();
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#' || std::from_chars(start, last, number, 16).ptr != last)
    throw std::invalid_argument(fmt::format("\"{}\" is no colour like #ff8800 or #ff880080", text));
  if (text.size() == 7) number = number << 8 | 0xFF;
  auto part = [&](int shift) { return static_cast<float>(number >> shift & 0xFF) / 255.0f; };
  return {part(24), part(16), part(8), part(0)};
}

Color Lerp(Color from, Color to, float t) {
  return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

bool Box::Contains(Vec2 point) const {
  return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
}

bool Box::Overlaps(const Box& other) const {
  return min.x <= other.max.x && max.x >= other.min.x && min.y <= other.max.y && max.y >= other.min.y;
}

void Box::Include(Vec2 point) {
  min = {std::min(min.x, point.x), std::min(min.y, point.y)};
  max = {std::max(max.x, point.x), std::max(max.y, point.y)};
}

void Box::Include(const Box& other) {
  Include(other.min);
  Include(other.max);
}

Placement Placement::At(Vec2 position, float degrees, Vec2 scale) {
  const Vec2 right = Rotated({1, 0}, degrees);
  return {right * scale.x, Vec2(-right.y, right.x) * scale.y, position};
}

Vec2 Placement::InversePoint(Vec2 world) const { return InverseDirection(world - origin); }

Vec2 Placement::InverseDirection(Vec2 world) const {
  const float area = Cross(x, y);
  if (area != 0) return {Cross(world, y) / area, Cross(x, world) / area};
  // Flattened: what is left of an axis can still be told.
  const auto along = [&](Vec2 axis) { return axis == Vec2(0) ? 0 : glm::dot(world, axis) / glm::dot(axis, axis); };
  return {along(x), along(y)};
}

Box Placement::Around(const Box& local) const {
  Box box{Point(local.min), Point(local.min)};
  box.Include(Point(local.max));
  box.Include(Point({local.min.x, local.max.y}));
  box.Include(Point({local.max.x, local.min.y}));
  return box;
}

}  // namespace Engine
