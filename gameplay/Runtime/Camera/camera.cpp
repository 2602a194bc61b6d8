#include "gameplay/Runtime/Camera/camera.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/bosslets.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

struct CameraShakeContext {
  Vec2 Offset{0};
};

class DynamicCameraSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnDisplay() override;
  void OnGameplayStarted() override;
  void Update(float deltaTime) override;

 private:
  Vec2 GetExpectedPosition() const;
  float GetExpectedSize() const;
  void Frame();
  void Place();
  void Settle();
  void FitWindow();

  Needs<CameraSettings> settings;
  Needs<ActiveAimContext> aim;
  Needs<CameraShakeContext> shake;
  Needs<GameplayTerrainContext> terrain;
  Needs<RoomContext> room;
  Needs<CloseUp> closeUp;
  NeedsRef<RenderingStack> rendering;
  NeedsRef<PlayArea> playArea;

  Vec2 position{0};  // where the camera is, but for a close-up
  float size = 1;    // half of the view's height there
  float aspect = 0;  // of the window, which may change at any time
  float lowest = 0;  // height that may be seen: windows taller than wide show more sky, not where the ground ends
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

// Follows what comes out of a boss. The camera takes its own time.
class CameraFocusSwitcher final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<CameraFocusSwitchContext>::RegisterListener(
        *this, [this](const CameraFocusSwitchContext& reached) { Follow(reached); });
  }

 private:
  void Follow(const CameraFocusSwitchContext& reached);

  Needs<RoomContext> room;
  Needs<IFtueAnalyticsHandler> reports;
  bool reported = false;
};

class CameraFocusSwitchTrigger : public Component {
 public:
  int switchToIndex = 0;
  void OnTriggerEnter(Collider& other) override {
    MessageBus<CameraFocusSwitchContext>::SendMessage({switchToIndex, &other});
  }
  DESCRIBE(CameraFocusSwitchTrigger, (Component), switchToIndex)
};

// --- framing

static const CameraFocus& CurrentFocus(const GameplayTerrainContext& terrain, const RoomContext& room) {
  return *terrain.Terrain->cameraFocuses.at(room.CameraFocusIndex);
}

Vec2 DynamicCameraSystem::GetExpectedPosition() const {
  Vec2 center = CurrentFocus(*terrain, *room).Center();
  if (const auto& active = aim->ActiveAim)
    center.y += settings->PullAngleToYOffsetCurve(AngleOf(*active)) * glm::length(*active);
  center.y = std::max(center.y, lowest + GetExpectedSize());
  return center;
}

float DynamicCameraSystem::GetExpectedSize() const {
  const Vec2 focus = CurrentFocus(*terrain, *room).Size();
  const float size = std::max(focus.x / rendering->GameCamera->Aspect(), focus.y) / 2;
  return aim->ActiveAim ? size * settings->PowerToZoomCurve(glm::length(*aim->ActiveAim)) : size;
}

void DynamicCameraSystem::Frame() {
  position = GetExpectedPosition();
  size = GetExpectedSize();
  Place();
}

void DynamicCameraSystem::Place() {
  Camera& camera = *rendering->GameCamera;
  position.y = std::max(position.y, lowest + size);  // place and size each take their own time to get there
  const Box view = closeUp->Seen(Box::Around(position, 2 * size * Vec2(camera.Aspect(), 1)));
  camera.halfHeight = view.Extents().y;
  camera.object->SetPosition(view.Center());
}

// From here, what lies behind the room is seen as it was authored.
void DynamicCameraSystem::Settle() {
  Frame();
  equilibriumPosition = Flat(rendering->GameCamera->object->Position());
  equilibriumSize = rendering->GameCamera->halfHeight;
}

void DynamicCameraSystem::FitWindow() {
  const Camera& camera = *rendering->GameCamera;
  if (std::exchange(aspect, camera.Aspect()) == camera.Aspect()) return;
  Settle();
  playArea->levelVisibleBounds->SetSize(2 * size * Vec2(aspect, 1));
}

// Before the first picture of the room is drawn.
GameplayTaskPtr DynamicCameraSystem::OnDisplay() {
  constexpr float Rim = 0.6f;
  for (const Ref<GameplayTerrainView>& ground : FindAll<GameplayTerrainView>())
    lowest = std::min(lowest, ground->terrainCollider->Bounds().min.y + Rim);
  Frame();
  return nullptr;
}

void DynamicCameraSystem::OnGameplayStarted() {
  Settle();  // the window may have changed since
  layers = FindAll<ParallaxLayer>();
  for (const Ref<ParallaxLayer>& layer : layers) layer->CaptureEquilibrium();
}

void DynamicCameraSystem::Update(float deltaTime) {
  FitWindow();
  const Vec2 target = GetExpectedPosition();
  position = MoveTowards(position, target, settings->CameraMoveSpeedCurve(currentMoveTime) * deltaTime);
  currentMoveTime = Same(position, target) ? 0 : currentMoveTime + deltaTime;

  const float wanted = GetExpectedSize();
  size = MoveTowards(size, wanted, settings->CameraZoomSpeedCurve(currentZoomTime) * deltaTime);
  currentZoomTime = size == wanted ? 0 : currentZoomTime + deltaTime;
  Place();

  playArea->levelVisibleBounds->object->SetPosition(position);
  const Camera& camera = *rendering->GameCamera;
  const Vec2 way = Flat(camera.object->Position()) + shake->Offset - equilibriumPosition;
  for (const Ref<ParallaxLayer>& layer : layers)
    if (layer) layer->UpdateParallax(way, (equilibriumSize - camera.halfHeight) / equilibriumSize);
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
    const Vec2 lots(Random::ForShow().Value(), Random::ForShow().Value());
    offset += wave.CameraShakeIntensity * wave.Sway(wave.Frequency * shake.Elapsed + wave.Offset, lots);
    shake.Elapsed += deltaTime;
    if (shake.Elapsed >= wave.Duration) shakes->SafeRemove(shake);
  }
  context->Offset = shakes->Any() ? offset : Vec2(0);
  rendering->CameraRoot->SetPosition(context->Offset);
}

// --- other areas

void CameraFocusSwitcher::Follow(const CameraFocusSwitchContext& reached) {
  if (!reached.Collider->object->Get<Bosslet>()) return;
  room->CameraFocusIndex = reached.CameraFocusIndex;
  if (!std::exchange(reported, true)) reports->SendStep(FtueDispatchReason::BossPlinkoEntered);
}

REGISTER(CameraSettings)
REGISTER(ParallaxLayer)
REGISTER(CameraFocusSwitchTrigger)

ROOM_SYSTEMS(DynamicCameraSystem, CameraShakeSystem, CameraFocusSwitcher)
ROOM_CONTEXTS(CameraShakeContext)

}  // namespace Talvero::Ottrel::Gameplay
