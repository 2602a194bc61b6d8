#include "gameplay/Runtime/Vfx/radial-vfx.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

void PoolableRadialVfx::OnCreated() {
  PoolableVfx::OnCreated();
  initialScale = object->LocalScale();
}

void PoolableRadialVfx::SetRadius(float radius) {
  object->SetLocalScale(Vec3(initialScale.x * radius, initialScale.y * radius, initialScale.z));
}

void ShockwaveVfx::OnCreated() {
  PoolableVfx::OnCreated();
  initialScale = object->LocalScale();
}

void ShockwaveVfx::SetIntensity(float intensity) {
  if (fxRenderer && fxRenderer->material)
    fxRenderer->OwnMaterial().SetFloat("_IntensityMultiplier", intensityCurve(intensity));
}

REGISTER(PoolableRadialVfx)
REGISTER(ShockwaveVfx)

}  // namespace Talvero::Ottrel::Gameplay
