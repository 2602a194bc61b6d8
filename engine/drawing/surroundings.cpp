#include "engine/drawing/surroundings.h"

#include <utility>

namespace Engine {

Color Surroundings::FogBefore(const SceneObject& object) const {
  constexpr float Density = 0.01f;  // of the exponential ones
  if (!Fog) return {0, 0, 0, 0};
  const float distance = object.Position().z;
  if (Mode == FogMode::Linear) return FogColor.WithAlpha(Clamp01((distance - FogStart) / (FogEnd - FogStart)));
  const float depth = Density * std::max(distance, 0.0f);
  return FogColor.WithAlpha(1 - std::exp(Mode == FogMode::Exponential ? -depth : -depth * depth));
}

Surroundings& Graphics::Around() {
  static Surroundings all;
  static int64_t since = 0;
  if (std::exchange(since, Scenes::Since()) != Scenes::Since()) all = {};
  return all;
}

}  // namespace Engine
