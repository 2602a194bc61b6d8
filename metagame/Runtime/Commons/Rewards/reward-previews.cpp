#include "metagame/Runtime/Commons/Rewards/reward-previews.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Metagame::Commons::inline Rewards {

const ResourceCombination* ResourceCombinations::GetCombination(std::string_view resourceId) const {
  for (const ResourceCombination& one : combinations)
    if (IsIn(resourceId, one.ResourceIds)) return &one;
  return nullptr;
}

CombinedResourceRewardViewFactory::Preview CombinedResourceRewardViewFactory::Single(
    const ResourceReward& reward) const {
  const Resource& resource = *resources->Get(reward.ResourceId);
  return {resource.RewardIcon ? resource.RewardIcon : resource.Icon, reward.Amount};
}

std::vector<CombinedResourceRewardViewFactory::Preview> CombinedResourceRewardViewFactory::Combine(
    const std::vector<ResourceReward>& rewards) const {
  std::vector<Preview> previews;
  for (const ResourceReward& reward : rewards) {
    const ResourceCombination* combination = combinations->GetCombination(reward.ResourceId);
    const auto& icon = combination ? combination->Icon : resources->Get(reward.ResourceId)->Icon;
    const auto same = std::ranges::find_if(previews, [&](auto& other) { return other.icon == icon; });
    if (same == previews.end())
      previews.push_back({icon, reward.Amount});
    else
      same->amount += reward.Amount;
  }
  return previews;
}

CombinedResourceRewardViewFactory::Views CombinedResourceRewardViewFactory::Create(
    const std::vector<ResourceReward>& rewards, const std::vector<GachaReward>& gachaRewards,
    const CombinedRewardDisplayContext& context, SceneObject& parent, const RewardViewObjects& looks) const {
  Views views;
  const auto show = [&](const Ref<ResourceRewardView>& look, const Preview& preview) {
    ResourceRewardView& view = Clone(*look, &parent);
    view.SetIcon(preview.icon);
    view.SetAmount(context.ShowAmounts ? fmt::format("{}{}", context.ShowPrefix ? "x" : "", preview.amount) : "");
    view.ShowVfx(context.ShowVfx);
    views.push_back(&view);
  };
  if (context.CombineResources)
    for (const Preview& preview : Combine(rewards)) show(looks.BasicResourceRewardView, preview);
  else
    for (const ResourceReward& reward : rewards) show(looks.BasicResourceRewardView, Single(reward));
  for (const GachaReward& reward : gachaRewards)
    show(looks.BasicGachaRewardView, {reward.IconAddress.Get(), reward.Pulls});
  return views;
}

REGISTER(ResourceCombination)
REGISTER(ResourceCombinations)

}  // namespace Talvero::Metagame::Commons::inline Rewards
