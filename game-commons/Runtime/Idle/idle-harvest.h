// What grows while the player is away: a cart fills by one load after each interval, up to so many. Claiming empties
// it; the interval that has begun goes on. A quick harvest brings loads at once, for a price.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "game-commons/Runtime/Rewards/reward-formulas.h"

namespace Talvero::Ottrel::Commons::inline Idle {

struct IdleIntervalSettings {
  TimeSpan Interval{};  // 0: nothing grows
  int MaxAccumulationCount = 0;
  std::vector<ResourceReward> Rewards;  // of one interval, as are all here
  std::vector<std::shared_ptr<const IRewardFormula>> RewardFormulas;
  std::vector<std::shared_ptr<const IGachaRewardFormula>> GachaRewardFormulas;
  DESCRIBE(IdleIntervalSettings, (), Interval, MaxAccumulationCount, Rewards, RewardFormulas, GachaRewardFormulas)
};
struct QuickHarvestSettings {
  float IntervalRewardMultiplier = 2;  // what it brings, in loads
  std::vector<CostPtr> Costs;
  DESCRIBE(QuickHarvestSettings, (), IntervalRewardMultiplier, Costs)
};
class IdleHarvestFeatureConfiguration : public IGameFeature {  // a document
 public:
  IdleIntervalSettings IntervalSettings;
  Idle::QuickHarvestSettings QuickHarvestSettings;
  const std::string& FeatureId() const override;  // also the place where quick harvests are counted
  DESCRIBE(IdleHarvestFeatureConfiguration, (IGameFeature), IntervalSettings, QuickHarvestSettings)
};

class IdleHarvestProgress : public GuidEntityBase {
 public:
  DateTime LastHarvestTime{};  // intervals are counted from here
  DESCRIBE(IdleHarvestProgress, (GuidEntityBase), LastHarvestTime)
};
using IdleHarvestRepository = UniqueJsonFileRepository<Guid, IdleHarvestProgress>;

struct IdleHarvestRewards {
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
};

// It gives the player nothing itself: the caller does.
class IdleHarvestController final : public virtual Service,
                                    public IGameFeatureHandler,
                                    public IGameFeatureHandlerOf<IdleHarvestFeatureConfiguration> {
 public:
  int GetAccumulatedCount() const;  // loads in the cart; 0 also before the feature is there
  int GetMaxAccumulatedCount() const { return configuration->IntervalSettings.MaxAccumulationCount; }
  TimeSpan GetMaxHarvestDuration() const;
  std::optional<TimeSpan> GetCurrentHarvestDuration() const;  // goes on when the cart is full
  std::optional<TimeSpan> GetTimeUntilNextClaim() const;      // until the next load; none for a full cart
  IdleHarvestRewards GetAccumulatedRewards() const;
  IdleHarvestRewards GetQuickHarvestRewards() const;
  IdleHarvestRewards ClaimAccumulatedRewards();  // what was in the cart
  bool IsQuickHarvestAvailable() const;          // one for a currency, that is
  const std::vector<CostPtr>& GetQuickHarvestCosts() const { return configuration->QuickHarvestSettings.Costs; }

  bool CanHandleFeature(std::string_view featureId) const override { return featureId == configuration->FeatureId(); }
  void OnFeatureActivated(std::string_view featureId) override;  // the first time, the cart begins to fill
  const IdleHarvestFeatureConfiguration* ActiveFeature() const override;

 private:
  int64_t WholeIntervals() const;  // also those that the cart had no room for
  IdleHarvestRewards RewardsOf(int intervals, float multiplier) const;

  Needs<IdleHarvestFeatureConfiguration> configuration;
  Needs<IdleHarvestRepository> harvests;
  Needs<IDateTimeProvider> clock;
  Needs<RewardFormulas> formulas;
  Needs<CostController> costs;
  Needs<CostLimitController> limits;
};

struct RootIdleBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Idle
