// The sky, haze and light of a scene.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/surroundings.h"

namespace Talvero::Metagame::Commons::inline Rendering {

// Sets them anew in every frame, so that values can be tried while the scene is seen.
class FogSettingsController : public Component {
 public:
  std::shared_ptr<Material> skyboxMaterial;  // the main camera's: a copy, since files are shared
  bool enableFog = true;
  FogMode fogMode = FogMode::Linear;
  Color fogColor{0, 0, 0, 1};
  float fogStartDistance = 26, fogEndDistance = 240;  // of a linear one
  float atmosphereThickness = 1;
  Color groundColor{0, 0, 0, 1};
  float exposure = 1.3f, sunSize = 0.04f, sunSizeConvergence = 5;
  Color skyTint;
  bool useGradientLighting = true;
  Color skyColor{0.2f, 0.4f, 0.6f, 1}, equatorColor{0.2f, 0.2f, 0.2f, 1}, environmentGroundColor{0.1f, 0.1f, 0.1f, 1};
  void Update() override;
  DESCRIBE(FogSettingsController, (Component), enableFog, fogMode, fogColor, fogStartDistance, fogEndDistance,
           atmosphereThickness, groundColor, exposure, sunSize, sunSizeConvergence, skyTint, useGradientLighting,
           skyColor, equatorColor, environmentGroundColor)

 private:
  void SetSky();
};

}  // namespace Talvero::Metagame::Commons::inline Rendering
