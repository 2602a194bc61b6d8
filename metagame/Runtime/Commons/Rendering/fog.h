// Haze over what is far away: the farther something lies behind the room, the more it takes on the haze's colour.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Metagame::Commons::inline Rendering {

enum class FogMode { Linear, Exponential, ExponentialSquared };
BOOST_DESCRIBE_ENUM(FogMode, Linear, Exponential, ExponentialSquared)

// On the object that all of it hangs below.
class FogSettingsController : public Component {
 public:
  bool enableFog = true;
  FogMode fogMode = FogMode::Linear;
  Color fogColor{0, 0, 0, 1};
  // Of a linear one, from the room's own plane: none before it, all behind it.
  float fogStartDistance = 26, fogEndDistance = 240;
  void OnStart() override;
  DESCRIBE(FogSettingsController, (Component), enableFog, fogMode, fogColor, fogStartDistance, fogEndDistance)

 private:
  float PartAt(float distance) const;
};

}  // namespace Talvero::Metagame::Commons::inline Rendering
