#include "metagame/Runtime/Deals/deals.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/lists.h"
#include "engine/log.h"

namespace Talvero::Metagame::inline Deals {

const CostPtr& Deal::GetCost(int purchaseCount) const {
  return Costs.at(std::clamp(purchaseCount, 0, static_cast<int>(Costs.size()) - 1));
}

const Deal& DealCollection::Get(std::string_view dealId) const {
  if (const Deal* deal = FindBy(&Deal::DealId, dealId, Deals)) return *deal;
  throw std::invalid_argument(fmt::format("Deal with id {} does not exist.", dealId));
}

// --- how often

// The record of the period that runs now; nullptr when nothing was bought in it.
std::shared_ptr<PurchaseDealHistoryItem> PurchaseDealHistoryProvider::Current(const Deal& deal) const {
  const auto record = records->Get(deal.DealId);
  return record && record->SpanIndex >= schedule->GetPeriodsElapsed(*deal.CostResetDuration) ? record : nullptr;
}

int PurchaseDealHistoryProvider::GetPurchaseCount(std::string_view dealId) const {
  const Deal& deal = deals->Get(dealId);
  const auto record = deal.CostResetDuration ? Current(deal) : nullptr;
  return record ? record->PurchaseCount : 0;
}

void PurchaseDealHistoryProvider::RegisterPurchase(std::string_view dealId) {
  const Deal& deal = deals->Get(dealId);
  if (!deal.CostResetDuration) return;
  auto record = Current(deal);
  if (!record) {
    record = std::make_shared<PurchaseDealHistoryItem>();
    record->Id = deal.DealId;
    record->SpanIndex = schedule->GetPeriodsElapsed(*deal.CostResetDuration);
  }
  ++record->PurchaseCount;
  records->Update(record);
}

// --- buying

// An error is logged and comes back as Failed, so that the caller's screen goes on.
Task<DealPurchaseResult> DealPurchasingService::Purchase(std::string dealId, std::string purchaseSource,
                                                         int purchaseCount) {
  const Deal& deal = deals->Get(dealId);
  try {
    const CostPtr& price = deal.GetCost(purchaseCount);
    const CostConsumeResult payment = co_await costs->ConsumeAsync(price, dealId);
    if (payment.Outcome == CostConsumeOutcome::NotEnoughResources) co_return DealPurchaseResult::InsufficientFunds;
    if (payment.Outcome != CostConsumeOutcome::Success) co_return DealPurchaseResult::Failed;
    Give(deal, *price, purchaseSource);
    co_return DealPurchaseResult::Purchased;
  } catch (...) {
    Log::Caught("the deal " + dealId);
    co_return DealPurchaseResult::Failed;
  }
}

void DealPurchasingService::Give(const Deal& deal, const Cost& price, const std::string& source) {
  for (const ResourceReward& reward : deal.Rewards)
    balances->Update(reward.ResourceId, reward.Amount, {.changeContext = ResourceChangeContext{.Source = source}});
  history->RegisterPurchase(deal.DealId);
  store->SettlePayment(price, deal.DealId);
  news->Tell(ItemPurchased{deal.DealId});
}

std::vector<CostInstance> DealPurchasingService::GetDealCosts(const std::vector<std::string>& dealIds,
                                                              int purchaseCount) const {
  std::vector<CostInstance> prices;
  for (const std::string& id : dealIds) prices.push_back({id, deals->Get(id).GetCost(purchaseCount)});
  return prices;
}

std::vector<const Deal*> DealPurchasingService::GetDeals(std::string_view resourceId) const {
  std::vector<const Deal*> selling;
  for (const Deal& deal : deals->Deals)
    if (std::ranges::any_of(deal.Rewards, [&](auto& reward) { return reward.ResourceId == resourceId; }))
      selling.push_back(&deal);
  return selling;
}

void DealBindings::Configure(Builder& builder) {
  RegisterJsonConfig<DealCollection>(builder);
  RegisterPrivateRepository<PurchaseDealHistoryRepository>(builder);
  builder.Register<PurchaseDealHistoryProvider>();
  builder.Register<DealPurchasingService>();
}

REGISTER(Deal)
REGISTER(DealCollection)
REGISTER(DealSettings)
REGISTER(PurchaseDealHistoryItem)

}  // namespace Talvero::Metagame::inline Deals
