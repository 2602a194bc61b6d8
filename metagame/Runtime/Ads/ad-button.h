// What the ad buttons of a scene share.
#pragma once

#include "commons/Runtime/PlayerResources/receipts.h"
#include "engine/event.h"

namespace Talvero::Metagame::inline Ads {

// How often the player has watched for a reward since the scene began, by placement.
class AdViewCounter final : public virtual Service {
 public:
  void IncrementView(const std::string& placementId) { ++views[placementId]; }
  int GetViews(const std::string& placementId) const {
    const auto found = views.find(placementId);
    return found == views.end() ? 0 : found->second;
  }

 private:
  std::map<std::string, int> views;
};

// Tells of each reward that an ad button has given.
struct IAdButtonHandler {
  virtual Event<ResourceReceiptPtr>& OnAdWatched() = 0;
};
class AdButtonHandler final : public virtual Service, public IAdButtonHandler {
 public:
  Event<ResourceReceiptPtr>& OnAdWatched() override { return watched; }

 private:
  Event<ResourceReceiptPtr> watched;
};

}  // namespace Talvero::Metagame::inline Ads
