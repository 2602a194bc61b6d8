// The camera frames an area of the room, leans with the aim and shakes with what blows up; the background follows it
// more slowly.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/curve.h"

namespace Talvero::Ottrel::Gameplay {

class CameraSettings : public Settings {
 public:
  Curve PowerToZoomCurve = Curve::Constant(1);
  Curve CameraMoveSpeedCurve, CameraZoomSpeedCurve;  // units a second, by seconds on the way
  Curve PullAngleToYOffsetCurve;                     // units at full power, by the aim's angle in degrees
  DESCRIBE(CameraSettings, (), PowerToZoomCurve, CameraMoveSpeedCurve, CameraZoomSpeedCurve, PullAngleToYOffsetCurve)
};

// Tells that something has got where the camera shows another area.
struct CameraFocusSwitchContext {
  int CameraFocusIndex = 0;  // of the terrain's areas
  Ref<Engine::Collider> Collider;
};

class ParallaxLayer : public Component {
 public:
  float parallaxFactor = 0.5f, parallaxScaleFactor = 1;
  void CaptureEquilibrium();
  void UpdateParallax(Vec2 cameraWay, float zoomedIn);  // the second as a part of its size
  DESCRIBE(ParallaxLayer, (Component), parallaxFactor, parallaxScaleFactor)

 private:
  Vec2 equilibriumPosition{0};
  Vec3 equilibriumScale{1};
};

}  // namespace Talvero::Ottrel::Gameplay
