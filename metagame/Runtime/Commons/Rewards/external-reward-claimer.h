// Rewards of a kind that only one part of the game knows are granted by that part.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "engine/task.h"

namespace Talvero::Metagame::Commons::inline Rewards {

struct IExternalRewardClaimer {
  virtual bool CanClaim(const IReward& reward) const = 0;
  virtual Task<> ClaimAsync(std::shared_ptr<IReward> reward) = 0;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
