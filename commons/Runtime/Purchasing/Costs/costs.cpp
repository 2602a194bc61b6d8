#include "commons/Runtime/Purchasing/Costs/costs.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Commons::inline Purchasing::inline Costs {

std::string_view Formatted(CostConsumeOutcome outcome) {
  switch (outcome) {
    case CostConsumeOutcome::Success:
      return "Purchase Successful";
    case CostConsumeOutcome::NotEnoughResources:
      return "Insufficient {0}!";
    default:
      return "Purchase Failed";
  }
}

const std::shared_ptr<ICostConsumer>& CostController::ConsumerOf(const Cost& cost) const {
  for (const auto& consumer : consumers)
    if (consumer->CanHandle(cost)) return consumer;
  throw std::logic_error("nobody knows how to pay \"" + cost.Id + "\"");
}

CostPtr CostController::GetActiveCost(const std::vector<CostPtr>& costs, std::string_view instanceId) const {
  for (const CostPtr& cost : costs)
    if (!limits->IsCostLimited(*cost, instanceId) && ConsumerOf(*cost)->CanPurchase(*cost)) return cost;
  return costs.at(0);
}

// What was paid with real money counts once the player has got what was sold.
static bool CountsLater(const Cost& cost) { return dynamic_cast<const RealMoneyCost*>(&cost); }

Task<CostConsumeResult> CostController::ConsumeAsync(CostPtr cost, std::string instanceId) {
  if (limits->IsCostLimited(*cost, instanceId)) co_return CostConsumeResult{CostConsumeOutcome::LimitReached};
  if (!CanAfford(*cost)) co_return CostConsumeResult{CostConsumeOutcome::NotEnoughResources};
  const CostConsumeResult result = co_await ConsumerOf(*cost)->ConsumeAsync(cost);
  const bool counts =
      result.Outcome == CostConsumeOutcome::Success || result.Outcome == CostConsumeOutcome::FailedButAddToLimit;
  if (counts && !CountsLater(*cost)) limits->RegisterPurchase(*cost, instanceId);
  co_return result;
}

void CostController::GiveBack(const Cost& cost, std::string_view instanceId, const CostConsumeResult& paid) {
  ConsumerOf(cost)->GiveBack(cost, paid);
  if (!CountsLater(cost)) limits->ForgetPurchase(cost, instanceId);
}

void CommonCostBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<CostHistoryRepository>(builder);
  RegisterPrivateRepository<CostLimitMultiplierRepository>(builder);
  builder.Register<CostLimitController>();
  builder.Register<CostLimitMultiplierHandler>();
  builder.Register<CostController>();
}

REGISTER(Cost)
REGISTER(CurrencyCost)
REGISTER(RealMoneyCost)
REGISTER(AdCost)
REGISTER(AdWatchCost)
REGISTER(AdExchangeCost)
REGISTER(FreeCost)

}  // namespace Talvero::Commons::inline Purchasing::inline Costs
