// Rewards of a kind that only one part of the game knows are granted by that part.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "engine/task.h"

namespace Talvero::Metagame::Commons::inline Rewards {

struct IExternalRewardClaimer {
  virtual bool CanClaim(const Talvero::Commons::IReward& reward) const = 0;
  virtual Task<> ClaimAsync(std::shared_ptr<Talvero::Commons::IReward> reward) = 0;
};

}  // namespace Talvero::Metagame::Commons::inline Rewards
