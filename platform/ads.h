// Nobody shows adverts on this platform.
#pragma once

#include "metagame/Runtime/Ads/ads.h"

namespace Talvero::Platform {

class NoAds final : public virtual Service, public Metagame::IAds {
 public:
  bool IsRewardedAdReady(std::string_view placementId) const override { return false; }
  Task<bool> ShowRewardedAd(std::string placementId) override { co_return false; }
};

}  // namespace Talvero::Platform
