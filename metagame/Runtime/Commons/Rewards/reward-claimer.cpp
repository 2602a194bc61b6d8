#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

#include "commons/Runtime/Rewards/reward-views.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/animation.h"
#include "engine/log.h"

namespace Talvero::Metagame::Commons::inline Rewards {

using namespace Talvero::Commons;

// --- what the player sees

class ClaimRewardFlowPresenter final : public Talvero::UI::Presenter {
 public:
  void Prepare() override {
    title->text = context->Title;
    for (const ResourceReward& reward : context->ResourceRewards) {
      ResourceRewardView& shown = Clone(*templates->BasicResourceRewardView, &*rewards);
      handler->Handle(shown, reward, {});
      views.push_back(&shown);
    }
    for (const TimedReward& reward : context->TimedRewards) {
      TimedRewardView& shown = Clone(*templates->BasicTimedRewardView, &*rewards);
      handler->Handle(shown, reward, {});
      views.push_back(&shown);
    }
    tap->interactable = false;
    hint->object->SetActive(false);
    tap->clicked.Add(*this, [this] { claimed.Complete(); });
    Spawn();
  }

  Task<> WaitForClaimAsync() {
    if (context->TapToClaim) co_return co_await claimed;
    co_await RealSeconds(1.5);
  }

  // In the world, in the order of the rewards.
  std::vector<Vec3> Places() const {
    std::vector<Vec3> places;
    for (const Ref<FadeableRewardView>& shown : views) places.push_back(shown->object->Position());
    return places;
  }

 private:
  // One reward after the other pops up.
  Task<> Spawn() {
    for (const Ref<FadeableRewardView>& shown : views) shown->SetAlpha(0);
    for (size_t i = 0; i < views.size(); ++i) {
      co_await RealSeconds(0.12);
      if (!view) co_return;
      views[i]->SetAlpha(1);
      views[i]->object->Get<Animator>()->Trigger("PopupEnter");
      feedbacks->PlayFeedback("reward_shown");
    }
    tap->interactable = context->TapToClaim;
    hint->object->SetActive(context->TapToClaim);
  }

  Talvero::UI::Element<Text> title{"Title/Label"}, hint{"Hint"};
  Talvero::UI::Element<SceneObject> rewards{"Rewards"};
  Talvero::UI::Element<Button> tap{"Shade"};
  Needs<ClaimRewardContext> context;
  Needs<IRewardViewDisplayHandler> handler;
  Needs<IFeedbackController> feedbacks;
  const std::shared_ptr<RewardViewObjects> templates = Assets::Load<RewardViewObjects>("reward-views");
  std::vector<Ref<FadeableRewardView>> views;
  const Source<> claimed{*this};
};
PRESENTER(ClaimRewardFlowPresenter, "claim-rewards")

// --- what the player gets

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
    Log::Guarded("Analytics of " + reward.ResourceId, [&] {
      analytics->SendRewardReceived(StringUtility::ToSnakeCase(context.Source), reward.ResourceId, reward.Amount);
    });
  }
  std::erase_if(context.ResourceRewards, isForGood);
  const std::string payload = fmt::format("rewards_{:.1f}", Time::UnscaledNow());
  for (const TimedReward& reward : context.TimedRewards)
    receipts.push_back(multipliers->PrepareMultiplier(reward.AffectedResources[0], reward.Multiplier,
                                                      reward.DurationInSeconds, reward.Stacking, payload));
  for (const CostLimitMultiplierReward& reward : context.CostLimitMultipliers)
    limits->SetCostLimitMultiplier(reward.affectedCost, reward.multiplier,
                                   std::chrono::seconds(reward.durationInSeconds));
  for (const auto& reward : context.ExternalRewards)
    for (const auto& claimer : externalClaimers)
      if (claimer->CanClaim(*reward)) {
        claimer->ClaimAsync(reward);
        break;
      }
  return receipts;
}

Task<> RewardClaimer::ClaimRewardsAsync(ClaimRewardContext context) {
  const Receipts receipts = Grant(context);
  if (receipts.empty()) co_return;
  const auto overlay = ui->CreateOverlay<ClaimRewardFlowPresenter>(context);
  co_await overlay->WaitForClaimAsync();
  const std::vector<Vec3> places = overlay->Places();
  std::vector<Task<>> leaving{overlay->Hide()};
  for (size_t i = 0; i < receipts.size(); ++i) leaving.push_back(Collect(receipts[i], places[i]));
  co_await All(leaving);
}

Task<> RewardClaimer::ClaimRewards(ClaimRewardContext context, Vec3 from) {
  std::vector<Task<>> flights;
  for (const ResourceReceiptPtr& receipt : Grant(context)) flights.push_back(Collect(receipt, from));
  co_await All(flights);
}

Task<> RewardClaimer::Collect(ResourceReceiptPtr receipt, Vec3 from) {
  const auto transaction = std::dynamic_pointer_cast<const TransactionReceipt>(receipt);
  co_await emissions->EmitAsync(receipt->ResourceId, transaction ? transaction->Delta() : 1, from);
  pendingReceipts->Confirm(receipt);
}

}  // namespace Talvero::Metagame::Commons::inline Rewards
