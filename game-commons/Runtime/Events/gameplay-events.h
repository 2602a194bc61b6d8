// Events that are played as runs of rooms: the daily challenge, the same for everybody on a date, and Zovez Iduza, a
// ladder of stages. main-menu/Runtime/Events makes their runs.
#pragma once

#include "commons/Runtime/Engine/config-documents.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Rewards/reward-formulas.h"
#include "game-commons/Runtime/Stats/stat-modifier.h"

namespace Talvero::Ottrel::Commons::Events {

class GameplayEventConfiguration : public EventConfiguration {
 public:
  std::string RunConfigurationAddress, EventAnalyticsIdentifier;
  int DeckSize = 2;
  StatModifierList StatModifiers;  // of the player, as he begins
  DESCRIBE(GameplayEventConfiguration, (EventConfiguration), RunConfigurationAddress, EventAnalyticsIdentifier,
           DeckSize, StatModifiers)
};

// --- the daily challenge

struct DailyGameplayEventRewards {
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
  std::vector<std::shared_ptr<const IRewardFormula>> RewardFormulae;
  DESCRIBE(DailyGameplayEventRewards, (), ResourceRewards, GachaRewards, RewardFormulae)
};
struct DailyGameplayEventScaling {
  float DamageScale = 0, RecommendedAttackPowerScale = 0;  // by the player's world
  bool UsePlayerAttackPower = false;
  DESCRIBE(DailyGameplayEventScaling, (), DamageScale, RecommendedAttackPowerScale, UsePlayerAttackPower)
};
class DailyGameplayEventConfiguration : public GameplayEventConfiguration {
 public:
  DailyGameplayEventRewards Rewards;
  DailyGameplayEventScaling Scaling;
  DESCRIBE(DailyGameplayEventConfiguration, (GameplayEventConfiguration), Rewards, Scaling)
};

class DailyGameplayEventRewardProvider final : public EventRewardProviderBase<DailyGameplayEventConfiguration> {
 public:
  EventRewards GetRewards(const ActiveEventContext& event,
                          const DailyGameplayEventConfiguration& configuration) const override;

 private:
  Needs<RewardFormulas> formulas;
};

// By the device's date, in UTC: all who play on a date meet the same rooms and heroes.
namespace DailySeeds {
uint32_t OfWorld(std::string_view eventId, DateTime now);
uint32_t OfDeck(std::string_view eventId, DateTime now);
}  // namespace DailySeeds

// --- Zovez Iduza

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
class DeathAlleyStages : public Object {  // a document
 public:
  std::vector<DeathAlleyStage> Stages;
  DESCRIBE(DeathAlleyStages, (), Stages)
};

class DeathAlleyEventProgress : public EventInstanceEntityBase {
 public:
  int CurrentStageIndex = 0;  // of the next one to play
  DESCRIBE(DeathAlleyEventProgress, (EventInstanceEntityBase), CurrentStageIndex)
};
using DeathAlleyEventProgressRepository = EventProgressRepository<DeathAlleyEventProgress>;
using DeathAlleyProgressProvider = EventProgressProviderBase<DeathAlleyEventProgress>;

class DeathAlleyStageProvider final : public virtual Service {
 public:
  struct Stage {
    const DeathAlleyStage& stage;
    int index;  // from 0
  };
  Stage GetStage(const ActiveEventContext& event) const;  // the next one to play; the last one once all are cleared

  struct Reached {
    int index, count;
    bool AllCleared() const { return index >= count; }
  };
  Reached GetIndexAndTotalCount(const ActiveEventContext& event) const;

 private:
  const DeathAlleyStages& StagesOf(const ActiveEventContext& event) const;

  Needs<IAddressableConfigProvider<DeathAlleyStages>> stages;
  Needs<DeathAlleyProgressProvider> progress;
};

// Locks something until so many stages are cleared.
class DeathAlleyProgressGate : public FeatureGateConfiguration {
 public:
  GameFeatureName DeathAlleyEventId;
  DESCRIBE(DeathAlleyProgressGate, (FeatureGateConfiguration), DeathAlleyEventId)
};
class DeathAlleyEventProgressFeatureGate final : public virtual Service, public FeatureGate<DeathAlleyProgressGate> {
 protected:
  bool CanAccessFeatureInternal(const DeathAlleyProgressGate* configuration, int currentFeatureStage,
                                std::string& denialReason) const override;

 private:
  Needs<DeathAlleyEventProgressRepository> progress;
  Needs<EventCollection> events;
};

struct RootGameplayEventBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::Events
