// What is found and won in a room.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/math.h"

namespace Talvero::Ottrel::Gameplay {

// What a room gives that was won without a scratch and with throws to spare.
class RewardConfigurations : public Object {
 public:
  std::vector<ResourceAmount> roomRewards;
  DESCRIBE(RewardConfigurations, (), roomRewards)
};

// Found in the room. The amount pops up there.
struct ResourceFoundContext {
  ResourceAmount Found;
  Vec2 Position{0};
};

// Something in the room gives a reward of the reward collection.
struct GameplayRewardKeyContext {
  std::string RewardId;
  Vec2 Position{0};
  bool ShowPop = false;  // the amount pops up there
};

// Earned while the room is played, until the next physics step adds it to the run. It is told then.
struct GameplayRewardContext {
  ResourceAmount Reward;
  bool ShowPop = false;
  Vec2 Position{0};
};
using GameplayRewards = ReferenceContextCollectionBase<GameplayRewardContext>;

}  // namespace Talvero::Ottrel::Gameplay
