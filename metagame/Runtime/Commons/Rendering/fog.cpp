#include "metagame/Runtime/Commons/Rendering/fog.h"

#include "engine/data/describe.h"
#include "engine/math.h"

namespace Talvero::Metagame::Commons::inline Rendering {

void FogSettingsController::OnStart() {
  if (!enableFog) return;
  for (const Ref<Renderer>& one : object->GetAllInChildren<Renderer>(Inactive::Include)) {
    const float part = Clamp01((one->object->Position().z - fogStartDistance) / (fogEndDistance - fogStartDistance));
    one->color = Lerp(one->color, fogColor.WithAlpha(one->color.a), part);
  }
}

REGISTER(FogSettingsController)

}  // namespace Talvero::Metagame::Commons::inline Rendering
