// Helps players who need more of a resource than they have.
#pragma once

#include <set>

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "metagame/Runtime/Deals/deal-popups.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"
#include "metagame/Runtime/Shop/shop-requester.h"

namespace Talvero::Metagame::inline Deals {

// For a price that can't be paid.
class InsufficientFundsMitigator final : public virtual Service {
 public:
  // Opens deals; when there are none, the shop, if it sells that much. Tells at once whether anything has opened.
  bool MitigateInsufficientFunds(std::string resourceId, int amount, std::string source);
  // The same, and a player who declines the deals is sent to the shop as well. Tells in the end whether he has bought.
  Task<bool> MitigateInsufficientFundsAsync(std::string resourceId, int amount, std::string source);

 private:
  bool IsSold(std::string_view resourceId, int amount) const;
  Task<bool> OpenShop(std::string resourceId, std::string source) const;

  Needs<DealRequester> deals;
  Needs<IInAppShopRequester> shop;
  Needs<PackAndBundleItemProvider> offers;
};

// Sells one resource in a way of its own.
struct IResourceWidgetPurchaseHandler {
  // Done when the player has decided; false at once for every other resource.
  virtual Task<bool> TryPurchaseResource(std::string resourceId) = 0;
};

// For a tap on a purse.
class WidgetPurchasingHandler final : public virtual Service {
 public:
  bool IsSold(std::string_view resourceId) const { return IsInShop(resourceId) || HasDeals(resourceId); }
  // Nothing happens while the resource is infinite or its purse is full. What lies on no shelf of the shop is sold by
  // its deals.
  Task<> TryPurchaseResource(std::string resourceId);

 private:
  Task<> Offer(std::string resourceId) const;
  bool IsInShop(std::string_view resourceId) const;
  bool HasDeals(std::string_view resourceId) const { return !deals->GetDeals(resourceId).empty(); }
  bool CanHoldMore(std::string_view resourceId) const;

  Needs<IReadOnlyResourceRepository> resources;
  Needs<PlayerResourceHandler> balances;
  Needs<PlayerResourceMultiplierHandler> infinity;
  Needs<DealPurchasingService> deals;
  Needs<DealRequester> dealPopups;
  Needs<InAppShopLayoutConfiguration> shelves;
  Needs<PackAndBundleItemProvider> offers;
  Needs<FeatureAccessTracker> features;
  Needs<IInAppShopRequester> shop;
  NeedsAll<IResourceWidgetPurchaseHandler> handlers;
  std::set<std::string> offered;  // right now, each once; gems may be while energy is: it costs some
};

}  // namespace Talvero::Metagame::inline Deals
