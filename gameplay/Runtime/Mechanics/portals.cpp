#include "gameplay/Runtime/Mechanics/portals.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "gameplay/Runtime/Mechanics/joints.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void Portal::OnTriggerEnter(Collider& other) {
  const Ref<Body> body = other.GetBody();
  if (!body || body->Type() != BodyType::Dynamic) return;
  MessageBus<PortalCaptureContext>::SendMessage(
      {.Portal = this, .CapturedRigidbody = body, .LocalPosition = object->World().InversePoint(body->Position())});
}

void PortalSystem::Initialize() {
  for (const Ref<Portal>& portal : FindAll<Portal>())
    if (!portal->pairPortal || !portal->pairPortal->object->IsActive()) portal->object->SetActive(false);
  MessageBus<PortalCaptureContext>::RegisterListener(
      *this, [this](const PortalCaptureContext& capture) { captures->Create(capture); });
}

void PortalSystem::FixedUpdate(float fixedDeltaTime) {
  for (const PortalCaptureContext& capture : captures->Values()) {
    captures->SafeRemove(capture);
    if (!capture.CapturedRigidbody || !capture.Portal || !capture.Portal->pairPortal) continue;
    KillAllJoints(*capture.CapturedRigidbody);
    if (!HasJustPassed(capture)) Teleport(capture);
  }
  std::erase_if(timeouts, [=](PortalCaptureTimeout& timeout) { return (timeout.seconds -= fixedDeltaTime) <= 0; });
}

bool PortalSystem::HasJustPassed(const PortalCaptureContext& capture) const {
  const Ref<Portal>&here = capture.Portal, &there = capture.Portal->pairPortal;
  return std::ranges::any_of(timeouts, [&](const PortalCaptureTimeout& timeout) {
    return timeout.body == capture.CapturedRigidbody &&
           ((timeout.entered == here && timeout.left == there) || (timeout.entered == there && timeout.left == here));
  });
}

void PortalSystem::Teleport(const PortalCaptureContext& capture) {
  const Portal &entered = *capture.Portal, &left = *entered.pairPortal;
  Body& body = *capture.CapturedRigidbody;
  const Vec3 before = body.object->Position();
  const Vec2 way = left.object->Right(), matching = left.object->World().Point(capture.LocalPosition);
  body.SetPosition(left.object->Get<Collider>()->ClosestPoint(matching + way * 2.0f));
  body.SetVelocity(way * std::max(glm::length(body.Velocity()), SlowestExit));
  for (const Ref<TrailRenderer>& trail : body.object->GetAllInChildren<TrailRenderer>()) trail->Clear();
  vfxPools->Show(entered.passVfx, before);
  vfxPools->Show(left.passVfx, body.object->Position());
  timeouts.push_back({capture.Portal, entered.pairPortal, capture.CapturedRigidbody, Timeout});
}

REGISTER(Portal)

ROOM_SYSTEMS(PortalSystem)
ROOM_QUEUE(PortalCaptures, 5)

}  // namespace Talvero::Ottrel::Gameplay
