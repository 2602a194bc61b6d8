#include "metagame/Runtime/Commons/Rewards/claim-overlay.h"

#include "engine/lists.h"

namespace Talvero::Metagame::Commons::inline Rewards {

void ClaimRewardFlowPresenter::Prepare() {
  const auto looks = Assets::Load<RewardViewObjects>("reward-views");
  for (const ResourceReward& reward : context->ResourceRewards) AddTo(summed, reward);
  for (const ResourceReward& reward : summed) Add(looks->FlowResourceRewardView, reward);
  for (const TimedReward& reward : context->TimedRewards) Add(looks->FlowTimedRewardView, reward);
  title->text = context->Title;
  hint->object->SetActive(false);
  tap->interactable = context->TapToClaim;
  SpawnRewardsAsync();
}

template <class TView, class TReward>
void ClaimRewardFlowPresenter::Add(const Ref<TView>& look, const TReward& reward) {
  TView& shown = Clone(*look, &*rewards);
  handler->Handle(shown, reward, {});
  views.push_back(&shown);
}

Task<> ClaimRewardFlowPresenter::WaitForClaimAsync() {
  constexpr float sight = 1.5f;  // seconds
  if (!context->TapToClaim) co_return co_await RealSeconds(sight);
  co_await claimed;
}

// There is an arrangement for each number of rewards, up to some. More of them share its places.
const SceneObject& ClaimRewardFlowPresenter::SlotOf(size_t index) const {
  const auto arrangements = layouts->Children();
  const auto slots = arrangements[std::min(views.size(), arrangements.size()) - 1]->Children();
  return *slots[index % slots.size()];
}

void ClaimRewardFlowPresenter::Pose(float progress) {
  const float way = curves->masterCurve(progress);
  const float part = std::clamp(curves->rewardObjectsPositionCurve(way), 0.0f, 1.0f);
  for (size_t i = 0; i < views.size(); ++i) {
    const SceneObject& slot = SlotOf(i);
    SceneObject& shown = *views[i]->object;
    shown.SetLocalPosition(rewards->ToLocal(slot.Position()) * part);
    shown.SetLocalRotation(slot.LocalRotation());
    shown.SetLocalScale(slot.Parent()->LocalScale().x * curves->rewardObjectsScaleCurve(way));
    views[i]->SetAlpha(curves->rewardObjectsAlphaCurve(way));
  }
}

// A tap counts once everything is seen: an earlier one was meant for the button below.
Task<> ClaimRewardFlowPresenter::SpawnRewardsAsync() {
  feedbacks->PlayFeedback("reward_shown");
  for (float passed = 0; view && passed < curves->rewardSpawnDuration; passed += Time::UnscaledDelta()) {
    Pose(passed / curves->rewardSpawnDuration);
    co_await NextFrame();
  }
  if (!view) co_return;
  Pose(1);
  hint->object->SetActive(context->TapToClaim);
  tap->clicked.Add(*this, [this] { claimed.Complete(); });
}

std::vector<TransformParams> ClaimRewardFlowPresenter::Places() const {
  std::vector<TransformParams> places;
  const auto add = [&](size_t index) { places.emplace_back(*views[index]->object->Child("Icon")); };
  for (const ResourceReward& reward : context->ResourceRewards)
    add(FindBy(&ResourceReward::ResourceId, reward.ResourceId, summed) - summed.data());
  for (size_t timed = summed.size(); timed < views.size(); ++timed) add(timed);
  return places;
}

PRESENTER(ClaimRewardFlowPresenter, "claim-rewards")
REGISTER(ClaimRewardView)

}  // namespace Talvero::Metagame::Commons::inline Rewards
