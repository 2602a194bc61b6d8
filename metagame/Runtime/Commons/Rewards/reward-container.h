// Holds rewards, each in the look of its kind. The template "reward-container" is one; screens may name looks of their
// own.
#pragma once

#include "commons/Runtime/Rewards/reward-views.h"

namespace Talvero::Metagame::Commons::inline Rewards {

class DynamicRewardContainer : public Component {
 public:
  Ref<Talvero::Commons::ResourceRewardView> resourceRewardViewTemplate, gachaRewardViewTemplate;
  Ref<Talvero::Commons::ResourceRewardView> nonConsumableRewardViewTemplate;  // of what the player owns for good
  Ref<Talvero::Commons::TimedRewardView> timedRewardViewTemplate;

  using Context = Talvero::Commons::RewardViewDisplayContext;
  Talvero::Commons::ResourceRewardView& Create(const Talvero::Commons::ResourceReward& reward, const Context& context);
  Talvero::Commons::ResourceRewardView& Create(const Talvero::Commons::GachaReward& reward, const Context& context);
  Talvero::Commons::TimedRewardView& Create(const Talvero::Commons::TimedReward& reward, const Context& context);
  DESCRIBE(DynamicRewardContainer, (Component), resourceRewardViewTemplate, gachaRewardViewTemplate,
           nonConsumableRewardViewTemplate, timedRewardViewTemplate)
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
