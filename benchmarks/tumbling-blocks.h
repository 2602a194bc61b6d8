// 300 blocks in a closed room whose gravity turns slowly, so that nothing ever comes to rest.
#pragma once

#include "engine/physics/physics.h"

namespace TumblingBlocks {

using namespace Engine;

constexpr int Count = 300, Columns = 20;
constexpr Vec2 Size{0.5f, 0.5f};
const Box Room{{-10, 0}, {10, 12}};
constexpr Vec2 Sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

inline Vec2 PlaceOf(int i) {
  return {-9.5f + static_cast<float>(i % Columns), 0.25f + 0.5f * static_cast<float>(i / Columns)};
}
inline Vec2 GravityAt(int step) { return Rotated({0, -9.81f}, 0.5f * static_cast<float>(step)); }

inline void AddWalls() {
  SceneObject& walls = CreateObject("Walls");
  walls.SetPosition(Room.Center());
  for (const Vec2 side : Sides) {
    auto& wall = walls.Add<BoxCollider>();
    wall.SetSize(Room.Size());
    wall.SetOffset(side * Room.Size());
  }
}

}  // namespace TumblingBlocks
