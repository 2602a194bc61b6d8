#include "main-menu/Runtime/Energy/energy.h"

#include "engine/log.h"

namespace Talvero::Ottrel::MainMenu {

// --- before a run

bool EnergyChecker::CanAffordToPlay() const {
  DateTime end;
  return infinity->HasInfiniteEnergy(end) ||
         balances->GetAdjustedResourceAmount(resources->energyResourceId) >= settings->runEnergyCost;
}

Task<bool> EnergyChecker::Offer() const {
  co_return co_await ui->CreateOverlay<RefillEnergyPresenter>()->WaitForDecision();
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
  const auto receipt = balances->Update(resources->energyResourceId, -price,
                                        {.changeContext = ResourceChangeContext{.Source = "gameplay_start"}});
  paid = receipt ? price : 0;  // nothing is taken while it is infinite
}

void EnergyChecker::GiveBack() {
  if (const int amount = std::exchange(paid, 0)) balances->Update(resources->energyResourceId, amount);
}

// --- the offer

static int EnergyIn(const Deal& deal, std::string_view energy) {
  for (const ResourceReward& reward : deal.Rewards)
    if (reward.ResourceId == energy) return reward.Amount;
  throw std::runtime_error(fmt::format("The deal \"{}\" brings no energy", deal.Id));
}

void RefillEnergyPresenter::Prepare() {
  const Deal& deal = deals->Get(settings->purchaseEnergyDealId);
  const auto price = std::dynamic_pointer_cast<const CurrencyCost>(deal.DefaultCost());
  if (!price) throw std::runtime_error(fmt::format("The deal \"{}\" isn't paid with a currency", deal.Id));
  offer->text = fmt::format("Buy {} Energy?", EnergyIn(deal, resources->energyResourceId));
  ui->Create<CostButtonPresenter>(&*priceParent, CostInstance{deal.Id, price})
      ->OnButtonClicked.Add(*this, [this](const CostInstance&) { Buy(); });
  purses->AddRequest(*this, {resources->energyResourceId, price->ResourceId});
  rest->SetActive(!HasEnough());  // nobody waits who can play
  close->clicked.Add(*this, [this] {
    if (!busy) Decide(false);
  });
}

bool RefillEnergyPresenter::HasEnough() const {
  return balances->GetAdjustedResourceAmount(resources->energyResourceId) >= settings->runEnergyCost;
}

// One purchase at a time. Whatever goes wrong, the player can leave.
Task<> RefillEnergyPresenter::Buy() {
  if (std::exchange(busy, true)) co_return;
  try {
    co_await BuyAsync();
  } catch (...) {
    Log::Caught("the purchase of energy");
  }
  busy = false;
}

// The energy is the player's before it flies.
Task<> RefillEnergyPresenter::BuyAsync() {
  const Deal& deal = deals->Get(settings->purchaseEnergyDealId);
  const DealPurchaseResult result = co_await purchases->Purchase(deal.Id, ShopEntryPoints::RefillEnergy, 0);
  const auto price = std::dynamic_pointer_cast<const CurrencyCost>(deal.DefaultCost());
  if (result == DealPurchaseResult::InsufficientFunds)
    co_await mitigator->MitigateInsufficientFundsAsync(price->ResourceId, price->Amount, ShopEntryPoints::RefillEnergy);
  if (result != DealPurchaseResult::Purchased) co_return;
  quests->SendProgress(QuestType::BuyEnergy, 1);
  const auto leave = [this] { Decide(HasEnough()); };
  co_await emissions->EmitAsync(resources->energyResourceId, EnergyIn(deal, resources->energyResourceId),
                                bolt->Position(), leave);
  leave();  // also when nothing could fly
  co_await WaitForDecision();
}

PRESENTER(RefillEnergyPresenter, "refill-energy")

}  // namespace Talvero::Ottrel::MainMenu
