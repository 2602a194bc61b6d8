// A game without any adverts: every reward is the player's at once.
#pragma once

#include "metagame/Runtime/Ads/ads.h"

namespace Talvero::Metagame::inline Ads {

class NullAdMediationClient : public virtual Service, public IAds, public IGdprRegionRetriever {
 public:
  bool HasInitialized() const override { return true; }
  bool IsGdprRegion() const override { return true; }
  bool IsRewardedAdReady(std::string_view placementId) const override { return true; }
  Task<bool> ShowRewardedAd(std::string placementId) override { co_return true; }
  bool IsInterstitialAdReady(std::string_view placementId) const override { return true; }
  void ShowInterstitialAd(std::string placementId) override {}
  Event<const std::string&>& OnInterstitialAdCompleted() override { return completed; }
  void ShowBannerAd(std::string placementId) override {}
  void HideBannerAd(std::string placementId) override {}
  void HideBanners() override {}

 private:
  Event<const std::string&> completed;
};

}  // namespace Talvero::Metagame::inline Ads
