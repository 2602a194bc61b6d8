// Where the game offers adverts, and how often.
#pragma once

#include "commons/Runtime/RemoteConfigs/remote-config.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "engine/data/assets.h"
#include "metagame/Runtime/Ads/ad-service.h"

namespace Talvero::Metagame::inline Ads {

struct PlacementConfiguration {
  std::string placementId;
  PlacementType adType = PlacementType::Rewarded;
  bool active = true;  // its adverts are loaded
  DESCRIBE(PlacementConfiguration, (), placementId, adType, active)
};
class PlacementsConfiguration : public Settings {
 public:
  std::vector<PlacementConfiguration> placements;
  Color bannerBackgroundColor{27 / 255.0f, 20 / 255.0f, 20 / 255.0f};
  const PlacementConfiguration* Find(std::string_view placementId) const;  // nullptr when there is none
  DESCRIBE(PlacementsConfiguration, (), placements, bannerBackgroundColor)
};

struct AdPlacementRewards {
  AdPlacementName adPlacementId;
  std::vector<ResourceReward> rewards;  // an ad button gives the first one
  DESCRIBE(AdPlacementRewards, (), adPlacementId, rewards)
};
struct AdPlacementViewCap {
  AdPlacementName adPlacementId;
  int viewCap = 0;
  DESCRIBE(AdPlacementViewCap, (), adPlacementId, viewCap)
};

class AdConfig : public RemoteConfigBase {
 public:
  std::vector<AdPlacementRewards> adPlacementRewards;
  std::vector<AdPlacementViewCap> dailyAdViewCaps;                     // from midnight to midnight, UTC
  std::vector<AdPlacementViewCap> levelAdViewCaps;                     // of ad buttons, until their scene ends
  ProductName PurchaseDisableAdsProductId;                             // players who bought this see no adverts,
  std::vector<ResourceName> DisableAdsResourceIds;                     // nor do those who ever had one of these
  const ResourceReward* RewardOf(std::string_view placementId) const;  // nullptr when there is none
  DESCRIBE(AdConfig, (RemoteConfigBase), adPlacementRewards, dailyAdViewCaps, levelAdViewCaps,
           PurchaseDisableAdsProductId, DisableAdsResourceIds)
};

// Whether so many views are enough.
bool HasReachedCap(const std::vector<AdPlacementViewCap>& caps, std::string_view placementId, int views);

class AdConfigProvider final : public CachedRemoteConfigProvider<AdConfig> {
 public:
  using CachedRemoteConfigProvider::CachedRemoteConfigProvider;
};

}  // namespace Talvero::Metagame::inline Ads
