#include "gameplay/Runtime/Turns/delayed-execution.h"

namespace Talvero::Ottrel::Gameplay {

void DelayedExecutionSystem::Update(float deltaTime) {
  for (DelayedExecutionContext& delayed : executionQueue->Values()) {
    const bool held = delayed.Rigidbody && std::any_of(rigidbodyCaptors.begin(), rigidbodyCaptors.end(), [&](auto& captor) {
                        return captor->IsRigidbodyCaptured(delayed.Rigidbody);
                      });
    if (held) continue;
    delayed.Delay -= deltaTime;
    if (delayed.Delay > 0) continue;
    // Removed first, so that one that fails doesn't come again.
    executionQueue->SafeRemove(delayed);
    if (delayed.Action) Log::Guarded("a delayed action", delayed.Action);
  }
}

}  // namespace Talvero::Ottrel::Gameplay
