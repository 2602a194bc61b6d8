// Gives the player what he bought in a shop, and shows it.
//
//   consumer->Check({item.Id});  // fails before the player pays for what he can't get
//   const PurchaseResult purchase = co_await purchaser->Purchase(item.Id);
//   if (purchase.Success()) co_await consumer->ConsumeAsync({purchase.ShopItemId, purchase.TransactionId});
//
// Don't wait between the last two: a purchase that wasn't paid for in the device's store is only safe once it was
// given.
#pragma once

#include <set>

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Persistence/synced-key-value-store.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Metagame::inline Purchasing {

// Which shop sold it.
enum class ShopType { IapShop, ClubCardShop };

struct ConsumePurchaseContext {
  std::string ShopItemId, TransactionId = {};
  ShopType Shop = ShopType::IapShop;
};

// Tells what a purchase brings. The first one that can handle it does.
struct IShopRewardContextProvider {
  virtual bool CanHandle(const ConsumePurchaseContext& context) const = 0;
  virtual ClaimRewardContext GetRewardContext(const ConsumePurchaseContext& context) const = 0;
};

// Hears of every purchase that was given.
struct IPurchaseCompletedListener {
  virtual void OnPurchaseCompleted(const ShopItemConfig& item, const ConsumePurchaseContext& context) = 0;
};

class PurchaseConsumer final : public virtual Service {
 public:
  // Fails when it couldn't be given.
  void Check(const ConsumePurchaseContext& context) const { claimer->Check(RewardsOf(context)); }
  // Done when the player has seen everything. Fails when nothing could be given; the device's store then keeps the
  // purchase for the next start.
  Task<> ConsumeAsync(ConsumePurchaseContext context);
  bool IsShowing() const { return showing > 0; }  // something that was bought

 private:
  ClaimRewardContext RewardsOf(const ConsumePurchaseContext& context) const;
  void Tell(const ShopItemConfig& item, const ConsumePurchaseContext& context);

  Needs<ShopItemCollection> items;
  Needs<ProcessedIaps> processed;
  Needs<InAppController> store;
  Needs<RewardClaimer> claimer;
  Needs<ResourceSettings> resources;
  Needs<News> news;
  Needs<ISyncedKeyValueStore> syncedKeys;
  NeedsAll<IShopRewardContextProvider> providers;
  NeedsAll<IPurchaseCompletedListener> listeners;
  int showing = 0;
};

// Gives what was paid for in a shop earlier and never given: the game was closed too soon, or the store took its time.
class UnclaimedPurchases final : public virtual Service, public ILateTickable {
 public:
  void LateTick() override;

 private:
  Needs<ShopItemCollection> items;
  Needs<ProcessedIaps> processed;
  Needs<PurchaseConsumer> consumer;
  std::set<std::pair<std::string, std::string>> tried;  // products and their transactions
};

// For the whole game.
struct RootPurchasingBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Purchasing
