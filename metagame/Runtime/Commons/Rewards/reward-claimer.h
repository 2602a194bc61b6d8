// Gives the player what he has won or bought, and shows it.
//
//   co_await claimer->ClaimRewardsAsync({.ResourceRewards = chest.rewards, .TapToClaim = true, .Source = "chest"});
//
// Everything is stored when that call returns, also when its screens can't be shown. Purses count what flies towards
// them once it has arrived.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/Costs/cost-limits.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/external-reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::Commons::inline Rewards {

struct ClaimRewardContext {
  std::vector<ResourceReward> ResourceRewards;
  std::vector<TimedReward> TimedRewards;
  std::vector<GachaReward> GachaRewards;
  std::vector<CostLimitMultiplierReward> CostLimitMultipliers;
  std::vector<std::shared_ptr<IReward>> ExternalRewards;  // of kinds that other parts grant
  bool TapToClaim = false;                                // the overlay waits for the player
  std::string Source = "reward_event";                    // for analytics
  std::string InternalTransactionId;
  std::string Title = "Rewards!";
  bool ShowWidgetsWhileClaiming = true;  // false: the screen has purses of its own for all of it
  float SecondsBefore = 0;               // until the overlay comes: what the player has opened is seen first
};

struct RewardReceived {  // news
  std::string Source, Reward;
  int Amount = 0;
};

class RewardClaimer final : public virtual Service {
 public:
  // Fails when a part of it can't be given. Ask before the player pays for it.
  void Check(ClaimRewardContext context) const { Prepare(context); }
  // Shows an overlay with all of it; done when that is over. Fails before anything is given when a part of it can't be.
  Task<> ClaimRewardsAsync(ClaimRewardContext context);
  // The small form, which the caller can't wait for: icons fly to their purses from this place, over what is open.
  void ClaimRewards(ClaimRewardContext context, TransformParams from);

 private:
  using Receipts = std::vector<ResourceReceiptPtr>;
  struct Given;

  void Prepare(ClaimRewardContext& context) const;
  Receipts Grant(ClaimRewardContext& context);
  std::shared_ptr<IExternalRewardClaimer> ClaimerOf(const IReward& reward) const;  // or it fails
  std::vector<std::string> PursesOf(const Receipts& receipts) const;
  Task<> ShowAsync(ClaimRewardContext context, Receipts receipts);
  Task<> FlyAsync(Receipts receipts, TransformParams from, bool showsPurses);
  Task<> Collect(ResourceReceiptPtr receipt, TransformParams from);

  Needs<PlayerResourceHandler> balances;
  Needs<PlayerResourceMultiplierHandler> multipliers;
  Needs<PendingReceipts> pendingReceipts;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<CostLimitMultiplierHandler> limits;
  Needs<News> news;
  Needs<ResourceGachaResolver> gachas;
  NeedsAll<IExternalRewardClaimer> externalClaimers;
  Needs<RewardEmissions> emissions;
  Needs<DynamicResourceWidgets> purses;
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
