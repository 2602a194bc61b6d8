#include "gameplay/Runtime/Mechanics/room-wind.h"

#include "engine/random.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void RoomWindModifierApplier::Apply() {
  if (!modifiers->TryGetModifier<RoomHasWind>()) return;
  const Camera& camera = *rendering->GameCamera;
  const float begins = settings->leftToRight ? 0 : 1;
  const Vec2 outside(settings->leftToRight ? settings->forceOffsetX : -settings->forceOffsetX, 0);
  const Vec2 from = camera.ViewportToWorld({begins, 0.75f}) - outside,
             to = camera.ViewportToWorld({1 - begins, 0.25f}) + outside;
  const Vec2 control = BezierExtensions::GetBezierControlPoint(settings->trajectoryParameters, from, to);
  winds->Create({.Trajectory = {Vec3(from, 0), Vec3(control, 0), Vec3(to, 0)},
                 .Vfx = vfxPools->Show(settings->vfxKey, Vec3(from, -3)),
                 .ZoneHeight = camera.View().Size().y});
}

Vec2 RoomWindSystem::PlaceOf(const RoomWindContext& wind) const {
  return Flat(wind.Trajectory.GetValue(Clamp01(wind.Elapsed / settings->duration)));
}

void RoomWindSystem::Update(float deltaTime) {
  for (RoomWindContext& wind : winds->Values()) {
    wind.Elapsed += deltaTime;
    if (wind.Vfx) {
      SceneObject& head = *wind.Vfx->object;
      const Vec2 place = PlaceOf(wind), way = place - Flat(head.Position());
      if (way != Vec2(0)) head.SetRight(way);
      head.SetPosition(place);
    }
    if (wind.Elapsed < settings->duration) continue;
    vfxPools->Return(wind.Vfx);
    winds->SafeRemove(wind);
  }
}

void RoomWindSystem::FixedUpdate(float fixedDeltaTime) {
  for (RoomWindContext& wind : winds->Values()) Push(wind);
}

void RoomWindSystem::Push(RoomWindContext& wind) const {
  const Vec2 zone(PlaceOf(wind).x - Direction() * settings->forceOffsetX, rendering->GameCamera->object->Position().y);
  std::array<Ref<Collider>, 64> buffer;
  for (const Ref<Collider>& blown :
       Physics::OverlapBox(zone, {1, wind.ZoneHeight}, 0, {settings->affectedLayers}, buffer)) {
    if (static_cast<int>(wind.Pushed.size()) >= settings->maxAffectedBodies) return;
    const Ref<Body> body = blown->GetBody();
    if (!body || body->Type() != BodyType::Dynamic || !wind.Pushed.insert(body->InstanceId()).second) continue;
    const float strength = Random::Range(settings->windStrength.Min, settings->windStrength.Max);
    body->Push({Direction() * strength, 0}, Force::Impulse);
  }
}

REGISTER(RoomWindSettings)

ROOM_SYSTEMS(RoomWindSystem)
ROOM_SERVICES(RoomWindModifierApplier)
ROOM_QUEUE(RoomWinds, 1)

}  // namespace Talvero::Ottrel::Gameplay
