// Where the game offers adverts, and how often.
#pragma once

#include "commons/Runtime/RemoteConfigs/remote-config.h"
#include "commons/Runtime/Rewards/rewards.h"

namespace Talvero::Metagame::inline Ads {

struct AdPlacementRewards {
  std::string adPlacementId;
  std::vector<Talvero::Commons::ResourceReward> rewards;  // an ad button gives the first one
  DESCRIBE(AdPlacementRewards, (), adPlacementId, rewards)
};
struct AdPlacementViewCap {
  std::string adPlacementId;
  int viewCap = 0;
  DESCRIBE(AdPlacementViewCap, (), adPlacementId, viewCap)
};

class AdConfig : public Talvero::Commons::RemoteConfigBase {
 public:
  std::vector<std::string> placements;  // those whose adverts are loaded
  std::vector<AdPlacementRewards> adPlacementRewards;
  std::vector<AdPlacementViewCap> dailyAdViewCaps;  // from midnight to midnight, UTC
  std::vector<AdPlacementViewCap> levelAdViewCaps;  // of an ad button, until its scene ends
  std::string PurchaseDisableAdsProductId;          // whoever bought that sees no adverts,
  std::vector<std::string> DisableAdsResourceIds;   // nor does who ever had one of these
  const Talvero::Commons::ResourceReward* RewardOf(std::string_view placementId) const;  // nullptr when there is none
  DESCRIBE(AdConfig, (Talvero::Commons::RemoteConfigBase), placements, adPlacementRewards, dailyAdViewCaps,
           levelAdViewCaps, PurchaseDisableAdsProductId, DisableAdsResourceIds)
};

// Whether so many views are enough.
bool HasReachedCap(const std::vector<AdPlacementViewCap>& caps, std::string_view placementId, int views);

class AdConfigProvider final : public Talvero::Commons::CachedRemoteConfigProvider<AdConfig> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

}  // namespace Talvero::Metagame::inline Ads
