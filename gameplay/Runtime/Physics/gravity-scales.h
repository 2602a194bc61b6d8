// Powers and balloons make a body lighter or heavier for a while. They may end in any order: each puts back what it has
// found, unless another one has come since, which then does it at its own end.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

struct GravityScaleContext {
  int ExecutionContext = 0;  // a serial (AbilityExecutionContext): of the ability, or of the balloon's effect
  Ref<Body> Rigidbody;
  float GravityScale = 1;  // before it
};

class GravityScaleContexts final : public ReferenceContextCollectionBase<GravityScaleContext> {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  void Begin(int serial, const Ref<Body>& body);  // before its scale is changed
  void End(int serial, bool reverts = true);
};

}  // namespace Talvero::Ottrel::Gameplay
