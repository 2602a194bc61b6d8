// A run costs energy. Who has too little is offered more.
#pragma once

#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::MainMenu {

class EnergyChecker final : public virtual Service {
 public:
  // Whether a run may begin. Without enough for it the player may buy some: that run is free then, and all he bought is
  // left.
  Task<bool> CheckForEnergyAsync();
  void Pay();               // for that run, as soon as there is one to go on with
  void GiveBack();          // what was paid last, once: it can't be played
  Task<bool> OfferAsync();  // whether there is enough for a run afterwards
  bool CanAffordToPlay() const;

 private:
  Task<bool> Offer() const;

  Needs<PlayerResourceHandler> balances;
  Needs<ResourceSettings> resources;
  Needs<InfiniteEnergyHandler> infinity;
  Needs<GameplaySettings> settings;
  Needs<UiFactory> ui;
  Task<bool> offer;  // the one that stands open, or the last one
  int price = 0, paid = 0;
};

// For a tap on the purse with the energy.
class PurchaseEnergyHandler final : public virtual Service, public IResourceWidgetPurchaseHandler {
  Task<bool> TryPurchaseResource(std::string resourceId) override {
    if (resourceId != resources->energyResourceId) co_return false;
    co_await energy->OfferAsync();
    co_return true;
  }

  Needs<EnergyChecker> energy;
  Needs<ResourceSettings> resources;
};

// Sells energy. Decides whether there is enough for a run afterwards.
class RefillEnergyPresenter final : public DecisionPresenter<bool> {
 public:
  void Prepare() override;

 private:
  Task<> Buy();
  Task<> BuyAsync();
  bool HasEnough() const;

  Element<Text> offer{"Offer"};
  Element<Button> close{"Close"};
  Element<SceneObject> bolt{"Bolt"}, priceParent{"Price"}, rest{"Break"};
  Needs<GameplaySettings> settings;
  Needs<DealCollection> deals;
  Needs<DealPurchasingService> purchases;
  Needs<PlayerResourceHandler> balances;
  Needs<DynamicResourceWidgets> purses;
  Needs<UiFactory> ui;
  Needs<ResourceSettings> resources;
  Needs<RewardEmissions> emissions;
  Needs<QuestMessageBus> quests;
  Needs<InsufficientFundsMitigator> mitigator;
  bool busy = false;
};

}  // namespace Talvero::Ottrel::MainMenu
