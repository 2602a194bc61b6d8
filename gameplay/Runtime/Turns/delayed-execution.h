// Actions that wait, in gameplay time. One that belongs to a body waits longer while something holds the body.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Physics/damage.h"

namespace Talvero::Ottrel::Gameplay {

struct DelayedExecutionContext {
  float Delay = 0;  // seconds
  std::function<void()> Action;
  Ref<Body> Rigidbody = {};
};
using DelayedExecutionQueue = ReferenceContextCollectionBase<DelayedExecutionContext>;

class DelayedExecutionSystem final : public GameplaySystemBase {
 public:
  DelayedExecutionSystem(std::shared_ptr<DelayedExecutionQueue> executionQueue,
                         std::vector<std::shared_ptr<IRigidbodyCaptor>> rigidbodyCaptors)
      : executionQueue(std::move(executionQueue)), rigidbodyCaptors(std::move(rigidbodyCaptors)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<DelayedExecutionQueue> executionQueue;
  const std::vector<std::shared_ptr<IRigidbodyCaptor>> rigidbodyCaptors;
};

}  // namespace Talvero::Ottrel::Gameplay
