// Some things hold bodies: tubes, cannons. What they hold is out of the game for now.
#pragma once

#include "commons/talvero.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

struct IRigidbodyCaptor {
  virtual bool IsRigidbodyCaptured(const Ref<Body>& body) const = 0;
  virtual void Forget(const Ref<Body>& body) {}  // the body is back in its pool: don't let it go later
};
bool IsHeld(const std::vector<std::shared_ptr<IRigidbodyCaptor>>& captors, const Ref<Body>& body);  // by any of them

}  // namespace Talvero::Ottrel::Gameplay
