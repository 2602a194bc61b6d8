// The air and light of a scene, which all shaders get. Code may change them in any frame; another scene begins anew.
#pragma once

#include "engine/drawing/render.h"

namespace Engine {

BOOST_DEFINE_ENUM_CLASS(FogMode, Linear, Exponential, ExponentialSquared)

struct Surroundings {
  bool Fog = false;
  FogMode Mode = FogMode::Linear;
  Color FogColor{0.5f, 0.5f, 0.5f};
  float FogStart = 0, FogEnd = 300;  // of a linear one, behind the plane of the room
  // For what has a material with the effect Lit.
  struct Light {
    Color Above{0.5f, 0.5f, 0.5f}, Sides{0.5f, 0.5f, 0.5f}, Below{0.5f, 0.5f, 0.5f};
  } Light;

  Color FogBefore(const SceneObject& object) const;  // its alpha tells how much of the object it covers
};

namespace Graphics {
Surroundings& Around();
}

}  // namespace Engine
