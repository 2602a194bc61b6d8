// All skills of the run so far, and what they add up to.
#pragma once

#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Skills/UI/skill-card.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

class CollectedSkillsPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  Element<SceneObject> cards{"Cards"}, none{"None"};
  Element<Text> attackPower{"Attack/Label"}, maxHealth{"Health/Label"}, luck{"Luck/Label"};
  Needs<SkillCollectionProvider> collection;
  Needs<SkillTracker> tracker;
  Needs<SkillStatModifierProvider> modifiers;
  Needs<IStatProvider> stats;
  Needs<SkillCardPainter> painter;
};

}  // namespace Talvero::Ottrel::Gameplay
