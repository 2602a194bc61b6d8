// Holds rewards, each in the look of its kind. The template "reward-container" is one; screens may name looks of their
// own.
#pragma once

#include "commons/Runtime/Rewards/reward-views.h"

namespace Talvero::Metagame::Commons::inline Rewards {

class DynamicRewardContainer : public Component {
 public:
  Ref<ResourceRewardView> resourceRewardViewTemplate, gachaRewardViewTemplate;
  Ref<ResourceRewardView> nonConsumableRewardViewTemplate;  // of what the player owns for good
  Ref<TimedRewardView> timedRewardViewTemplate;

  using Context = RewardViewDisplayContext;
  ResourceRewardView& Create(const ResourceReward& reward, const Context& context);
  ResourceRewardView& Create(const GachaReward& reward, const Context& context);
  TimedRewardView& Create(const TimedReward& reward, const Context& context);
  DESCRIBE(DynamicRewardContainer, (Component), resourceRewardViewTemplate, gachaRewardViewTemplate,
           nonConsumableRewardViewTemplate, timedRewardViewTemplate)
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
