// The camera frames an area of the room, leans with the aim and shakes with what blows up; the background follows it
// more slowly.
#pragma once

#include "game-commons/Runtime/Terrains/terrains.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

class CameraSettings : public Settings {
 public:
  Curve PowerToZoomCurve = Curve::Constant(1);
  Curve CameraMoveSpeedCurve, CameraZoomSpeedCurve;  // units a second, by seconds on the way
  Curve PullAngleToYOffsetCurve;                     // units at full power, by the aim's angle in degrees
  DESCRIBE(CameraSettings, (), PowerToZoomCurve, CameraMoveSpeedCurve, CameraZoomSpeedCurve, PullAngleToYOffsetCurve)
};

struct CameraShakeContext {
  Vec2 Offset{0};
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

class DynamicCameraSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override;
  void Update(float deltaTime) override;

 private:
  Vec2 GetExpectedPosition() const;
  float GetExpectedSize() const;

  Needs<CameraSettings> settings;
  Needs<ActiveAimContext> aim;
  Needs<CameraShakeContext> shake;
  Needs<GameplayTerrainContext> terrain;
  Needs<RoomContext> room;
  NeedsRef<RenderingStack> rendering;
  NeedsRef<PlayArea> playArea;

  float currentMoveTime = 0, currentZoomTime = 0;
  Vec2 equilibriumPosition{0};
  float equilibriumSize = 1;
  std::vector<Ref<ParallaxLayer>> layers;
};

class CameraShakeSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ActiveScreenShakes> shakes;
  Needs<CameraShakeContext> context;
  NeedsRef<RenderingStack> rendering;
};

// Says that the camera should show another area, when something gets there.
class CameraFocusSwitchTrigger : public Component {
 public:
  int SwitchToIndex = 0;
  float TransitionDuration = 4;  // seconds
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(CameraFocusSwitchTrigger, (Component), SwitchToIndex, TransitionDuration)
};
struct CameraFocusSwitchContext {
  int CameraFocusIndex = 0;
  Ref<Engine::Collider> Collider;
  float Duration = 0;
};

struct ICameraFocusSwitcher {
  virtual void SwitchTo(int index) = 0;  // of the terrain's areas; the camera takes its own time
};
class CameraFocusSwitcher final : public virtual Service, public ICameraFocusSwitcher {
 public:
  void SwitchTo(int index) override { room->CameraFocusIndex = index; }

 private:
  Needs<RoomContext> room;
};

}  // namespace Talvero::Ottrel::Gameplay
