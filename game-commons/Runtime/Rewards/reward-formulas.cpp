#include "game-commons/Runtime/Rewards/reward-formulas.h"

#include "engine/data/describe.h"
#include "engine/math.h"

namespace Talvero::Ottrel::Commons::inline Rewards {

int WorldProgressRewardFormula::Amount(int worldIndex) const {
  return BaseAmount + Multiplier * RoundToInt(static_cast<float>(worldIndex) / WorldProgressDivider);
}

float WorldProgressGachaRewardFormula::Pulls(int worldIndex) const {
  return WorldProgressMultiplier * static_cast<float>(worldIndex) + static_cast<float>(BasePulls);
}

class WorldProgressRewardFormulaEvaluator final : public virtual Service, public IRewardFormulaEvaluator {
 public:
  std::optional<int> TryEvaluate(const IRewardFormula& formula) const override {
    const auto* growing = dynamic_cast<const WorldProgressRewardFormula*>(&formula);
    return growing ? std::optional(growing->Amount(progress->GetCurrentWorldIndex())) : std::nullopt;
  }

 private:
  Needs<IGameProgressController> progress;
};

class WorldProgressGachaRewardFormulaEvaluator final : public virtual Service, public IGachaRewardFormulaEvaluator {
 public:
  std::optional<float> TryEvaluate(const IGachaRewardFormula& formula) const override {
    const auto* growing = dynamic_cast<const WorldProgressGachaRewardFormula*>(&formula);
    return growing ? std::optional(growing->Pulls(progress->GetCurrentWorldIndex())) : std::nullopt;
  }

 private:
  Needs<IGameProgressController> progress;
};

int RewardFormulas::AmountOf(const IRewardFormula& formula) const {
  for (const auto& evaluator : evaluators)
    if (const auto amount = evaluator->TryEvaluate(formula)) return *amount;
  return 0;
}

float RewardFormulas::PullsOf(const IGachaRewardFormula& formula) const {
  for (const auto& evaluator : gachaEvaluators)
    if (const auto pulls = evaluator->TryEvaluate(formula)) return *pulls;
  return 0;
}

void RootRewardBindings::Configure(Builder& builder) {
  builder.Register<WorldProgressRewardFormulaEvaluator>();
  builder.Register<WorldProgressGachaRewardFormulaEvaluator>();
  builder.Register<RewardFormulas>();
}

REGISTER(IRewardFormula)
REGISTER(WorldProgressRewardFormula)
REGISTER(IGachaRewardFormula)
REGISTER(WorldProgressGachaRewardFormula)

}  // namespace Talvero::Ottrel::Commons::inline Rewards
