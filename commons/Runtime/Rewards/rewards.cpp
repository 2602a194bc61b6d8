#include "commons/Runtime/Rewards/rewards.h"

#include <fmt/core.h>

#include "engine/data/describe.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons::inline Rewards {

std::string ResourceReward::RewardId() const {
  return Id.empty() ? fmt::format("dynamic_{}_{}", ResourceId, Amount) : Id;
}

template <class T>
static const T* Find(const std::vector<T>& rewards, std::string_view id) {
  for (const T& reward : rewards)
    if (reward.Id == id) return &reward;
  return nullptr;
}

const ResourceReward* RewardCollection::Get(std::string_view rewardId) const { return Find(rewards, rewardId); }
const TimedReward* RewardCollection::GetTimed(std::string_view rewardId) const { return Find(timedRewards, rewardId); }

std::vector<std::string> RewardCollection::GetAllIds() const {
  std::vector<std::string> ids;
  for (const ResourceReward& reward : rewards) ids.push_back(reward.Id);
  for (const TimedReward& reward : timedRewards) ids.push_back(reward.Id);
  return ids;
}

std::vector<const IReward*> RewardBundle::Rewards() const {
  std::vector<const IReward*> all;
  for (const TimedReward& reward : timedRewards) all.push_back(&reward);
  for (const ResourceReward& reward : resourceRewards) all.push_back(&reward);
  return all;
}

REGISTER(ResourceAmount)
REGISTER(IReward)
REGISTER(ResourceReward)
REGISTER(TimedReward)
REGISTER(GachaReward)
REGISTER(CostLimitMultiplierReward)
REGISTER(RewardCollection)
REGISTER(RewardTemplates)
REGISTER(WeightedReward)
REGISTER(RewardBundle)

}  // namespace Talvero::Commons::inline Rewards
