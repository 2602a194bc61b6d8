// Abilities that act on what lies around the hero: first targets are marked, then they are pulled, held or tied.
#pragma once

#include "game-commons/Runtime/Effects/target-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Abilities/abilities.h"

namespace Talvero::Ottrel::Gameplay {

// On enemies: how large abilities take them to be.
class TargetSize : public Component {
 public:
  float size = 1;
  DESCRIBE(TargetSize, (Component), size)
};

// --- tied to the hero, until the end of the ability or until it tears

struct TemporaryJointContext {
  int ExecutionContext = 0;  // the ability's serial
  Ref<Engine::Joint> Joint;
};
class TemporaryJoints final : public ReferenceContextCollectionBase<TemporaryJointContext>, public IAbilityRecords {
 public:
  using ReferenceContextCollectionBase::ReferenceContextCollectionBase;
  FixedJoint& Tie(const AbilityExecutionContext& ability, const Ref<Body>& other);
  void Forget(int ability) override;
};

}  // namespace Talvero::Ottrel::Gameplay
