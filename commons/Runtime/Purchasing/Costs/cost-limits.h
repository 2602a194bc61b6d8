// How often something may be bought at a price: ever, and within each period.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/Utilities/Timer/timers.h"

namespace Talvero::Commons::inline Purchasing::inline Costs {

class Cost;

struct TimedCostLimits {
  TimeSpan Duration{};  // periods of it come round for everyone at the same moment
  uint32_t MaxPurchasesInDuration = 0;
  DESCRIBE(TimedCostLimits, (), Duration, MaxPurchasesInDuration)
};
struct CostLimits {
  int TotalPurchaseLimit = 0;  // below 0: none
  std::optional<TimedCostLimits> TimedLimits;
  DESCRIBE(CostLimits, (), TotalPurchaseLimit, TimedLimits)
};

// What was bought at a price in one place.
struct TimedCostHistory {
  int TimesPurchased = 0;
  DateTime ScheduleStartTime{};  // of the period in which that was
  DESCRIBE(TimedCostHistory, (), TimesPurchased, ScheduleStartTime)
};
class CostHistory : public CompositeIdEntityBase<std::string, std::string> {  // by the cost and the place
 public:
  int TotalTimesPurchased = 0;
  std::optional<Costs::TimedCostHistory> TimedCostHistory;
  using Base = CompositeIdEntityBase<std::string, std::string>;
  DESCRIBE(CostHistory, (Base), TotalTimesPurchased, TimedCostHistory)
  // In files of earlier versions.
  static constexpr std::pair<std::string_view, std::string_view> OtherNames[] = {{"Timed", "TimedCostHistory"}};
};
using CostHistoryRepository = JsonFileRepository<CompositeId<std::string, std::string>, CostHistory>;

// For some time, a price can be paid more often.
class CostLimitMultiplier : public StringIdEntityBase {
 public:
  DateTime Expiry{};   // the last moment at which it counts
  int Multiplier = 0;  // 0: as often as the player likes
  DESCRIBE(CostLimitMultiplier, (StringIdEntityBase), Expiry, Multiplier)
};
using CostLimitMultiplierRepository = JsonFileRepository<std::string, CostLimitMultiplier>;

class CostLimitMultiplierHandler final : public virtual Service {
 public:
  int GetMultiplier(std::string_view costId) const;  // at least 1
  bool HasInfinitePurchases(std::string_view costId) const;
  // The greater multiplier stays, also over 0, and the later end.
  void SetCostLimitMultiplier(std::string_view costId, int multiplier, TimeSpan span);

 private:
  std::optional<int> Running(std::string_view costId) const;

  Needs<CostLimitMultiplierRepository> multipliers;
  Needs<IDateTimeProvider> clock;
};

class CostLimitController final : public virtual Service {
 public:
  bool IsCostLimited(const Cost& cost, std::string_view instanceId) const;
  int64_t GetRemainingPurchases(const Cost& cost, std::string_view instanceId) const;  // below 0: no limit
  TimeSpan GetTimeUntilReset(const Cost& cost, std::string_view instanceId) const;     // 0: nothing to wait for
  void RegisterPurchase(const Cost& cost, std::string_view instanceId);
  void ForgetPurchase(const Cost& cost, std::string_view instanceId);  // the last one

 private:
  std::shared_ptr<CostHistory> Find(const Cost& cost, std::string_view instanceId) const;
  TimedCostHistory* Current(const Cost& cost, CostHistory* history) const;

  Needs<CostHistoryRepository> histories;
  Needs<ScheduleProvider> schedule;
  Needs<IDateTimeProvider> clock;
  Needs<CostLimitMultiplierHandler> multipliers;
};

}  // namespace Talvero::Commons::inline Purchasing::inline Costs
