// Actions that wait, in gameplay time. One that belongs to a body waits longer while something holds the body.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Physics/captors.h"

namespace Talvero::Ottrel::Gameplay {

struct DelayedExecutionContext {
  float Delay = 0;  // seconds
  std::function<void()> Action;
  Ref<Body> Rigidbody = {};
};
using DelayedExecutionQueue = ReferenceContextCollectionBase<DelayedExecutionContext>;

class DelayedExecutionSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<DelayedExecutionQueue> executionQueue;
  NeedsAll<IRigidbodyCaptor> rigidbodyCaptors;
};

}  // namespace Talvero::Ottrel::Gameplay
