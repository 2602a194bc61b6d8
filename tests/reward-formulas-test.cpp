#include "game-commons/Runtime/Rewards/reward-formulas.h"

#include <gmock/gmock.h>

#include "tests/make.h"

namespace Talvero::Ottrel::Commons {
namespace {

struct Progress final : virtual Service, IGameProgressController {
  int world = 0;
  int GetRoomInWorld() const override { return -1; }
  int GetCurrentWorldIndex() const override { return world; }
  void FinishCurrentWorld() override {}
  void StartRoom(int) override {}
};

struct RewardFormulasTest : testing::Test {
  const std::shared_ptr<Progress> progress = std::make_shared<Progress>();
};

TEST_F(RewardFormulasTest, ResourcesGrowWithEveryFewWorlds) {
  const auto evaluator = Make<WorldProgressRewardFormulaEvaluator>(progress);
  std::vector<int> amounts;
  for (const int world : {0, 1, 2, 3, 6, 10, 14}) {
    progress->world = world;
    amounts.push_back(evaluator->TryEvaluate(WorldProgressRewardFormula()).value());
  }
  EXPECT_THAT(amounts, testing::ElementsAre(3000, 3000, 3000, 4000, 5000, 5000, 7000)) << "halves go to even steps";
  EXPECT_EQ(evaluator->TryEvaluate(IRewardFormula()), std::nullopt);
}

TEST_F(RewardFormulasTest, SurprisesGrowByPartsOfAPull) {
  const auto evaluator = Make<WorldProgressGachaRewardFormulaEvaluator>(progress);
  progress->world = 10;
  EXPECT_EQ(evaluator->TryEvaluate(WorldProgressGachaRewardFormula()), 0.5f);
  EXPECT_EQ(evaluator->TryEvaluate(IGachaRewardFormula()), std::nullopt);
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
