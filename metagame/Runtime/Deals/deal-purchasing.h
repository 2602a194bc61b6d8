// Deals: things that are offered at one moment of the game, each for a price that may rise every time.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Deals {

struct DealCost {
  std::string DealId;
  std::string ResourceId;  // empty: the player watches an advert
  int Amount = 0;
  bool IsAd() const { return ResourceId.empty(); }
};

enum class DealPurchaseResult { Purchased, InsufficientFunds, Failed, Cancelled };

struct IDealPurchasingService {
  // Of those deals that there are, when so many were bought before.
  virtual std::vector<DealCost> GetDealCosts(const std::vector<std::string>& dealIds, int purchaseCount) const = 0;
  virtual Task<DealPurchaseResult> Purchase(std::string dealId, std::string source, int purchaseCount) = 0;
};

// Nothing is sold yet.
class NoDeals final : public virtual Service, public IDealPurchasingService {
 public:
  std::vector<DealCost> GetDealCosts(const std::vector<std::string>& dealIds, int purchaseCount) const override {
    return {};
  }
  Task<DealPurchaseResult> Purchase(std::string dealId, std::string source, int purchaseCount) override {
    co_return DealPurchaseResult::Failed;
  }
};

}  // namespace Talvero::Metagame::inline Deals
