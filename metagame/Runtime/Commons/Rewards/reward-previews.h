// Shows what can be won, side by side below any object:
//
//   previews->Create(quest.ResourceRewards, quest.GachaRewards, {.ShowAmounts = true}, *rewards);
#pragma once

#include "commons/Runtime/Rewards/reward-views.h"

namespace Talvero::Metagame::Commons::inline Rewards {

struct CombinedRewardDisplayContext {
  bool CombineResources = false;  // those that look the same become one
  bool ShowPrefix = false;        // "x" before the amount
  bool ShowVfx = false;
  bool ShowAmounts = false;
};

// Different resources that previews show as one, such as the shards of all heroes.
struct ResourceCombination {
  std::vector<ResourceName> ResourceIds;
  std::shared_ptr<Sprite> Icon;
  DESCRIBE(ResourceCombination, (), ResourceIds, Icon)
};
class ResourceCombinations : public Settings {
 public:
  std::vector<ResourceCombination> combinations;
  const ResourceCombination* GetCombination(std::string_view resourceId) const;  // nullptr when there is none
  DESCRIBE(ResourceCombinations, (), combinations)
};

class CombinedResourceRewardViewFactory final : public virtual Service {
 public:
  using Views = std::vector<Ref<ResourceRewardView>>;

  // In the order of the rewards. Screens may bring templates of their own.
  Views Create(const std::vector<ResourceReward>& rewards, const std::vector<GachaReward>& gachaRewards,
               const CombinedRewardDisplayContext& context, SceneObject& parent, const RewardViewObjects& looks) const;
  Views Create(const std::vector<ResourceReward>& rewards, const std::vector<GachaReward>& gachaRewards,
               const CombinedRewardDisplayContext& context, SceneObject& parent) const {
    return Create(rewards, gachaRewards, context, parent, *Assets::Load<RewardViewObjects>("reward-views"));
  }

 private:
  struct Preview {
    std::shared_ptr<Sprite> icon;
    int64_t amount;
  };
  std::vector<Preview> Combine(const std::vector<ResourceReward>& rewards) const;
  Preview Single(const ResourceReward& reward) const;

  Needs<IReadOnlyResourceRepository> resources;
  Needs<ResourceCombinations> combinations;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
