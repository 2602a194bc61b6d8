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
class PlinkoEventConfiguration : public EventConfiguration {
 public:
  std::string LayoutId;
  int InitialBallCount = 0;
  DESCRIBE(PlinkoEventConfiguration, (EventConfiguration), LayoutId, InitialBallCount)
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

struct PlinkoTubeConfiguration {
  ResourceName ResourceId;
  int Multiplier = 0;
  float Weight = 0;
  DESCRIBE(PlinkoTubeConfiguration, (), ResourceId, Multiplier, Weight)
};
enum class BumperSize { Small, Medium, Large, XLarge };
BOOST_DESCRIBE_ENUM(BumperSize, Small, Medium, Large, XLarge)
struct SmallBumperRewardConfiguration {
  BumperSize Size{};
  int Hp = 0, CashMultiplier = 0;
  DESCRIBE(SmallBumperRewardConfiguration, (), Size, Hp, CashMultiplier)
};
struct BumperRewardEntry {
  int Hp = 0;
  std::optional<Talvero::Commons::GachaReward> GachaReward;
  std::optional<Talvero::Commons::ResourceReward> ResourceReward;
  DESCRIBE(BumperRewardEntry, (), Hp, GachaReward, ResourceReward)
};
struct LargeBumperRewardConfiguration {
  std::string BumperId;
  std::vector<BumperRewardEntry> RewardTable;
  DESCRIBE(LargeBumperRewardConfiguration, (), BumperId, RewardTable)
};
class PlinkoLayoutConfiguration : public Object {
 public:
  std::string LayoutId;
  std::vector<std::string> ShapeIds;
  uint32_t Seed = 0;
  std::vector<PlinkoTubeConfiguration> Tubes;
  std::vector<SmallBumperRewardConfiguration> SmallBumpers;
  std::vector<LargeBumperRewardConfiguration> LargeBumpers;
  DESCRIBE(PlinkoLayoutConfiguration, (), LayoutId, ShapeIds, Seed, Tubes, SmallBumpers, LargeBumpers)
};

}  // namespace Talvero::Ottrel::Commons
