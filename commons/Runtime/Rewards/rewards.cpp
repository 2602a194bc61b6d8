/*
 * Names rewards, merges and finds them, and flattens a bundle into one list. Collections work with
 * the stored Id, whereas RewardId() makes one up for a resource reward that has none.
 */
#include "commons/Runtime/Rewards/rewards.h"

#include <fmt/core.h>

#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/lists.h"

namespace Talvero::Commons::inline Rewards {

std::string ResourceReward::RewardId() const {
  // The made-up id follows the amount, so it changes when AddTo raises that amount:
  // "dynamic_gold_50" becomes "dynamic_gold_70".
  return Id.empty() ? fmt::format("dynamic_{}_{}", ResourceId, Amount) : Id;
}

// Keeps one entry per resource if the list began that way. When amounts merge, the known entry
// keeps its Id and that of the added reward is dropped.
void AddTo(std::vector<ResourceReward>& rewards, const ResourceReward& more) {
  if (auto* known = FindBy(&ResourceReward::ResourceId, more.ResourceId, rewards))
    known->Amount += more.Amount;
  else
    rewards.push_back(more);
}

std::string GachaReward::ToString() const {
  return fmt::format("GachaReward(Id={}, TableId={}, Pulls={}, IconAddress={})", Id, TableId, Pulls,
                     IconAddress.address);
}

const ResourceReward* RewardCollection::Get(std::string_view rewardId) const {
  return FindBy(&ResourceReward::Id, rewardId, rewards);
}
const TimedReward* RewardCollection::GetTimed(std::string_view rewardId) const {
  return FindBy(&TimedReward::Id, rewardId, timedRewards);
}

std::vector<std::string> RewardCollection::GetAllIds() const {
  std::vector<std::string> ids;
  // Stored ids, so a resource reward without one contributes an empty string.
  for (const ResourceReward& reward : rewards) ids.push_back(reward.Id);
  for (const TimedReward& reward : timedRewards) ids.push_back(reward.Id);
  return ids;
}

// The pointers lead into the bundle's own vectors: they hold only while the bundle lives and
// neither vector is changed.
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
