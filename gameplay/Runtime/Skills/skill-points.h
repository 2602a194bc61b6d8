// Skill points are claims on one skill each, from the pool that they are for. The run keeps them until they are spent;
// code that grants one during a room also adds a request to spend it at once.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Skills/skill-pool.h"

namespace Talvero::Ottrel::Gameplay {

enum class ConsumptionState { Pending, Consuming, Consumed };

struct SkillPointConsumptionContext {
  SkillPool Pool = SkillPool::Xp;
  ConsumptionState State = ConsumptionState::Pending;
};
using SkillPointConsumes = ReferenceContextCollectionBase<SkillPointConsumptionContext>;

// How many entries the player still has to spend before the room begins. It isn't won before.
struct ActiveSkillChoices {
  int Count = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
