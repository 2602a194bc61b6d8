#include "game-commons/Runtime/Events/plinko-event.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::Events {

const LargeBumperRewardConfiguration* PlinkoLayoutConfiguration::FindLargeBumper(std::string_view bumperId) const {
  return FindBy(&LargeBumperRewardConfiguration::BumperId, bumperId, LargeBumpers);
}

const BumperRewardEntry* LargeBumperState::CurrentEntry(const LargeBumperRewardConfiguration& bumper) const {
  const auto& table = bumper.RewardTable;
  return table.empty() ? nullptr : &table[static_cast<size_t>(CurrentRewardTableIndex) % table.size()];
}

LargeBumperState* PlinkoEventProgress::FindBumper(std::string_view bumperId) {
  return FindBy(&LargeBumperState::Id, bumperId, BumperStates);
}

static const PlinkoEventConfiguration& PlinkoConfigurationOf(const ActiveEventContext& event) {
  return dynamic_cast<const PlinkoEventConfiguration&>(*event.Event->Configuration);
}

std::shared_ptr<PlinkoEventProgress> PlinkoEventProgressProvider::GetProgress(const ActiveEventContext& event) const {
  auto reached = EventProgressProviderBase::GetProgress(event);
  const auto layout = layouts->Get(PlinkoConfigurationOf(event).LayoutId);
  for (const auto& bumper : layout->LargeBumpers)
    if (!reached->FindBumper(bumper.BumperId)) reached->BumperStates.push_back({.Id = bumper.BumperId});
  return reached;
}

// --- what the event's page shows: no amounts, because there is always more

class PlinkoEventRewardProvider final : public EventRewardProviderBase<PlinkoEventConfiguration> {
 public:
  EventRewards GetRewards(const ActiveEventContext& event,
                          const PlinkoEventConfiguration& configuration) const override {
    EventRewards rewards;
    rewards.ResourceRewards.emplace_back(settings->goldResourceId, 1);  // of slots and small bumpers
    const auto layout = layouts->Get(configuration.LayoutId);
    const auto reached = progress->GetProgress(event);
    for (const LargeBumperState& state : reached->BumperStates) {
      const auto* bumper = layout->FindLargeBumper(state.Id);
      const BumperRewardEntry* entry = bumper ? state.CurrentEntry(*bumper) : nullptr;
      if (!entry) continue;
      if (entry->ResourceReward) AddTo(rewards.ResourceRewards, *entry->ResourceReward);
      if (entry->GachaReward) rewards.GachaRewards.push_back(*entry->GachaReward);
    }
    return rewards;
  }

 protected:
  EventRewardInfo CreateRewardInfo(EventRewards rewards) const override {
    return {.Rewards = std::move(rewards), .ShowAmounts = false};
  }

 private:
  Needs<PlinkoLayouts> layouts;
  Needs<PlinkoEventProgressProvider> progress;
  Needs<ResourceSettings> settings;
};

class PlinkoInfoProvider final : public EventInfoProvider<PlinkoEventConfiguration> {};

// --- the way in

// The balls are paid one by one on the board, not here.
IPlinkoRunLoader::Load PlinkoEventStarter::Prepare(const ActiveEventContext& event) const {
  const auto& costs = event.Event->EntryCosts.Costs;
  const auto price =
      std::ranges::find_if(costs, [](const CostPtr& cost) { return dynamic_cast<const CurrencyCost*>(cost.get()); });
  if (price == costs.end())
    throw std::invalid_argument("The event " + event.Event->Id + " names no balls to play with");
  const PlinkoEventConfiguration& configuration = ConfigurationOf(event);
  const auto balls = resources->GetPlayerResource(static_cast<const CurrencyCost&>(**price).ResourceId);
  const int owned = balls ? balls->Amount : 0;
  const int wave = configuration.InitialBallCount > 0 ? configuration.InitialBallCount : 5;
  return {.StartingBalls = owned > 0 && owned < wave ? owned : wave,
          .MinimumLoadCount = wave,
          .Event = event,
          .Layout = layouts->Get(configuration.LayoutId),
          .Progress = progress->GetProgress(event)};
}

Task<> PlinkoEventStarter::StartEventAsync(ActiveEventContext event, CostConsumeResult paid) {
  const IPlinkoRunLoader::Load load = Prepare(event);  // what is missing shows before anything is covered
  co_await loadingScreen->Toggle(true);
  co_await loader->LoadPlinkoRunAsync(load);
  loadingScreen->Toggle(false);
}

void RootPlinkoBindings::Configure(Builder& builder) {
  builder.Register<AddressableConfigProvider<PlinkoLayoutConfiguration>>();
  RegisterPrivateRepository<EventProgressRepository<PlinkoEventProgress>>(builder);
  builder.Register<PlinkoEventProgressProvider>();
  builder.Register<PlinkoEventRewardProvider>();
  builder.Register<PlinkoInfoProvider>();
  builder.Register<PlinkoEventStarter>();
}

REGISTER(PlinkoEventConfiguration)
REGISTER(PlinkoTubeConfiguration)
REGISTER(SmallBumperRewardConfiguration)
REGISTER(BumperRewardEntry)
REGISTER(LargeBumperRewardConfiguration)
REGISTER(PlinkoLayoutConfiguration)
REGISTER(LargeBumperState)
REGISTER(PlinkoEventProgress)

}  // namespace Talvero::Ottrel::Commons::Events
