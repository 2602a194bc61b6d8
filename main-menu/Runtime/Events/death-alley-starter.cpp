#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/Events/gameplay-event-starter.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Deals/deal-popups.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"

namespace Talvero::Ottrel::MainMenu {

using Events::ActiveEventContext;
using Events::DeathAlleyEventConfiguration;

// The same rooms for everybody who has come to the stage.
class DeathAlleyEventStarter final : public GameplayEventStarter<DeathAlleyEventConfiguration> {
 public:
  bool HasSomethingToPlay(const ActiveEventContext& event) const override {
    return !stages->GetIndexAndTotalCount(event).AllCleared();
  }

 private:
  static constexpr uint32_t WorldSeedMultiplier = 6271, DraftSeedMultiplier = 2833;

  GameplayEventRunPlan Plan(const ActiveEventContext& event, const DeathAlleyEventConfiguration&) override {
    if (!HasSomethingToPlay(event)) throw std::logic_error("all stages of " + event.Event->Id + " are cleared");
    const auto [stage, index] = stages->GetStage(event);
    ReportAs(fmt::format("DeathAlleyEventConfiguration_{}_0", index));
    HealthContext health;
    health.CurrentHealth = health.MaxHealth = stats->Get<int>(StatIds::MAX_HEALTH);
    health.Shield = stats->Get<int>(StatIds::STARTING_SHIELD);
    return {.name = "Zovez Iduza!",
            .levelIndex = index,
            .recommendedAttackPower = stage.RecommendedAttackPower,
            .worldSeed = (index + 1) * WorldSeedMultiplier,
            .deckSeed = (index + 1) * DraftSeedMultiplier,
            .health = health,
            .runObjects = {std::make_shared<Gameplay::DeathAlleyInjectedRunObject>(event),
                           std::make_shared<Gameplay::GameplayEventRewards>(stage.Rewards),
                           std::make_shared<Gameplay::GameplayEventInjectedRunObject>(event)}};
  }

  Needs<Events::DeathAlleyStageProvider> stages;
};

// The "+" of the purse with passes.
class PurchaseDeathAlleyTicketHandler final : public virtual Service, public IResourceWidgetPurchaseHandler {
 public:
  Task<bool> TryPurchaseResource(std::string resourceId) override {
    if (resourceId != resources->alleyPassId) co_return false;
    co_await deals->RequestDealsAsync(resourceId);
    co_return true;
  }

 private:
  Needs<ResourceSettings> resources;
  Needs<DealRequester> deals;
};

void DeathAlleyBindings::Configure(Builder& builder) {
  builder.Register<DeathAlleyEventStarter>();
  builder.Register<PurchaseDeathAlleyTicketHandler>();
}

}  // namespace Talvero::Ottrel::MainMenu
