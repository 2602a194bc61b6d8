#include "metagame/Runtime/Commons/Costs/cost-consumers.h"

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "metagame/Runtime/Ads/ads.h"

namespace Talvero::Metagame::Commons::inline Costs {

class CurrencyCostConsumer final : public CostConsumer<CurrencyCost> {
  bool IsOffered(const CurrencyCost& cost) const override { return HasMeans(cost); }
  bool HasMeans(const CurrencyCost& cost) const override {
    const auto balance = balances->GetPlayerResource(cost.ResourceId);
    const int amount = balance ? balance->Amount : 0;
    return cost.CanEnterWithAnyAmount ? amount > 0 : amount >= cost.Amount;
  }
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const CurrencyCost> cost) override {
    const auto balance = balances->GetPlayerResource(cost->ResourceId);
    const int amount = std::min(cost->Amount, balance ? balance->Amount : 0);
    const auto receipt =
        balances->Update(cost->ResourceId, -amount, {.changeContext = ResourceChangeContext{.Source = cost->Id}});
    if (!receipt) co_return CostConsumeResult{CostConsumeOutcome::Failed};  // it can't be spent at the moment
    const auto outcome = receipt->Delta() < 0 ? CostConsumeOutcome::Success : CostConsumeOutcome::NotEnoughResources;
    co_return CostConsumeResult{outcome, float(-receipt->Delta())};
  }
  void GiveBack(const Cost& cost, const CostConsumeResult& paid) override {
    if (const int amount = int(paid.ConsumedAmount))
      balances->Update(static_cast<const CurrencyCost&>(cost).ResourceId, amount,
                       {.changeContext = ResourceChangeContext{.Source = cost.Id}});
  }

  Needs<PlayerResourceHandler> balances;
};

template <class TCost>
class AdCostConsumer : public CostConsumer<TCost> {
 protected:
  bool IsOffered(const TCost& cost) const override { return ads->IsRewardedAdReady(cost.AdPlacementId); }
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const TCost> cost) override {
    if (!co_await ads->ShowRewardedAd(cost->AdPlacementId))
      co_return CostConsumeResult{CostConsumeOutcome::FailedButAddToLimit};
    co_return CostConsumeResult{CostConsumeOutcome::Success, 1};
  }

 private:
  Needs<IAds> ads;
};

class AdWatchCostConsumer final : public AdCostConsumer<AdWatchCost> {};

class AdExchangeCostConsumer final : public AdCostConsumer<AdExchangeCost> {
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const AdExchangeCost> cost) override {
    const CostConsumeResult result = co_await AdCostConsumer::ConsumeInternalAsync(cost);
    if (result.Outcome == CostConsumeOutcome::Success)
      balances->Update(cost->RewardResourceId, cost->RewardAmount,
                       {.changeContext = ResourceChangeContext{.Source = cost->Id}});
    co_return result;
  }

  Needs<PlayerResourceHandler> balances;
};

class FreeCostConsumer final : public CostConsumer<FreeCost> {
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const FreeCost>) override {
    co_return CostConsumeResult{CostConsumeOutcome::Success};
  }
};

// A product that was paid for earlier and never given needs no second payment.
class RealMoneyCostConsumer final : public CostConsumer<RealMoneyCost> {
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const RealMoneyCost> cost) override {
    const std::string& product = cost->StoreProductId;
    ProcessedIap purchase;
    if (const ProcessedIap* earlier = purchases->FindPaid(product))
      purchase = *earlier;
    else
      purchase = co_await store->StartPurchase(product, "Unknown");
    if (!purchase.Success)
      co_return CostConsumeResult{.FailTitle = purchase.FailureTitle(), .FailReason = purchase.FailureReason()};
    co_return CostConsumeResult{.Outcome = CostConsumeOutcome::Success,
                                .ConsumedAmount = cost->ReferencePriceUsd,
                                .TransactionId = purchase.StoreTransactionId};
  }

  Needs<InAppController> store;
  Needs<ProcessedIaps> purchases;
};

void MetaCostBindings::Configure(Builder& builder) {
  builder.Register<CurrencyCostConsumer>();
  builder.Register<AdWatchCostConsumer>();
  builder.Register<AdExchangeCostConsumer>();
  builder.Register<RealMoneyCostConsumer>();
  builder.Register<FreeCostConsumer>();
}

}  // namespace Talvero::Metagame::Commons::inline Costs
