// Messages that wait for the next frame, for senders whose listeners must not act in the middle of something:
//
//   dispatcher->Enqueue([=] { MessageBus<DamageContext>::SendMessage(damage); });
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"

namespace Talvero::Ottrel::Gameplay {

class MessageBusDispatcher : public virtual Service {
 public:
  MessageBusDispatcher() { actions.reserve(1024); }

  void Enqueue(std::function<void()> action);
  void ExecuteAll();  // in their order, and those that are added meanwhile
  int Count() const { return static_cast<int>(actions.size()); }

 private:
  std::vector<std::function<void()>> actions;
};

// The first of a room's systems.
class MessageQueueConsumptionSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override { dispatcher->ExecuteAll(); }

 private:
  Needs<MessageBusDispatcher> dispatcher;
};

}  // namespace Talvero::Ottrel::Gameplay
