// What the player gets, over everything else. The rewards burst out of the middle and wait for him.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Rewards/reward-views.h"
#include "engine/data/curve.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "ui/presenter.h"

namespace Talvero::Metagame::Commons::inline Rewards {

class ClaimRewardView : public Component {
 public:
  float rewardSpawnDuration = 2;
  Curve masterCurve;  // how far they are, over the duration; the others are read there
  Curve rewardObjectsScaleCurve, rewardObjectsAlphaCurve, rewardObjectsPositionCurve;
  DESCRIBE(ClaimRewardView, (Component), rewardSpawnDuration, masterCurve, rewardObjectsScaleCurve,
           rewardObjectsAlphaCurve, rewardObjectsPositionCurve)
};

class ClaimRewardFlowPresenter final : public Presenter {
 public:
  void Prepare() override;
  Task<> WaitForClaimAsync();
  std::vector<TransformParams> Places() const;  // where each reward is seen

 private:
  template <class TView, class TReward>
  void Add(const Ref<TView>& look, const TReward& reward);
  const SceneObject& SlotOf(size_t index) const;
  void Pose(float progress);
  Task<> SpawnRewardsAsync();

  Element<ClaimRewardView> curves;
  Element<Text> title{"Title/Label"}, hint{"Hint"};
  Element<SceneObject> rewards{"Rewards"}, layouts{"Layouts"};
  Element<Button> tap{"Shade"};
  Needs<ClaimRewardContext> context;
  Needs<RewardViewDisplayHandler> handler;
  Needs<IFeedbackController> feedbacks;
  std::vector<ResourceReward> summed;  // the same resource is seen once
  std::vector<Ref<FadeableRewardView>> views;
  const Source<> claimed{*this};
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
