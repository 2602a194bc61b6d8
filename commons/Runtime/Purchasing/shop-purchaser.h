// Pays for what the shop sells, with any kind of price. The caller gives the player the goods.
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "commons/Runtime/Resources/resources.h"

namespace Talvero::Commons::inline Purchasing {

struct PurchaseResult {
  std::string ShopItemId;
  CostConsumeOutcome Outcome = CostConsumeOutcome::Failed;
  std::string FailTitle = "Purchase failed!", FailReason;  // for the player, when it failed
  std::string TransactionId;                               // the store's for what was paid with real money

  bool Success() const { return Outcome == CostConsumeOutcome::Success; }
};

class ShopPurchaser final : public virtual Service {
 public:
  Task<PurchaseResult> Purchase(std::string shopItemId);

 private:
  std::string FailReason(const ShopItemConfig& item, const CostConsumeResult& payment) const;

  Needs<ShopItemCollection> items;
  Needs<CostController> costs;
  Needs<TransactionIdGenerator> transactions;
  Needs<IReadOnlyResourceRepository> resources;
};

}  // namespace Talvero::Commons::inline Purchasing
