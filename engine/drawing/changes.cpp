#include "engine/drawing/changes.h"

#include <bit>

#include "engine/drawing/effects.h"
#include "engine/drawing/surroundings.h"
#include "engine/lists.h"
#include "engine/time.h"

namespace Engine {

static constexpr int Tile = 32;  // pixels

// --- numbers that differ when what they are made of does

static uint64_t Mixed(uint64_t a, uint64_t b) {
  a = (a ^ b) * 0x9e3779b97f4a7c15u;
  return a ^ a >> 32;
}

static uint64_t NumberOf(Vec2 point) { return std::bit_cast<uint64_t>(point); }
static uint64_t NumberOf(float value) { return std::bit_cast<uint32_t>(value); }
static uint64_t NumberOf(Box box) { return Mixed(NumberOf(box.min), NumberOf(box.max)); }
static uint64_t NumberOf(const Color& color) {
  return Mixed(NumberOf(Vec2(color.r, color.g)), NumberOf(Vec2(color.b, color.a)));
}
static uint64_t NumberOf(const DrawList::Vertex& vertex) {
  return Mixed(Mixed(Mixed(NumberOf(vertex.point), NumberOf(vertex.texturePoint)), NumberOf(vertex.local)),
               vertex.color);
}
static uint64_t NumberOf(const struct Surroundings::Light& light) {
  return Mixed(Mixed(NumberOf(light.Above), NumberOf(light.Sides)), NumberOf(light.Below));
}
static uint64_t NumberOf(const Material& material) {
  uint64_t number = uint64_t(material.effect);
  for (const auto& [name, value] : material.floats) number = Mixed(number, NumberOf(value));
  for (const auto& [name, value] : material.colors) number = Mixed(number, NumberOf(value));
  for (const auto& [name, values] : material.vectors)
    for (const Vec4 value : values) number = Mixed(number, NumberOf(Color(value.x, value.y, value.z, value.w)));
  return number;
}

// --- a frame

void Changes::Begin(Vec2 windowSize) {
  // A picture that wasn't drawn in the last frame may have given its place in a texture to another one.
  const bool goesOn = size == windowSize && frame + 1 == Time::Frame() && frame > Scenes::Since();
  size = windowSize;
  frame = Time::Frame();
  columns = (int(size.x) + Tile - 1) / Tile;
  rows = (int(size.y) + Tile - 1) / Tile;
  std::swap(before, now);
  if (!goesOn) before.clear();
  now.assign(size_t(columns) * rows, 0);
}

void Changes::AddEverywhere(uint64_t what) {
  for (uint64_t& tile : now) tile = Mixed(tile, what);
}

void Changes::Add(const DrawList& list, uint32_t firstIndex, Box view, Color background,
                  std::span<const Texture* const> newTextures) {
  struct Corner {
    Vec2 tile;
    uint64_t number;
  };
  static std::vector<Corner> corners;
  corners.clear();
  const Vec2 scale = size / float(Tile) / view.Size();
  for (const DrawList::Vertex& vertex : list.Vertices())
    corners.push_back({(vertex.point - view.min) * scale, NumberOf(vertex)});

  AddEverywhere(Mixed(NumberOf(view), NumberOf(background)));
  for (const DrawList::Batch& batch : list.Batches()) {
    const uint32_t first = std::max(batch.firstIndex, firstIndex), end = batch.firstIndex + batch.indexCount;
    if (first >= end) continue;
    const Effects::Program& program = Effects::Find(batch.material, batch.cut, batch.fog.a > 0, batch.isPlain);
    const bool isAlive = program.seconds >= 0 || IsIn(batch.texture, newTextures) || IsIn(batch.cut, newTextures);
    if (program.usesFrame) AddEverywhere(frame);  // it needs all that lies below it
    uint64_t look = Mixed(NumberOf(batch.clip), std::bit_cast<uintptr_t>(batch.texture));
    if (batch.fog.a > 0) look = Mixed(look, NumberOf(batch.fog));
    if (program.light >= 0) look = Mixed(look, NumberOf(Graphics::Around().Light));
    if (batch.material) look = Mixed(look, NumberOf(*batch.material));
    if (isAlive) look = Mixed(look, frame);

    for (uint32_t i = first; i < end; i += 3) {
      Box touched = Nowhere;
      uint64_t triangle = look;
      for (const uint32_t index : list.Indices().subspan(i, 3)) {
        touched.Include(corners[index].tile);
        triangle = Mixed(triangle, corners[index].number);
      }
      touched = touched.Within({{0, 0}, {columns, rows}});
      if (touched.IsEmpty()) continue;
      for (int y = int(touched.min.y); float(y) < touched.max.y; ++y)
        for (int x = int(touched.min.x); float(x) < touched.max.x; ++x) {
          uint64_t& tile = now[size_t(y) * columns + x];
          tile = Mixed(tile, triangle);
        }
    }
  }
}

std::span<const Changes::Area> Changes::Find() {
  areas.clear();
  for (int i = 0; i < int(now.size()); ++i) {
    if (!before.empty() && before[i] == now[i]) continue;
    const int x = i % columns * Tile, y = i / columns * Tile;
    const bool goesOn = !areas.empty() && areas.back().y == y && areas.back().x + areas.back().width == x;
    if (!goesOn) areas.push_back({x, y, 0, Tile});
    areas.back().width += Tile;
  }
  // Rows that changed alike go together: each area takes a while to fill.
  size_t count = 0;
  for (const Area& row : areas) {
    const auto below = std::find_if(areas.begin(), areas.begin() + count, [&](const Area& area) {
      return area.x == row.x && area.width == row.width && area.y + area.height == row.y;
    });
    if (below != areas.begin() + count) {
      below->height += Tile;
    } else {
      areas[count++] = row;
    }
  }
  areas.resize(count);
  return areas;
}

}  // namespace Engine
