#include "game-commons/Runtime/Events/gameplay-events.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/Hashing/hashing.h"
#include "engine/data/describe.h"
#include "engine/data/format.h"

namespace Talvero::Ottrel::Commons::Events {

// --- the daily challenge

EventRewards DailyGameplayEventRewardProvider::GetRewards(const ActiveEventContext& event,
                                                          const DailyGameplayEventConfiguration& configuration) const {
  const DailyGameplayEventRewards& authored = configuration.Rewards;
  EventRewards rewards{authored.ResourceRewards, authored.GachaRewards};
  for (const auto& formula : authored.RewardFormulae)
    if (const int amount = formulas->AmountOf(*formula))
      rewards.ResourceRewards.emplace_back(formula->ResourceId, amount);
  return rewards;
}

static uint32_t SeedOf(std::string_view eventId, DateTime now, std::string_view what) {
  return HashingUtilities::Djb2(FormatText("{0}-{1:yyyy-MM-dd}-{2}", {eventId, now, what}));
}

uint32_t DailySeeds::OfWorld(std::string_view eventId, DateTime now) { return SeedOf(eventId, now, "world"); }
uint32_t DailySeeds::OfDeck(std::string_view eventId, DateTime now) { return SeedOf(eventId, now, "deck"); }

// --- Zovez Iduza

const DeathAlleyStages& DeathAlleyStageProvider::StagesOf(const ActiveEventContext& event) const {
  return *stages->Get(dynamic_cast<const DeathAlleyEventConfiguration&>(*event.Event->Configuration).StagesId);
}

DeathAlleyStageProvider::Reached DeathAlleyStageProvider::GetIndexAndTotalCount(const ActiveEventContext& event) const {
  return {progress->GetProgress(event)->CurrentStageIndex, int(StagesOf(event).Stages.size())};
}

DeathAlleyStageProvider::Stage DeathAlleyStageProvider::GetStage(const ActiveEventContext& event) const {
  const auto [reached, count] = GetIndexAndTotalCount(event);
  const int index = std::clamp(reached, 0, count - 1);
  return {StagesOf(event).Stages.at(index), index};
}

class DeathAlleyRewardProvider final : public EventRewardProviderBase<DeathAlleyEventConfiguration> {
 public:
  EventRewards GetRewards(const ActiveEventContext& event, const DeathAlleyEventConfiguration&) const override {
    return stages->GetStage(event).stage.Rewards;
  }

 private:
  Needs<DeathAlleyStageProvider> stages;
};

class DeathAlleyInfoProvider final : public EventInfoProvider<DeathAlleyEventConfiguration> {
 public:
  std::string GetExtraInfo(const ActiveEventContext& event) const override {
    const auto reached = stages->GetIndexAndTotalCount(event);
    return reached.AllCleared() ? "More stages coming soon!" : fmt::format("Stage {}", reached.index + 1);
  }

 private:
  Needs<DeathAlleyStageProvider> stages;
};

bool DeathAlleyEventProgressFeatureGate::CanAccessFeatureInternal(const DeathAlleyProgressGate* configuration,
                                                                  int currentFeatureStage,
                                                                  std::string& denialReason) const {
  const std::string eventId = configuration ? configuration->DeathAlleyEventId : "";
  const auto reached = progress->GetProgressOrDefault(eventId);
  denialReason.clear();
  if (currentFeatureStage < (reached ? reached->CurrentStageIndex : 0)) return true;
  const Event* event = events->Get(eventId);
  denialReason =
      fmt::format("Complete stage {} of {} to unlock", currentFeatureStage + 1, event ? event->Metadata.Name : eventId);
  return false;
}

void RootGameplayEventBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<DeathAlleyEventProgressRepository>(builder);
  builder.Register<AddressableConfigProvider<DeathAlleyStages>>();
  builder.Register<DeathAlleyProgressProvider>();
  builder.Register<DeathAlleyStageProvider>();
  builder.Register<DeathAlleyRewardProvider>();
  builder.Register<DeathAlleyInfoProvider>();
  builder.Register<DailyGameplayEventRewardProvider>();
}

REGISTER(GameplayEventConfiguration)
REGISTER(DailyGameplayEventRewards)
REGISTER(DailyGameplayEventScaling)
REGISTER(DailyGameplayEventConfiguration)
REGISTER(DeathAlleyEventConfiguration)
REGISTER(DeathAlleyStage)
REGISTER(DeathAlleyStages)
REGISTER(DeathAlleyEventProgress)
REGISTER(DeathAlleyProgressGate)

}  // namespace Talvero::Ottrel::Commons::Events
