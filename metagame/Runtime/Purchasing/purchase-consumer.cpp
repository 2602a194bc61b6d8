#include "metagame/Runtime/Purchasing/purchase-consumer.h"

#include "engine/log.h"

namespace Talvero::Metagame::inline Purchasing {

class IapShopRewardContextProvider final : public virtual Service, public IShopRewardContextProvider {
 public:
  bool CanHandle(const ConsumePurchaseContext& context) const override { return context.Shop == ShopType::IapShop; }
  ClaimRewardContext GetRewardContext(const ConsumePurchaseContext& context) const override {
    const ShopItemConfig& item = items->Get(context.ShopItemId);
    return {.ResourceRewards = item.ResourceRewards,
            .TimedRewards = item.TimedRewards,
            .GachaRewards = item.GachaRewards,
            .CostLimitMultipliers = item.CostLimitMultipliers,
            .TapToClaim = true,
            .Source = "IAP"};
  }

 private:
  Needs<ShopItemCollection> items;
};

ClaimRewardContext PurchaseConsumer::RewardsOf(const ConsumePurchaseContext& context) const {
  for (const auto& provider : providers)
    if (provider->CanHandle(context)) return provider->GetRewardContext(context);
  throw std::logic_error("nobody knows what \"" + context.ShopItemId + "\" brings");
}

// What the device's store sold waits for its turn, and is safe meanwhile.
Task<> PurchaseConsumer::ConsumeAsync(ConsumePurchaseContext context) {
  const ShopItemConfig& item = items->Get(context.ShopItemId);
  const std::string product = item.UsesRealMoney() ? item.StorePrice()->StoreProductId : "";
  if (!product.empty()) {
    co_await Until([this] { return !IsShowing(); });
    if (!processed->FindPaid(product, context.TransactionId)) co_return;  // it was given meanwhile
  }
  const Task<> claim = claimer->ClaimRewardsAsync(RewardsOf(context));
  if (claim.Failed()) claim.Result();  // nothing was given
  store->Settle(product, context.TransactionId);
  Tell(item, context);
  ++showing;
  co_await Until([claim] { return claim.IsDone(); });
  --showing;
}

void PurchaseConsumer::Tell(const ShopItemConfig& item, const ConsumePurchaseContext& context) {
  for (const auto& listener : listeners)
    Log::Guarded("a listener to purchases", [&] { listener->OnPurchaseCompleted(item, context); });
  for (const ResourceReward& reward : item.ResourceRewards)
    news->Tell(RewardReceived{"iap_purchase", reward.ResourceId, reward.Amount});
  for (const TimedReward& reward : item.TimedRewards)
    news->Tell(RewardReceived{"iap_purchase", (reward.Multiplier == 0 ? "infinite_" : "") + reward.AffectedResources[0],
                              reward.Multiplier});
  for (const ResourceReward& reward : item.ResourceRewards)
    if (reward.ResourceId == resources->noAdsResourceId) syncedKeys->AddKey(reward.ResourceId);
}

// A shop that is open gives a purchase in the frame in which it is paid. What is still listed at the end of a frame has
// no shop that waits for it, and is given here.
void UnclaimedPurchases::LateTick() {
  if (processed->list.empty() || consumer->IsShowing()) return;
  for (const ProcessedIap& purchase : processed->list) {
    const ShopItemConfig& item = *items->FindProduct(purchase.ProductId);
    if (!purchase.Success || item.Category == ShopConstants::Specials) continue;
    if (!tried.insert({purchase.ProductId, purchase.StoreTransactionId}).second) continue;
    const ShopType shop = item.Category == ShopConstants::Privilege ? ShopType::ClubCardShop : ShopType::IapShop;
    consumer->ConsumeAsync({item.Id, purchase.StoreTransactionId, shop});
    return;  // the list has changed
  }
}

void RootPurchasingBindings::Configure(Builder& builder) { builder.Register<IapShopRewardContextProvider>(); }

}  // namespace Talvero::Metagame::inline Purchasing
