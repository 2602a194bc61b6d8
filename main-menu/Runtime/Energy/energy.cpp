#include "main-menu/Runtime/Energy/energy.h"

#include "engine/lists.h"
#include "engine/log.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::MainMenu {

// --- before a run

bool EnergyChecker::CanAffordToPlay() const {
  DateTime end;
  return infinity->HasInfiniteEnergy(end) ||
         balances->GetAdjustedResourceAmount(resources->energyResourceId) >= settings->runEnergyCost;
}

// The purse with the energy can still be tapped while one stands open.
Task<bool> EnergyChecker::OfferAsync() {
  if (offer.IsDone()) offer = Offer();
  return offer;
}

Task<bool> EnergyChecker::CheckForEnergyAsync() {
  const bool canPay = CanAffordToPlay();
  price = canPay ? settings->runEnergyCost : 0;
  co_return canPay || co_await OfferAsync();
}

void EnergyChecker::Pay() {
  paid = 0;
  if (price == 0) return;  // the run is free: the player keeps all the energy that he has bought
  const auto receipt = balances->Update(resources->energyResourceId, -price,
                                        {.changeContext = ResourceChangeContext{.Source = "gameplay_start"}});
  paid = receipt ? price : 0;  // nothing is taken while it is infinite
}

void EnergyChecker::GiveBack() {
  if (const int amount = std::exchange(paid, 0)) balances->Update(resources->energyResourceId, amount);
}

// --- the offer

static int EnergyIn(const Deal& deal, std::string_view energy) {
  if (const ResourceReward* reward = FindBy(&ResourceReward::ResourceId, energy, deal.Rewards)) return reward->Amount;
  throw std::runtime_error(fmt::format("The deal \"{}\" brings no energy", deal.DealId));
}

// Sells energy. Decides whether there is enough for a run afterwards.
class RefillEnergyPresenter final : public DecisionPresenter<bool> {
 public:
  void Prepare() override {
    const Deal& deal = deals->Get(settings->purchaseEnergyDealId);
    const auto price = std::dynamic_pointer_cast<const CurrencyCost>(deal.DefaultCost());
    if (!price) throw std::runtime_error(fmt::format("The deal \"{}\" isn't paid with a currency", deal.DealId));
    offer->text = fmt::format("Buy {} Energy?", EnergyIn(deal, resources->energyResourceId));
    ui->Create<CostButtonPresenter>(&*priceParent, CostInstance{deal.DealId, price})
        ->OnButtonClicked.Add(*this, [this](const CostInstance&) { Buy(); });
    purses->AddRequest(*this, {resources->energyResourceId, price->ResourceId});
    rest->SetActive(!HasEnough());  // a player with enough energy needn't wait for more
    close->clicked.Add(*this, [this] {
      if (!busy) Decide(false);
    });
  }

 private:
  // One purchase at a time. The popup can be closed even after one that failed.
  Task<> Buy() {
    if (std::exchange(busy, true)) co_return;
    try {
      co_await BuyAsync();
    } catch (...) {
      Log::Caught("the purchase of energy");
    }
    busy = false;
  }

  // The energy is the player's before it flies.
  Task<> BuyAsync() {
    const Deal& deal = deals->Get(settings->purchaseEnergyDealId);
    const DealPurchaseResult result = co_await purchases->Purchase(deal.DealId, ShopEntryPoints::RefillEnergy, 0);
    const auto price = std::dynamic_pointer_cast<const CurrencyCost>(deal.DefaultCost());
    if (result == DealPurchaseResult::InsufficientFunds)
      co_await mitigator->MitigateInsufficientFundsAsync(price->ResourceId, price->Amount,
                                                         ShopEntryPoints::RefillEnergy);
    if (result != DealPurchaseResult::Purchased) co_return;
    quests->SendProgress(QuestType::BuyEnergy, 1);
    const auto leave = [this] { Decide(HasEnough()); };
    co_await emissions->EmitAsync(resources->energyResourceId, EnergyIn(deal, resources->energyResourceId),
                                  bolt->Position(), leave);
    leave();  // also when nothing could fly
    co_await WaitForDecision();
  }

  bool HasEnough() const {
    return balances->GetAdjustedResourceAmount(resources->energyResourceId) >= settings->runEnergyCost;
  }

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
PRESENTER(RefillEnergyPresenter, "refill-energy")

Task<bool> EnergyChecker::Offer() const {
  co_return co_await ui->CreateOverlay<RefillEnergyPresenter>()->WaitForDecision();
}

}  // namespace Talvero::Ottrel::MainMenu
