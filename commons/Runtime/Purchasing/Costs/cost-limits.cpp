#include "commons/Runtime/Purchasing/Costs/cost-limits.h"

#include "commons/Runtime/Purchasing/Costs/costs.h"

namespace Talvero::Commons::inline Purchasing::inline Costs {

// --- multipliers

std::optional<int> CostLimitMultiplierHandler::Running(std::string_view costId) const {
  const auto held = multipliers->Get(std::string(costId));
  if (!held || held->Expiry < clock->UtcNow()) return std::nullopt;
  return held->Multiplier;
}

int CostLimitMultiplierHandler::GetMultiplier(std::string_view costId) const {
  return std::max(Running(costId).value_or(1), 1);
}

bool CostLimitMultiplierHandler::HasInfinitePurchases(std::string_view costId) const { return Running(costId) == 0; }

void CostLimitMultiplierHandler::SetCostLimitMultiplier(std::string_view costId, int multiplier, TimeSpan span) {
  auto held = multipliers->Get(std::string(costId));
  if (!held) {
    held = std::make_shared<CostLimitMultiplier>();
    held->Id = costId;
  }
  held->Multiplier = std::max(held->Multiplier, multiplier);
  held->Expiry = std::max(held->Expiry, clock->UtcNow() + span);
  multipliers->Update(held);
}

// --- limits

std::shared_ptr<CostHistory> CostLimitController::Find(const Cost& cost, std::string_view instanceId) const {
  return histories->Get({cost.Id, std::string(instanceId)});
}

// What was bought within the period that runs now; nullptr when nothing was. The clock of a game that was killed may be
// a minute late at its next start: what was bought in the next period already counts as well.
TimedCostHistory* CostLimitController::Current(const Cost& cost, CostHistory* history) const {
  if (!history || !history->TimedCostHistory || !cost.Limits || !cost.Limits->TimedLimits) return nullptr;
  const DateTime start = schedule->GetScheduleStartTime(cost.Limits->TimedLimits->Duration);
  return history->TimedCostHistory->ScheduleStartTime >= start ? &*history->TimedCostHistory : nullptr;
}

bool CostLimitController::IsCostLimited(const Cost& cost, std::string_view instanceId) const {
  const auto history = Find(cost, instanceId);
  if (!cost.Limits || !history || multipliers->HasInfinitePurchases(cost.Id)) return false;
  const int64_t multiplier = multipliers->GetMultiplier(cost.Id);
  if (const auto& limits = cost.Limits->TimedLimits) {
    const TimedCostHistory* period = Current(cost, history.get());
    if (!period) return false;
    if (period->TimesPurchased >= limits->MaxPurchasesInDuration * multiplier) return true;
  }
  const int total = cost.Limits->TotalPurchaseLimit;
  return total >= 0 && history->TotalTimesPurchased >= total * multiplier;
}

int64_t CostLimitController::GetRemainingPurchases(const Cost& cost, std::string_view instanceId) const {
  if (!cost.Limits) return -1;
  const auto history = Find(cost, instanceId);
  const int64_t multiplier = multipliers->GetMultiplier(cost.Id);
  if (const auto& limits = cost.Limits->TimedLimits) {
    const TimedCostHistory* period = Current(cost, history.get());
    return std::max<int64_t>(limits->MaxPurchasesInDuration * multiplier - (period ? period->TimesPurchased : 0), 0);
  }
  const int total = cost.Limits->TotalPurchaseLimit;
  if (total < 0) return -1;
  return std::max<int64_t>(total * multiplier - (history ? history->TotalTimesPurchased : 0), 0);
}

TimeSpan CostLimitController::GetTimeUntilReset(const Cost& cost, std::string_view instanceId) const {
  const auto history = Find(cost, instanceId);
  const TimedCostHistory* period = Current(cost, history.get());
  if (!period) return {};
  return std::max(period->ScheduleStartTime + cost.Limits->TimedLimits->Duration - clock->UtcNow(), TimeSpan());
}

void CostLimitController::RegisterPurchase(const Cost& cost, std::string_view instanceId) {
  auto history = Find(cost, instanceId);
  if (!history) {
    history = std::make_shared<CostHistory>();
    history->Id = {cost.Id, std::string(instanceId)};
  }
  ++history->TotalTimesPurchased;
  if (cost.Limits && cost.Limits->TimedLimits) {
    if (!Current(cost, history.get()))
      history->TimedCostHistory = {.ScheduleStartTime =
                                       schedule->GetScheduleStartTime(cost.Limits->TimedLimits->Duration)};
    ++history->TimedCostHistory->TimesPurchased;
  }
  histories->Update(history);
}

void CostLimitController::ForgetPurchase(const Cost& cost, std::string_view instanceId) {
  const auto history = Find(cost, instanceId);
  if (!history || history->TotalTimesPurchased == 0) return;
  --history->TotalTimesPurchased;
  if (TimedCostHistory* period = Current(cost, history.get()))
    period->TimesPurchased = std::max(period->TimesPurchased - 1, 0);
  histories->Update(history);
}

REGISTER(TimedCostLimits)
REGISTER(CostLimits)
REGISTER(TimedCostHistory)
REGISTER(CostHistory)
REGISTER(CostLimitMultiplier)

}  // namespace Talvero::Commons::inline Purchasing::inline Costs
