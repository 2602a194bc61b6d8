#include "metagame/Runtime/Commons/Rewards/reward-container.h"

#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"

namespace Talvero::Metagame::Commons::inline Rewards {

template <class TView, class TReward>
static TView& Fill(DynamicRewardContainer& container, const Ref<TView>& look, const TReward& reward,
                   const RewardViewDisplayContext& context) {
  TView& view = Clone(*look, container.object);
  Ask<RewardViewDisplayHandler>(container)->Handle(view, reward, context);
  return view;
}

ResourceRewardView& DynamicRewardContainer::Create(const ResourceReward& reward, const Context& context) {
  const Resource* resource = Ask<IReadOnlyResourceRepository>(*this)->Get(reward.ResourceId);
  const bool isForGood = resource && resource->Type == ResourceType::NonConsumable;
  return Fill(*this, isForGood ? nonConsumableRewardViewTemplate : resourceRewardViewTemplate, reward, context);
}
ResourceRewardView& DynamicRewardContainer::Create(const GachaReward& reward, const Context& context) {
  return Fill(*this, gachaRewardViewTemplate, reward, context);
}
TimedRewardView& DynamicRewardContainer::Create(const TimedReward& reward, const Context& context) {
  return Fill(*this, timedRewardViewTemplate, reward, context);
}

REGISTER(DynamicRewardContainer)

}  // namespace Talvero::Metagame::Commons::inline Rewards
