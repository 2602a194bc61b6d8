#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void DelayedExecutionSystem::Update(float deltaTime) {
  for (DelayedExecutionContext& delayed : executionQueue->Values()) {
    if (IsHeld(rigidbodyCaptors, delayed.Rigidbody)) continue;
    delayed.Delay -= deltaTime;
    if (delayed.Delay > 0) continue;
    // Removed first, so that one that fails doesn't come again.
    const auto action = std::move(delayed.Action);
    executionQueue->SafeRemove(delayed);
    if (action) Log::Guarded("a delayed action", action);
  }
}

ROOM_SYSTEMS(DelayedExecutionSystem)
ROOM_QUEUE(DelayedExecutionQueue, 10)

}  // namespace Talvero::Ottrel::Gameplay
