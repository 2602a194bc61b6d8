#include "metagame/Runtime/Ads/ad-config.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Metagame::inline Ads {

const PlacementConfiguration* PlacementsConfiguration::Find(std::string_view placementId) const {
  return FindBy(&PlacementConfiguration::placementId, placementId, placements);
}

const ResourceReward* AdConfig::RewardOf(std::string_view placementId) const {
  const auto* placement = FindBy(&AdPlacementRewards::adPlacementId, placementId, adPlacementRewards);
  return placement && !placement->rewards.empty() ? &placement->rewards.front() : nullptr;
}

bool HasReachedCap(const std::vector<AdPlacementViewCap>& caps, std::string_view placementId, int views) {
  const auto* cap = FindBy(&AdPlacementViewCap::adPlacementId, placementId, caps);
  return cap && views >= cap->viewCap;
}

REGISTER(PlacementConfiguration)
REGISTER(PlacementsConfiguration)
REGISTER(AdPlacementRewards)
REGISTER(AdPlacementViewCap)
REGISTER(AdConfig)

}  // namespace Talvero::Metagame::inline Ads
