// Keeps an advert ready for every place that shows one, and tells whether the player has watched it.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Players/player.h"
#include "metagame/Runtime/Ads/ad-config.h"
#include "metagame/Runtime/Ads/ad-service.h"
#include "metagame/Runtime/Ads/ads.h"

namespace Talvero::Metagame::inline Ads {

class AdViewCountStats : public StringIdEntityBase {  // by the player
 public:
  std::map<std::string, int> AdUnitViewCounts;  // by placement
  DateTime CreationDate{};                      // on this day
  DESCRIBE(AdViewCountStats, (StringIdEntityBase), AdUnitViewCounts, CreationDate)
};
using AdViewCountStatsRepository = JsonFileRepository<std::string, AdViewCountStats>;

class AdMediationClient final : public virtual Service,
                                public IAds,
                                public IGdprRegionRetriever,
                                public IInitializable {
 public:
  void Initialize() override;
  bool HasInitialized() const override { return initialized; }
  bool IsGdprRegion() const override { return isGdprRegion; }

  bool IsRewardedAdReady(std::string_view placementId) const override;
  Task<bool> ShowRewardedAd(std::string placementId) override;  // one at a time

  bool IsInterstitialAdReady(std::string_view placementId) const override { return service->IsAdReady(placementId); }
  void ShowInterstitialAd(std::string placementId) override;
  Event<const std::string&>& OnInterstitialAdCompleted() override { return completed; }

  void ShowBannerAd(std::string placementId) override;
  void HideBannerAd(std::string placementId) override { service->SetBannerVisible(std::move(placementId), false); }
  void HideBanners() override;

  void ShowDebugger() { service->ShowDebugger(); }
  void ClearState() { views->DeleteAll(); }  // as if no advert had been watched today

 private:
  Task<> InitializeAsync();
  Task<bool> TryToInitializeAsync();
  void Load(const PlacementConfiguration& placement) const;
  Task<> LoadAgainAsync(PlacementConfiguration placement);
  void OnNotice(const AdNotice& notice, const PlacementConfiguration& placement);
  void Answer(const std::string& placementId, bool hasWatched);
  void Close(const PlacementConfiguration& placement);
  AdViewCountStats& TodaysViews() const;
  void CountView(const std::string& placementId) const;

  Needs<IAdService> service;
  Needs<PlacementsConfiguration> placements;
  Needs<AdConfigProvider> config;
  Needs<IAdsAvailabilityProvider> availability;
  Needs<AdViewCountStatsRepository> views;
  Needs<LocalPlayerProvider> players;
  Needs<IDateTimeProvider> clock;
  Needs<News> news;
  bool initialized = false;
  bool isGdprRegion = true;             // until it is known
  std::map<std::string, int> failures;  // to load, in a row, by placement
  std::string watched;                  // the placement whose ShowRewardedAd still waits; empty: none does
  Source<bool> answer;
  Event<const std::string&> completed;
};

}  // namespace Talvero::Metagame::inline Ads
