// Haze over what is far away: the farther something lies behind the room, the more it takes on the haze's colour.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Metagame::Commons::inline Rendering {

// On the object that all of it hangs below.
class FogSettingsController : public Component {
 public:
  bool enableFog = true;
  Color fogColor{0, 0, 0, 1};
  float fogStartDistance = 26, fogEndDistance = 240;  // from the room's own plane: none before it, all behind it
  void OnStart() override;
  DESCRIBE(FogSettingsController, (Component), enableFog, fogColor, fogStartDistance, fogEndDistance)
};

}  // namespace Talvero::Metagame::Commons::inline Rendering
