#include "metagame/Runtime/Commons/Rendering/fog.h"

#include "engine/data/describe.h"
#include "engine/math.h"

namespace Talvero::Metagame::Commons::inline Rendering {

void FogSettingsController::OnStart() {
  if (!enableFog) return;
  for (const Ref<Renderer>& one : object->GetAllInChildren<Renderer>(Inactive::Include))
    one->color = Lerp(one->color, fogColor.WithAlpha(one->color.a), PartAt(one->object->Position().z));
}

// How much of what is there the haze covers.
float FogSettingsController::PartAt(float distance) const {
  constexpr float Density = 0.01f;  // of the other two
  if (fogMode == FogMode::Linear) return Clamp01((distance - fogStartDistance) / (fogEndDistance - fogStartDistance));
  const float depth = Density * std::max(distance, 0.0f);
  return 1 - std::exp(fogMode == FogMode::Exponential ? -depth : -depth * depth);
}

REGISTER(FogSettingsController)

}  // namespace Talvero::Metagame::Commons::inline Rendering
