// Rewards that grow with the worlds that the player has come to. Documents hold formulas; before it is paid, one asks
// for today's amount:
//
//   formulas->AmountOf(formula)
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "game-commons/Runtime/Progress/game-progress.h"

namespace Talvero::Ottrel::Commons::inline Rewards {

// --- of a resource

class IRewardFormula : public Object {
 public:
  ResourceName ResourceId;
  DESCRIBE(IRewardFormula, (), ResourceId)
};

class WorldProgressRewardFormula : public IRewardFormula {
 public:
  int BaseAmount = 3000, Multiplier = 1000;
  float WorldProgressDivider = 4;
  int Amount(int worldIndex) const;
  DESCRIBE(WorldProgressRewardFormula, (IRewardFormula), BaseAmount, Multiplier, WorldProgressDivider)
};

// --- of surprises, which may be worth a part of one

class IGachaRewardFormula : public Object {
 public:
  SurpriseTableName GachaId;
  AssetReference<Sprite> IconAddress;
  DESCRIBE(IGachaRewardFormula, (), GachaId, IconAddress)
};

class WorldProgressGachaRewardFormula : public IGachaRewardFormula {
 public:
  int BasePulls = 0;
  float WorldProgressMultiplier = 0.05f;
  float Pulls(int worldIndex) const;
  DESCRIBE(WorldProgressGachaRewardFormula, (IGachaRewardFormula), BasePulls, WorldProgressMultiplier)
};

// --- who knows what they are worth now. There may be one for each kind: the first that does decides.

struct IRewardFormulaEvaluator {
  virtual std::optional<int> TryEvaluate(const IRewardFormula& formula) const = 0;
};
struct IGachaRewardFormulaEvaluator {
  virtual std::optional<float> TryEvaluate(const IGachaRewardFormula& formula) const = 0;
};

class RewardFormulas final : public virtual Service {
 public:
  int AmountOf(const IRewardFormula& formula) const;  // 0 for a kind that no provider knows
  float PullsOf(const IGachaRewardFormula& formula) const;

 private:
  NeedsAll<IRewardFormulaEvaluator> evaluators;
  NeedsAll<IGachaRewardFormulaEvaluator> gachaEvaluators;
};

struct RootRewardBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Rewards
