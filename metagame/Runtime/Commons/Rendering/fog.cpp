#include "metagame/Runtime/Commons/Rendering/fog.h"

#include "engine/data/describe.h"

namespace Talvero::Metagame::Commons::inline Rendering {

void FogSettingsController::Update() {
  Surroundings& around = Graphics::Around();
  around.Fog = enableFog;
  around.Mode = fogMode;
  around.FogColor = fogColor;
  if (fogMode == FogMode::Linear) {
    around.FogStart = fogStartDistance;
    around.FogEnd = fogEndDistance;
  }
  SetSky();
  if (!useGradientLighting) return;
  around.Light = {skyColor, equatorColor, environmentGroundColor};
}

void FogSettingsController::SetSky() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !camera->sky) return;
  if (camera->sky != skyboxMaterial) camera->sky = skyboxMaterial = std::make_shared<Material>(*camera->sky);
  skyboxMaterial->SetFloat("_SunSize", sunSize);
  skyboxMaterial->SetFloat("_SunSizeConvergence", sunSizeConvergence);
  skyboxMaterial->SetColor("_SkyTint", skyTint);
  skyboxMaterial->SetFloat("_AtmosphereThickness", atmosphereThickness);
  skyboxMaterial->SetColor("_GroundColor", groundColor);
  skyboxMaterial->SetFloat("_Exposure", exposure);
}

REGISTER(FogSettingsController)

}  // namespace Talvero::Metagame::Commons::inline Rendering
