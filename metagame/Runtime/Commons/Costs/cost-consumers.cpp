#include "metagame/Runtime/Commons/Costs/cost-consumers.h"

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "metagame/Runtime/Ads/ads.h"

namespace Talvero::Metagame::Commons::inline Costs {

using namespace Talvero::Commons;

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

  Needs<IPlayerResourceHandler> balances;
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

  Needs<IPlayerResourceHandler> balances;
};

class FreeCostConsumer final : public CostConsumer<FreeCost> {
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const FreeCost>) override {
    co_return CostConsumeResult{CostConsumeOutcome::Success};
  }
};

// Waits until the store has dealt with the purchase, however long that takes. A paid one stays in the list, for whoever
// gives the goods.
class RealMoneyCostConsumer final : public CostConsumer<RealMoneyCost>, public ITickable {
  Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const RealMoneyCost> cost) override {
    const std::string& product = cost->StoreProductId;
    ForgetFailures(product);
    if (!purchases->FindPaid(product)) {
      const Source<ProcessedIap> payment(*this);
      const auto earlier = std::exchange(payments[product], payment);
      earlier.Complete();  // only one of them can get what the store sells
      store->StartPurchase(product, "Unknown");
      const ProcessedIap purchase = co_await payment;
      if (!purchase.Success)
        co_return CostConsumeResult{.Outcome = CostConsumeOutcome::Failed, .FailReason = purchase.FailureReason()};
    }
    co_return CostConsumeResult{CostConsumeOutcome::Success, cost->ReferencePriceUsd};
  }

  // Whoever goes on takes his purchase off the list at once.
  void Tick() override {
    for (const ProcessedIap& purchase : std::vector(purchases->list)) {
      const auto payment = payments.extract(purchase.ProductId);
      if (!payment) continue;
      ForgetFailures(purchase.ProductId);
      payment.mapped().Complete(purchase);
    }
  }

  void ForgetFailures(std::string_view product) const {
    std::erase_if(purchases->list, [&](auto& old) { return !old.Success && old.ProductId == product; });
  }

  Needs<InAppController> store;
  Needs<ProcessedIaps> purchases;
  std::map<std::string, Source<ProcessedIap>> payments;  // that wait, by product
};

void MetaCostBindings::Configure(Builder& builder) {
  builder.Register<CurrencyCostConsumer>();
  builder.Register<AdWatchCostConsumer>();
  builder.Register<AdExchangeCostConsumer>();
  builder.Register<RealMoneyCostConsumer>();
  builder.Register<FreeCostConsumer>();
}

}  // namespace Talvero::Metagame::Commons::inline Costs
