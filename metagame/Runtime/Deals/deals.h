// Deals: resources that are sold at one moment of the game, such as another life. Their price may rise with every
// purchase. content/shop/DealCollection.json lists them.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "commons/Runtime/Rewards/rewards.h"

namespace Talvero::Metagame::inline Deals {

struct Deal {
  std::string DealId;
  std::vector<CostPtr> Costs;  // of the first purchase, the second... the last one stays
  std::vector<ResourceReward> Rewards;
  std::optional<TimeSpan> CostResetDuration;  // after which the first price is back; without it, purchases don't count
  const CostPtr& GetCost(int purchaseCount) const;
  const CostPtr& DefaultCost() const { return GetCost(0); }
  DESCRIBE(Deal, (), DealId, Costs, Rewards, CostResetDuration)
};

class DealCollection : public Object {  // a document
 public:
  std::vector<Deal> Deals;
  const Deal& Get(std::string_view dealId) const;  // fails when there is none
  DESCRIBE(DealCollection, (), Deals)
};

// One deal as a screen may offer it by itself.
struct PurchaseDealContext {
  const Deals::Deal* Deal = nullptr;
  std::string Source;  // where, for analytics
  bool ShowRewards = true;
  std::optional<ResourceReward> AdReward;  // for an advert beside it
};
// Deals that let the player go on. The refill of energy and the offer of another life name theirs in GameplaySettings.
class DealSettings : public Settings {
 public:
  std::string purchaseLivesId;
  std::vector<std::string> playOnIds;
  DESCRIBE(DealSettings, (), purchaseLivesId, playOnIds)
};

class PurchaseDealHistoryItem : public StringIdEntityBase {
 public:
  int SpanIndex = 0;  // the period in which it was bought
  int PurchaseCount = 0;
  DESCRIBE(PurchaseDealHistoryItem, (StringIdEntityBase), SpanIndex, PurchaseCount)
};
using PurchaseDealHistoryRepository = JsonFileRepository<std::string, PurchaseDealHistoryItem>;

// How often deals were bought since their prices were last back at the first one.
class PurchaseDealHistoryProvider final : public virtual Service {
 public:
  int GetPurchaseCount(std::string_view dealId) const;
  void RegisterPurchase(std::string_view dealId);

 private:
  std::shared_ptr<PurchaseDealHistoryItem> Current(const Deal& deal) const;

  Needs<DealCollection> deals;
  Needs<PurchaseDealHistoryRepository> records;
  Needs<ScheduleProvider> schedule;
};

struct ItemPurchased {  // news
  std::string Id;
};

enum class DealPurchaseResult { Purchased, InsufficientFunds, Failed, Cancelled };

class DealPurchasingService final : public virtual Service {
 public:
  // Takes the price that the deal has after so many purchases, and gives what was paid for.
  Task<DealPurchaseResult> Purchase(std::string dealId, std::string purchaseSource, int purchaseCount);

  std::vector<CostInstance> GetDealCosts(const std::vector<std::string>& dealIds, int purchaseCount) const;
  std::vector<const Deal*> GetDeals(std::string_view resourceId) const;  // those that sell it

 private:
  void Give(const Deal& deal, const Cost& price, const std::string& source);

  Needs<DealCollection> deals;
  Needs<CostController> costs;
  Needs<PlayerResourceHandler> balances;
  Needs<PurchaseDealHistoryProvider> history;
  Needs<InAppController> store;
  Needs<News> news;
};

struct DealBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Deals
