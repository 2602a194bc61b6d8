// Short films that the player watches for a reward.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Ads {

struct IAds {
  virtual bool IsRewardedAdReady(std::string_view placementId) const = 0;
  virtual Task<bool> ShowRewardedAd(std::string placementId) = 0;  // whether it was watched to its end
};

}  // namespace Talvero::Metagame::inline Ads
