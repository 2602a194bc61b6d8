// Things of a room overlap in a fixed order: what stands higher, or further right, is nearer to the viewer.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay::SortingExtensions {

constexpr float TowerStartingZ = -0.1f;
constexpr float StaticBlockZ = -6;
constexpr float ZFactorY = 0.1f;
constexpr float ZFactorX = 0.01f;

inline float GetZ(Vec2 place) { return place.y * -ZFactorY + place.x * -ZFactorX; }
inline float GetZBasedOnRenderer(const Renderer& renderer) { return GetZ(renderer.Bounds().Center()); }

inline float SetZBasedOnTransform(SceneObject& object) {  // gives the new z
  const Vec2 place = Flat(object.Position());
  object.SetPosition(Vec3(place, GetZ(place)));
  return GetZ(place);
}

}  // namespace Talvero::Ottrel::Gameplay::SortingExtensions
