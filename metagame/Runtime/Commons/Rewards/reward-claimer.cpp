#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

#include "commons/Runtime/Utilities/strings.h"
#include "engine/lists.h"
#include "engine/log.h"
#include "metagame/Runtime/Commons/Rewards/claim-overlay.h"

namespace Talvero::Metagame::Commons::inline Rewards {

// Draws the surprises, and fails while nothing is given yet.
void RewardClaimer::Prepare(ClaimRewardContext& context) const {
  for (const GachaReward& gacha : context.GachaRewards)
    for (const ResourceReward& drawn : gachas->Resolve(gacha)) context.ResourceRewards.push_back(drawn);
  for (const ResourceReward& reward : context.ResourceRewards) {
    const Resource* resource = resources->Get(reward.ResourceId);
    if (!resource || resource->Type == ResourceType::TransientResource)
      throw std::invalid_argument("nobody can own \"" + reward.ResourceId + "\"");
  }
  for (const TimedReward& reward : context.TimedRewards)
    if (reward.AffectedResources.empty()) throw std::invalid_argument("\"" + reward.Id + "\" affects no resource");
  for (const auto& reward : context.ExternalRewards) ClaimerOf(*reward);
}

// Leaves in the context what is to be shown, and tells what waits for being shown, in the same order.
RewardClaimer::Receipts RewardClaimer::Grant(ClaimRewardContext& context) {
  Prepare(context);
  Receipts receipts;
  const auto isForGood = [&](const ResourceReward& reward) {
    return resources->Get(reward.ResourceId)->Type == ResourceType::NonConsumable;
  };
  for (const ResourceReward& reward : context.ResourceRewards) {
    const bool isShown = !isForGood(reward);
    const auto receipt =
        balances->Update(reward.ResourceId, reward.Amount,
                         {.needsConfirmation = isShown,
                          .changeContext = ResourceChangeContext{
                              .Source = context.Source, .InternalTransactionId = context.InternalTransactionId}});
    if (isShown) receipts.push_back(receipt);
    news->Tell(RewardReceived{StringUtility::ToSnakeCase(context.Source), reward.ResourceId, reward.Amount});
  }
  std::erase_if(context.ResourceRewards, isForGood);
  const std::string payload = fmt::format("rewards_{:.1f}", Time::UnscaledNow());
  for (const TimedReward& reward : context.TimedRewards)
    receipts.push_back(multipliers->PrepareMultiplier(reward.AffectedResources[0], reward.Multiplier,
                                                      reward.DurationInSeconds, reward.Stacking, payload));
  for (const CostLimitMultiplierReward& reward : context.CostLimitMultipliers)
    limits->SetCostLimitMultiplier(reward.affectedCost, reward.multiplier,
                                   std::chrono::seconds(reward.durationInSeconds));
  for (const auto& reward : context.ExternalRewards) ClaimerOf(*reward)->ClaimAsync(reward);
  return receipts;
}

std::shared_ptr<IExternalRewardClaimer> RewardClaimer::ClaimerOf(const IReward& reward) const {
  for (const auto& claimer : externalClaimers)
    if (claimer->CanClaim(reward)) return claimer;
  throw std::invalid_argument("nobody can give a " + SimpleNameOf(typeid(reward)));
}

// What was given counts in the purses once its claim is over, also when that fails or ends with its scene.
struct RewardClaimer::Given {
  ~Given() {
    for (const ResourceReceiptPtr& receipt : receipts) pending->Confirm(receipt);
  }
  const Receipts receipts;
  const std::shared_ptr<PendingReceipts> pending;
};

// An error while the rewards are shown isn't passed on: the player has them already, and a caller that heard of a
// failure would give them again.
Task<> RewardClaimer::ClaimRewardsAsync(ClaimRewardContext context) {
  const Given given{Grant(context), pendingReceipts};
  if (given.receipts.empty() || !root) co_return;  // the store may have answered after the scene's end
  try {
    if (context.SecondsBefore > 0) co_await RealSeconds(context.SecondsBefore);
    co_await ShowAsync(std::move(context), given.receipts);
  } catch (...) {
    Log::Caught("showing rewards");
  }
}

// The purses of what is won. Those that hang there already keep their places at the right.
std::vector<std::string> RewardClaimer::PursesOf(const Receipts& receipts) const {
  const std::vector<std::string>& seen = purses->Current().ResourceIds;
  std::vector<std::string> won, wanted;
  for (const ResourceReceiptPtr& receipt : receipts) {
    won.push_back(receipt->ResourceId);
    if (!IsIn(won.back(), seen) && !IsIn(won.back(), wanted)) wanted.push_back(won.back());
  }
  if (wanted.empty()) return seen;
  std::copy_if(seen.begin(), seen.end(), std::back_inserter(wanted),
               [&](const std::string& id) { return IsIn(id, won); });
  return wanted;
}

struct Claim final : Owner {};

// Its purses stay until the player has seen them count.
static Task<> EndAsync(std::shared_ptr<const Claim> claim) { co_await RealSeconds(0.8f); }

Task<> RewardClaimer::ShowAsync(ClaimRewardContext context, Receipts receipts) {
  const auto claim = std::make_shared<const Claim>();
  const bool showsPurses = context.ShowWidgetsWhileClaiming;
  const auto overlay = ui->CreateOverlay<ClaimRewardFlowPresenter>(std::move(context));
  if (showsPurses) purses->AddRequest(*claim, PursesOf(receipts));
  co_await overlay->WaitForClaimAsync();
  if (!overlay->view) co_return;
  const std::vector<TransformParams> places = overlay->Places();
  std::vector<Task<>> leaving{overlay->Hide()};
  for (size_t i = 0; i < receipts.size(); ++i) leaving.push_back(Collect(receipts[i], places[i]));
  co_await All(leaving);
  EndAsync(claim);
}

void RewardClaimer::ClaimRewards(ClaimRewardContext context, TransformParams from) {
  FlyAsync(Grant(context), from, context.ShowWidgetsWhileClaiming);
}

Task<> RewardClaimer::FlyAsync(Receipts receipts, TransformParams from, bool showsPurses) {
  const Given given{std::move(receipts), pendingReceipts};
  const auto claim = std::make_shared<const Claim>();
  if (showsPurses) purses->AddRequest(*claim, PursesOf(given.receipts));
  std::vector<Task<>> flights;
  for (const ResourceReceiptPtr& receipt : given.receipts) flights.push_back(Collect(receipt, from));
  co_await All(flights);
  EndAsync(claim);
}

Task<> RewardClaimer::Collect(ResourceReceiptPtr receipt, TransformParams from) {
  co_await emissions->EmitAsync(receipt, from);
  pendingReceipts->Confirm(receipt);
}

}  // namespace Talvero::Metagame::Commons::inline Rewards
