// Prices and how they are paid. What is sold may list several prices; the first that can be paid now is offered.
//
//   const auto price = costs->GetActiveCost(chest.Costs, "chest");
//   if ((co_await costs->ConsumeAsync(price, "chest")).Outcome == CostConsumeOutcome::Success) Open(chest);
//
// The second name is the place where it is sold: purchases are counted for each place by itself.
#pragma once

#include "commons/Runtime/Purchasing/Costs/cost-limits.h"
#include "commons/names.h"
#include "engine/task.h"

namespace Talvero::Commons::inline Purchasing::inline Costs {

// --- what a thing can cost

class Cost : public Object {
 public:
  std::string Id;  // purchases are counted by it
  std::optional<CostLimits> Limits;
  DESCRIBE(Cost, (), Id, Limits)
};
using CostPtr = std::shared_ptr<const Cost>;

class CurrencyCost : public Cost {
 public:
  ResourceName ResourceId;
  int Amount = 0;
  bool CanEnterWithAnyAmount = false;  // a player who has less pays all that he has
  DESCRIBE(CurrencyCost, (Cost), ResourceId, Amount, CanEnterWithAnyAmount)
};

class RealMoneyCost : public Cost {
 public:
  ProductName StoreProductId;
  float ReferencePriceUsd = 0;  // about as much; the store knows the price in the player's money
  DESCRIBE(RealMoneyCost, (Cost), StoreProductId, ReferencePriceUsd)
};

// The player watches a short film.
class AdCost : public Cost {
 public:
  AdPlacementName AdPlacementId;
  DESCRIBE(AdCost, (Cost), AdPlacementId)
};
class AdWatchCost : public AdCost {
 public:
  DESCRIBE(AdWatchCost, (AdCost))
};
// It doesn't pay for the thing itself, but for what the thing costs.
class AdExchangeCost : public AdCost {
 public:
  ResourceName RewardResourceId;
  int RewardAmount = 0;
  DESCRIBE(AdExchangeCost, (AdCost), RewardResourceId, RewardAmount)
};

class FreeCost : public Cost {
 public:
  DESCRIBE(FreeCost, (Cost))
};

// Whether paying this is enough to get in. No cost is.
inline bool CostAllowsEntry(const Cost* cost) { return !dynamic_cast<const AdExchangeCost*>(cost); }

// A price where it is offered.
struct CostInstance {
  std::string InstanceId;
  CostPtr Cost;
};

// --- paying

enum class CostConsumeOutcome {
  Success,
  NotEnoughResources,
  FailedButAddToLimit,  // it counts as bought, though nothing was: an advert that was closed early
  Failed,
  LimitReached,
};
std::string_view Formatted(CostConsumeOutcome outcome);  // for the player; "{0}" stands for what is missing

struct CostConsumeResult {
  CostConsumeOutcome Outcome = CostConsumeOutcome::Failed;
  float ConsumedAmount = 0;  // of the resource; US dollars; 1 for an advert
  // For the player. The reason is there where the store told one.
  std::string_view FailTitle = "Purchase failed!", FailReason{};
  std::string TransactionId{};  // the store's, of what was paid with real money
};

// Knows how prices of one kind are paid.
struct ICostConsumer {
  virtual bool CanHandle(const Cost& cost) const = 0;
  virtual bool CanPurchase(const Cost& cost) const = 0;  // whether it can be offered now
  virtual bool CanAfford(const Cost& cost) const = 0;
  virtual Task<CostConsumeResult> ConsumeAsync(CostPtr cost) = 0;
  virtual void GiveBack(const Cost& cost, const CostConsumeResult& paid) {}
};

template <class TCost>
class CostConsumer : public virtual Service, public ICostConsumer {
 public:
  bool CanHandle(const Cost& cost) const override { return typeid(cost) == typeid(TCost); }
  bool CanPurchase(const Cost& cost) const override { return IsOffered(static_cast<const TCost&>(cost)); }
  bool CanAfford(const Cost& cost) const override { return HasMeans(static_cast<const TCost&>(cost)); }
  Task<CostConsumeResult> ConsumeAsync(CostPtr cost) override {
    return ConsumeInternalAsync(std::static_pointer_cast<const TCost>(cost));
  }

 protected:
  virtual bool IsOffered(const TCost& cost) const { return true; }
  virtual bool HasMeans(const TCost& cost) const { return true; }
  virtual Task<CostConsumeResult> ConsumeInternalAsync(std::shared_ptr<const TCost> cost) = 0;
};

class CostController final : public virtual Service {
 public:
  CostPtr GetActiveCost(const std::vector<CostPtr>& costs, std::string_view instanceId) const;
  bool CanAfford(const Cost& cost) const { return ConsumerOf(cost)->CanAfford(cost); }

  // One payment at a time is the caller's business: a limit counts what is paid, not what is being paid.
  Task<CostConsumeResult> ConsumeAsync(CostPtr cost, std::string instanceId);
  // What was paid for can't be had: it doesn't count as bought either.
  void GiveBack(const Cost& cost, std::string_view instanceId, const CostConsumeResult& paid);

 private:
  const std::shared_ptr<ICostConsumer>& ConsumerOf(const Cost& cost) const;

  Needs<CostLimitController> limits;
  NeedsAll<ICostConsumer> consumers;
};

struct CommonCostBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Purchasing::inline Costs
