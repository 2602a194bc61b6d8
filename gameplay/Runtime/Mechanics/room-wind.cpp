#include "gameplay/Runtime/Mechanics/room-wind.h"

#include "engine/random.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void RoomWindSystem::OnGameplayStarted() {
  if (!modifiers->TryGetModifier<RoomHasWind>()) return;
  const Camera& camera = *rendering->GameCamera;
  const Vec2 outside(settings->forceOffsetX, 0);
  const Vec2 from = camera.ViewportToWorld({0, 0.75f}) - outside, to = camera.ViewportToWorld({1, 0.25f}) + outside;
  const Vec2 control = BezierExtensions::GetBezierControlPoint(settings->trajectoryParameters, from, to);
  gust = Gust{.way = {Vec3(from, 0), Vec3(control, 0), Vec3(to, 0)},
              .vfx = vfxPools->Show(settings->vfxKey, Vec3(from, -3)),
              .zoneHeight = camera.View().Size().y};
}

void RoomWindSystem::Update(float deltaTime) {
  if (!gust) return;
  gust->elapsed += deltaTime;
  if (gust->vfx) {
    SceneObject& head = *gust->vfx->object;
    const Vec2 place = gust->Place(settings->duration), way = place - Flat(head.Position());
    if (way != Vec2(0)) head.SetRight(way);
    head.SetPosition(place);
  }
  if (gust->elapsed < settings->duration) return;
  vfxPools->Return(gust->vfx);
  gust.reset();
}

void RoomWindSystem::FixedUpdate(float fixedDeltaTime) {
  if (!gust) return;
  const Vec2 zone(gust->Place(settings->duration).x - settings->forceOffsetX,
                  rendering->GameCamera->object->Position().y);
  std::array<Ref<Collider>, 64> buffer;
  for (const Ref<Collider>& blown :
       Physics::OverlapBox(zone, {1, gust->zoneHeight}, 0, {settings->affectedLayers}, buffer)) {
    if (static_cast<int>(gust->pushed.size()) >= settings->maxAffectedBodies) return;
    const Ref<Body> body = blown->GetBody();
    if (!body || body->Type() != BodyType::Dynamic || !gust->pushed.insert(body->InstanceId()).second) continue;
    body->Push({Random::Range(settings->windStrength.Min, settings->windStrength.Max), 0}, Force::Impulse);
  }
}

REGISTER(RoomWindSettings)

ROOM_SYSTEMS(RoomWindSystem)

}  // namespace Talvero::Ottrel::Gameplay
