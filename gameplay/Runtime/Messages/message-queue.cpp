#include "gameplay/Runtime/Messages/message-queue.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void MessageBusDispatcher::Enqueue(std::function<void()> action) {
  if (actions.size() == actions.capacity())
    Log::Error("MessageBusDispatcher queue resized. Not good if this is happening often");
  actions.push_back(std::move(action));
}

void MessageBusDispatcher::ExecuteAll() {
  for (size_t i = 0; i < actions.size(); ++i) {
    const auto action = std::move(actions[i]);  // it may add more, and so move the others
    Log::Guarded("a queued message", action);
  }
  actions.clear();
}

ROOM_SYSTEMS(MessageQueueConsumptionSystem)
ROOM_SERVICES(MessageBusDispatcher)

}  // namespace Talvero::Ottrel::Gameplay
