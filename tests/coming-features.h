// The documents of features that are still to come: events. Only sixty-days reads them, to
// tune what they pay; whoever builds a feature takes its classes from here.
#pragma once

#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Rewards/reward-formulas.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons {

using Talvero::Commons::CostPtr;
using Talvero::Commons::GachaReward;
using Talvero::Commons::ResourceReward;

// --- events

using Events::EventConfiguration;
using Events::EventRewards;

class GameplayEventConfiguration : public EventConfiguration {
 public:
  std::string RunConfigurationAddress, EventAnalyticsIdentifier;
  int DeckSize = 2;
  std::vector<std::shared_ptr<const StatModifier>> StatModifiers;
  DESCRIBE(GameplayEventConfiguration, (EventConfiguration), RunConfigurationAddress, EventAnalyticsIdentifier,
           DeckSize, StatModifiers)
};
struct DailyGameplayEventRewards {
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
  std::vector<std::shared_ptr<const IRewardFormula>> RewardFormulae;
  DESCRIBE(DailyGameplayEventRewards, (), ResourceRewards, GachaRewards, RewardFormulae)
};
struct DailyGameplayEventScaling {
  float DamageScale = 0, RecommendedAttackPowerScale = 0;
  bool UsePlayerAttackPower = false;
  DESCRIBE(DailyGameplayEventScaling, (), DamageScale, RecommendedAttackPowerScale, UsePlayerAttackPower)
};
class DailyGameplayEventConfiguration : public GameplayEventConfiguration {
 public:
  DailyGameplayEventRewards Rewards;
  DailyGameplayEventScaling Scaling;
  DESCRIBE(DailyGameplayEventConfiguration, (GameplayEventConfiguration), Rewards, Scaling)
};
class DeathAlleyEventConfiguration : public GameplayEventConfiguration {
 public:
  std::string StagesId;
  DESCRIBE(DeathAlleyEventConfiguration, (GameplayEventConfiguration), StagesId)
};
struct DeathAlleyStage {
  int RecommendedAttackPower = 0;
  EventRewards Rewards;
  DESCRIBE(DeathAlleyStage, (), RecommendedAttackPower, Rewards)
};
class DeathAlleyStages : public Object {
 public:
  std::vector<DeathAlleyStage> Stages;
  DESCRIBE(DeathAlleyStages, (), Stages)
};

}  // namespace Talvero::Ottrel::Commons
