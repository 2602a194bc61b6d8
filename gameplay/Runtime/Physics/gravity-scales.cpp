#include "gameplay/Runtime/Physics/gravity-scales.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void GravityScaleContexts::Begin(int serial, const Ref<Body>& body) {
  Create({.ExecutionContext = serial, .Rigidbody = body, .GravityScale = body->GravityScale()});
}

void GravityScaleContexts::End(int serial, bool reverts) {
  const GravityScaleContext* ending = nullptr;
  GravityScaleContext* next = nullptr;  // of the same body
  for (GravityScaleContext& change : Values()) {
    if (!ending && change.ExecutionContext == serial)
      ending = &change;
    else if (ending && !next && change.Rigidbody == ending->Rigidbody)
      next = &change;
  }
  if (!ending) return;
  if (reverts && next)
    next->GravityScale = ending->GravityScale;
  else if (reverts && ending->Rigidbody)
    ending->Rigidbody->SetGravityScale(ending->GravityScale);
  Remove(*ending);
}

ROOM_QUEUE(GravityScaleContexts, 5)

}  // namespace Talvero::Ottrel::Gameplay
