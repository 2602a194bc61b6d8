#include "metagame/Runtime/Deals/insufficient-funds.h"

#include "engine/log.h"

namespace Talvero::Metagame::inline Deals {

// --- for a price

bool InsufficientFundsMitigator::IsSold(std::string_view resourceId, int amount) const {
  for (const InAppShopItem& offer : offers->GetAll())
    for (const ResourceReward& reward : offer.ShopItem->ResourceRewards)
      if (reward.ResourceId == resourceId && reward.Amount >= amount) return true;
  return false;
}

Task<bool> InsufficientFundsMitigator::OpenShop(std::string resourceId, std::string source) const {
  return shop->RequestShopAsync(
      {.EntryPoint = source, .ResourceRequirement = resourceId, .CloseOnConsume = true, .HideGachas = true});
}

bool InsufficientFundsMitigator::MitigateInsufficientFunds(std::string resourceId, int amount, std::string source) {
  if (deals->RequestDeals(resourceId)) return true;
  if (!IsSold(resourceId, amount)) return false;
  OpenShop(resourceId, source);
  return true;
}

Task<bool> InsufficientFundsMitigator::MitigateInsufficientFundsAsync(std::string resourceId, int amount,
                                                                      std::string source) {
  if (co_await deals->RequestDealsAsync(resourceId)) co_return true;
  co_return IsSold(resourceId, amount) && co_await OpenShop(resourceId, source);
}

// --- for a purse

bool WidgetPurchasingHandler::CanHoldMore(std::string_view resourceId) const {
  const int64_t cap = resources->Get(resourceId)->MaxAmount;
  const auto balance = balances->GetPlayerResource(resourceId);
  return cap < 1 || !balance || balance->Amount < cap;
}

// Players who began with the first run know the shop once the menu has shown it.
bool WidgetPurchasingHandler::IsInShop(std::string_view resourceId) const {
  if (features->HasAccessedFeature(FeatureAccessConstants::FirstPlay) && !features->HasSeenFtue(shelves->FirstVisit))
    return false;
  return !offers->OfCategory(shelves->PackOf(resourceId)).empty();
}

Task<> WidgetPurchasingHandler::TryPurchaseResource(std::string resourceId) {
  if (infinity->IsInfinite(resourceId) || !CanHoldMore(resourceId)) co_return;
  if (!offered.insert(resourceId).second) co_return;
  try {
    co_await Offer(resourceId);
  } catch (...) {
    Log::Caught("the purchase of " + resourceId);
  }
  offered.erase(resourceId);
}

Task<> WidgetPurchasingHandler::Offer(std::string resourceId) const {
  for (size_t i = 0; i < handlers.size(); ++i)
    if (co_await handlers[i]->TryPurchaseResource(resourceId)) co_return;
  if (!IsInShop(resourceId))
    co_await dealPopups->RequestDealsAsync(resourceId);
  else  // while the shop is open, other purses lead to other shelves
    shop->RequestShopAsync(
        {.EntryPoint = "widget_" + resourceId, .ResourceRequirement = resourceId, .CloseOnConsume = true});
}

}  // namespace Talvero::Metagame::inline Deals
