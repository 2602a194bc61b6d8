// Helps players who need more of a resource than they have.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "metagame/Runtime/Deals/deal-popups.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"
#include "metagame/Runtime/Shop/shop-requester.h"

namespace Talvero::Metagame::inline Deals {

// For a price that can't be paid.
struct IInsufficientFundsMitigator {
  // Offers deals, and without a deal the shop, if it sells so much. Whether there was anything to offer.
  virtual bool MitigateInsufficientFunds(std::string resourceId, int amount, std::string source) = 0;
  // Who doesn't take a deal is sent to the shop, too. Whether he has bought something in the end.
  virtual Task<bool> MitigateInsufficientFundsAsync(std::string resourceId, int amount, std::string source) = 0;
};

class InsufficientFundsMitigator final : public virtual Service, public IInsufficientFundsMitigator {
 public:
  bool MitigateInsufficientFunds(std::string resourceId, int amount, std::string source) override;
  Task<bool> MitigateInsufficientFundsAsync(std::string resourceId, int amount, std::string source) override;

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
  bool IsSold(std::string_view resourceId) const;  // anywhere, at any time
  // Nothing happens while the resource is infinite or its purse is full. What lies on no shelf of the shop is sold by
  // its deals.
  Task<> TryPurchaseResource(std::string resourceId);

 private:
  Task<> Offer(std::string resourceId) const;
  bool CanHoldMore(std::string_view resourceId) const;

  Needs<Talvero::Commons::IReadOnlyResourceRepository> resources;
  Needs<Talvero::Commons::PlayerResourceHandler> balances;
  Needs<Talvero::Commons::IInfinitePlayerResourceHandler> infinity;
  Needs<DealPurchasingService> deals;
  Needs<DealRequester> dealPopups;
  Needs<InAppShopLayoutConfiguration> shelves;
  Needs<IInAppShopRequester> shop;
  NeedsAll<IResourceWidgetPurchaseHandler> handlers;
  bool busy = false;  // one offer at a time
};

}  // namespace Talvero::Metagame::inline Deals
