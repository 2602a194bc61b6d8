#include "gameplay/Runtime/Turns/delayed-execution.h"

namespace Talvero::Ottrel::Gameplay {

void DelayedExecutionSystem::Update(float deltaTime) {
  for (DelayedExecutionContext& delayed : executionQueue->Values()) {
    if (IsHeld(delayed.Rigidbody)) continue;
    delayed.Delay -= deltaTime;
    if (delayed.Delay > 0) continue;
    // Removed first, so that one that fails doesn't come again.
    const auto action = std::move(delayed.Action);
    executionQueue->SafeRemove(delayed);
    if (action) Log::Guarded("a delayed action", action);
  }
}

bool DelayedExecutionSystem::IsHeld(const Ref<Body>& body) const {
  return body && std::any_of(rigidbodyCaptors.begin(), rigidbodyCaptors.end(),
                             [&](auto& captor) { return captor->IsRigidbodyCaptured(body); });
}

}  // namespace Talvero::Ottrel::Gameplay
