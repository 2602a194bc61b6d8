// Short films that the player watches for a reward.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Ads {

struct IAds {
  virtual bool IsRewardedAdReady(std::string_view placementId) const = 0;
  virtual Task<bool> ShowRewardedAd(std::string placementId) = 0;  // whether it was watched to its end
};

// Nobody shows any yet.
class NoAds final : public virtual Service, public IAds {
 public:
  bool IsRewardedAdReady(std::string_view placementId) const override { return false; }
  Task<bool> ShowRewardedAd(std::string placementId) override { co_return false; }
};

}  // namespace Talvero::Metagame::inline Ads
