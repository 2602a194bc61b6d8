#include "gameplay/Runtime/Camera/camera.h"

#include "engine/describe.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// --- framing

static const CameraFocus& CurrentFocus(const GameplayTerrainContext& terrain, const RoomContext& room) {
  return *terrain.Terrain->cameraFocuses.at(room.CameraFocusIndex);
}

Vec2 DynamicCameraSystem::GetExpectedPosition() const {
  Vec2 center = CurrentFocus(*terrain, *room).Center();
  if (const auto& active = aim->ActiveAim)
    center.y += settings->PullAngleToYOffsetCurve(std::atan2(active->y, active->x) * ToDegrees) * glm::length(*active);
  return center + shake->Offset;
}

float DynamicCameraSystem::GetExpectedSize() const {
  const Vec2 focus = CurrentFocus(*terrain, *room).Size();
  const float size = std::max(focus.x / rendering->GameCamera->Aspect(), focus.y) / 2;
  return aim->ActiveAim ? size * settings->PowerToZoomCurve(glm::length(*aim->ActiveAim)) : size;
}

void DynamicCameraSystem::OnGameplayStarted() {
  equilibriumPosition = GetExpectedPosition();
  equilibriumSize = GetExpectedSize();
  layers = FindAll<ParallaxLayer>();
  for (const Ref<ParallaxLayer>& layer : layers) layer->CaptureEquilibrium();
}

void DynamicCameraSystem::Update(float deltaTime) {
  Camera& camera = *rendering->GameCamera;
  const Vec2 target = GetExpectedPosition();
  const Vec2 position =
      MoveTowards(Flat(camera.object->Position()), target, settings->CameraMoveSpeedCurve(currentMoveTime) * deltaTime);
  camera.object->SetPosition(position);
  currentMoveTime = Same(position, target) ? 0 : currentMoveTime + deltaTime;

  const float size = GetExpectedSize();
  camera.halfHeight = MoveTowards(camera.halfHeight, size, settings->CameraZoomSpeedCurve(currentZoomTime) * deltaTime);
  currentZoomTime = camera.halfHeight == size ? 0 : currentZoomTime + deltaTime;

  playArea->levelVisibleBounds->object->SetPosition(position);
  for (const Ref<ParallaxLayer>& layer : layers)
    if (layer)
      layer->UpdateParallax(position - equilibriumPosition, (equilibriumSize - camera.halfHeight) / equilibriumSize);
}

void ParallaxLayer::CaptureEquilibrium() {
  equilibriumPosition = Flat(object->Position());
  equilibriumScale = object->LocalScale();
}

void ParallaxLayer::UpdateParallax(Vec2 cameraWay, float zoomedIn) {
  object->SetPosition(equilibriumPosition + cameraWay * parallaxFactor);
  object->SetLocalScale(equilibriumScale * (1 + zoomedIn * parallaxScaleFactor));
}

// --- shaking

void CameraShakeSystem::Update(float deltaTime) {
  if (!shakes->Any()) return;
  Vec2 offset(0);
  for (ActiveScreenShake& shake : shakes->Values()) {
    const ScreenShakeParameters& wave = shake.Parameters;
    offset += wave.CameraShakeIntensity * wave.Sway(wave.Frequency * shake.Elapsed + wave.Offset);
    shake.Elapsed += deltaTime;
    if (shake.Elapsed >= wave.Duration) shakes->SafeRemove(shake);
  }
  context->Offset = shakes->Any() ? offset : Vec2(0);
  rendering->CameraRoot->SetPosition(context->Offset);
}

// --- other areas

void CameraFocusSwitchTrigger::OnTriggerEnter(Collider& other) {
  MessageBus<CameraFocusSwitchContext>::SendMessage(
      {.CameraFocusIndex = SwitchToIndex, .Collider = &other, .Duration = TransitionDuration});
}

REGISTER(CameraSettings)
REGISTER(ParallaxLayer)
REGISTER(CameraFocusSwitchTrigger)

ROOM_SYSTEMS(DynamicCameraSystem, CameraShakeSystem)
ROOM_SERVICES(CameraFocusSwitcher)
ROOM_CONTEXTS(CameraShakeContext)

}  // namespace Talvero::Ottrel::Gameplay
