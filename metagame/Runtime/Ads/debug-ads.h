// For those who try the game: adverts that can be switched off. Then every reward is had at once.
#pragma once

#include "engine/data/preferences.h"
#include "metagame/Runtime/Ads/ad-mediation.h"
#include "metagame/Runtime/Ads/null-ads.h"

namespace Talvero::Metagame::inline Ads {

class DebugAdMediationClient final : public virtual Service, public IAds, public IGdprRegionRetriever {
 public:
  explicit DebugAdMediationClient(std::shared_ptr<AdMediationClient> client) : client(std::move(client)) {}

  bool AreAdsDisabled() const { return Preferences::GetInt(disabled) == 1; }
  void SetAdsDisabled(bool off) { Preferences::SetInt(disabled, off); }

  bool HasInitialized() const override { return client->HasInitialized(); }
  bool IsGdprRegion() const override { return client->IsGdprRegion(); }
  Event<const std::string&>& OnInterstitialAdCompleted() override { return client->OnInterstitialAdCompleted(); }

  bool IsRewardedAdReady(std::string_view placementId) const override { return Ads().IsRewardedAdReady(placementId); }
  Task<bool> ShowRewardedAd(std::string placementId) override { return Ads().ShowRewardedAd(std::move(placementId)); }
  bool IsInterstitialAdReady(std::string_view placementId) const override {
    return Ads().IsInterstitialAdReady(placementId);
  }
  void ShowInterstitialAd(std::string placementId) override { Ads().ShowInterstitialAd(std::move(placementId)); }
  void ShowBannerAd(std::string placementId) override { Ads().ShowBannerAd(std::move(placementId)); }
  void HideBannerAd(std::string placementId) override { Ads().HideBannerAd(std::move(placementId)); }
  void HideBanners() override { Ads().HideBanners(); }
  void ShowDebugger() { client->ShowDebugger(); }

 private:
  static constexpr std::string_view disabled = "DebugAdsDisabled";
  IAds& Ads() const { return AreAdsDisabled() ? static_cast<IAds&>(*none) : *client; }

  const std::shared_ptr<AdMediationClient> client;
  const std::shared_ptr<NullAdMediationClient> none = std::make_shared<NullAdMediationClient>();
};

}  // namespace Talvero::Metagame::inline Ads
