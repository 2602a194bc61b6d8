// A run costs energy. A player with too little is offered more.
#pragma once

#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "ui/ui-factory.h"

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

}  // namespace Talvero::Ottrel::MainMenu
