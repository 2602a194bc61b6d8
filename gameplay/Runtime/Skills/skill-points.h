// Skill points are claims on one skill each, from the pool that they are for. The run keeps them until they are spent;
// whoever grants one during a room also asks for it to be spent at once.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/data/assets.h"
#include "game-commons/Runtime/Skills/skill-pool.h"

namespace Talvero::Ottrel::Gameplay {

enum class ConsumptionState { Pending, Consuming, Consumed };

struct SkillPointConsumptionContext {
  SkillPool Pool = SkillPool::Xp;
  ConsumptionState State = ConsumptionState::Pending;
};
using SkillPointConsumes = ReferenceContextCollectionBase<SkillPointConsumptionContext>;

// For who wants to hear that a tier is full. Nothing tells it so far: the bar itself asks for the skill.
struct XpBarFilledContext {};
using XpBarFills = ReferenceContextCollectionBase<XpBarFilledContext>;

// How many skills a room that only gives still has for the player. It isn't won before.
struct ActiveSkillChoices {
  int Count = 0;
};

class XpVisualSettings : public Settings {
 public:
  float skillSelectionDelay = 1;  // seconds until the first skills are offered
  DESCRIBE(XpVisualSettings, (), skillSelectionDelay)
};

}  // namespace Talvero::Ottrel::Gameplay
