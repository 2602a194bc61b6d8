#include "main-menu/Runtime/Ftue/ftue-conditions.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel::MainMenu {

// --- one condition each

template <class TCondition>
class FtueConditionEvaluatorBase : public virtual Service, public IFtueConditionEvaluator {
 public:
  bool CanEvaluate(const IFtueCondition& condition) const override {
    return dynamic_cast<const TCondition*>(&condition);
  }
  bool Evaluate(const IFtueCondition& condition) const override {
    return Holds(dynamic_cast<const TCondition&>(condition));
  }

 protected:
  virtual bool Holds(const TCondition& condition) const = 0;
};

class LockedCharacterConditionEvaluator final : public FtueConditionEvaluatorBase<LockedCharacterStepCondition> {
  bool Holds(const LockedCharacterStepCondition& condition) const override {
    return !heroes->HasUnlockedCharacter(condition.CharacterId);
  }
  Needs<PlayerCharacterProvider> heroes;
};

class LockedTalentConditionEvaluator final : public FtueConditionEvaluatorBase<LockedTalentStepCondition> {
  bool Holds(const LockedTalentStepCondition& condition) const override {
    const GachaCardState state = talents->GetState(condition.TalentId);
    return state != GachaCardState::Unlocked && state != GachaCardState::Max;
  }
  Needs<PlayerTalentController> talents;
};

class WorldProgressConditionEvaluator final : public FtueConditionEvaluatorBase<WorldProgressCondition> {
  bool Holds(const WorldProgressCondition& condition) const override {
    return (progress->GetCurrentWorldIndex() + 1 == condition.WorldNumber) != condition.Not;
  }
  Needs<IGameProgressController> progress;
};

class FtueFlagSetConditionEvaluator final : public FtueConditionEvaluatorBase<FtueFlagSetCondition> {
  bool Holds(const FtueFlagSetCondition& condition) const override {
    return features->HasSeenFtue(condition.Flag) == condition.CheckSet;
  }
  Needs<FeatureAccessTracker> features;
};

// --- all together

bool FtueConditions::Hold(const std::vector<FtueConditionGroup>& groups) const {
  bool holds = true;
  ConditionOperator joins = ConditionOperator::All;
  for (const FtueConditionGroup& group : groups) {
    const bool next = Holds(group);
    holds = joins == ConditionOperator::Any ? holds || next : holds && next;
    joins = group.ConcatOperator;
  }
  return holds;
}

bool FtueConditions::Holds(const FtueConditionGroup& group) const {
  const auto holds = [this](const auto& condition) { return Holds(*condition); };
  return group.GroupOperator == ConditionOperator::Any ? std::ranges::any_of(group.Conditions, holds)
                                                       : std::ranges::all_of(group.Conditions, holds);
}

bool FtueConditions::Holds(const IFtueCondition& condition) const {
  for (const auto& evaluator : evaluators)
    if (evaluator->CanEvaluate(condition)) return evaluator->Evaluate(condition);
  throw std::logic_error("nobody knows whether " + condition.Description());
}

void FtueConditionBindings::Configure(Builder& builder) {
  builder.Register<LockedCharacterConditionEvaluator>();
  builder.Register<LockedTalentConditionEvaluator>();
  builder.Register<WorldProgressConditionEvaluator>();
  builder.Register<FtueFlagSetConditionEvaluator>();
  builder.Register<FtueConditions>();
}

REGISTER(IFtueCondition)
REGISTER(FtueFlagSetCondition)
REGISTER(LockedCharacterStepCondition)
REGISTER(LockedTalentStepCondition)
REGISTER(WorldProgressCondition)
REGISTER(FtueConditionGroup)

}  // namespace Talvero::Ottrel::MainMenu
