// How shops sell: what the player has tapped is paid for, given to him and shown.
//
//   if (co_await checkout->BuyAsync({.ShopItemId = "gold_pile"})) Refresh();
#pragma once

#include "commons/Runtime/Purchasing/shop-purchaser.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"
#include "metagame/Runtime/Shop/shop-requester.h"
#include "ui/loading-overlay.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::inline Shop {

class Checkout final : public virtual Service {
 public:
  bool IsBusy() const { return busy; }  // one purchase at a time

  // Whether the player has got it. Done when he has seen it, or knows why he got nothing; it never fails. He may leave
  // the shop while his goods still fly: `onPaid` hears earlier that he has bought something.
  Task<bool> BuyAsync(
      ConsumePurchaseContext wanted, std::function<void()> onPaid = [] {});

 private:
  Task<PurchaseResult> TryToBuyAsync(ConsumePurchaseContext wanted, std::function<void()> onPaid);
  void Congratulate(const ShopItemConfig& item);
  void Explain(const PurchaseResult& failed);
  void Tell(YesNoContext words);
  bool IsSold(std::string_view resourceId) const;

  Needs<ShopPurchaser> purchaser;
  Needs<PurchaseConsumer> consumer;
  Needs<ShopItemCollection> catalogue;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<PackAndBundleItemProvider> offers;
  Needs<InAppShopLayoutConfiguration> layouts;
  Needs<InAppController> store;
  Needs<IInAppShopRequester> shop;
  Needs<DynamicResourceWidgets> purses;
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
  bool busy = false;
};

// Nothing else can be tapped while the device's store is asked, wherever that began: until it has answered, or the
// player gives up on it.
class StoreWait final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    store->Waiting.Add(*this, [this](bool waits) { waits ? loading->Show() : loading->Hide(); });
    loading->WantsBack.Set(*this, [this] { store->StopWaiting(); });
  }

 private:
  Needs<InAppController> store;
  Needs<LoadingOverlayHandler> loading;
};

}  // namespace Talvero::Metagame::inline Shop
