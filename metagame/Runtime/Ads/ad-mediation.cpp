#include "metagame/Runtime/Ads/ad-mediation.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/purchase-history.h"
#include "engine/log.h"
#include "metagame/Runtime/Ads/remove-ads.h"

namespace Talvero::Metagame::inline Ads {

// --- for whom, and how often

class AdsAvailabilityProvider final : public virtual Service, public IAdsAvailabilityProvider {
 public:
  bool SkipAds() const override {
    const auto current = config->Get();
    if (purchases->HasPlayerPurchased(current->PurchaseDisableAdsProductId)) return true;
    const auto& owned = current->DisableAdsResourceIds;
    return std::ranges::any_of(owned, [&](auto& id) { return balances->GetPlayerResource(id) != nullptr; });
  }

 private:
  Needs<AdConfigProvider> config;
  Needs<InAppPurchaseHistoryProvider> purchases;
  Needs<PlayerResourceHandler> balances;
};

AdViewCountStats& AdMediationClient::TodaysViews() const {
  auto stats = views->Get(players->LocalPlayerId());
  if (stats && CalendarDay(stats->CreationDate) == CalendarDay(clock->UtcNow())) return *stats;
  stats = std::make_shared<AdViewCountStats>();
  stats->Id = players->LocalPlayerId();
  stats->CreationDate = clock->UtcNow();
  return *views->Update(stats);
}

void AdMediationClient::CountView(const std::string& placementId) const {
  ++TodaysViews().AdUnitViewCounts[placementId];
  views->PersistChanges();
}

// --- loading

void AdMediationClient::Initialize() {
  service->Notified().Add(*this, [this](const AdNotice& notice) {
    if (const PlacementConfiguration* placement = placements->Find(notice.PlacementId)) OnNotice(notice, *placement);
  });
  InitializeAsync();
}

Task<> AdMediationClient::InitializeAsync() {
  while (!co_await TryToInitializeAsync()) co_await RealSeconds(60);
  initialized = true;
  for (const PlacementConfiguration& placement : placements->placements)
    if (placement.active) Load(placement);
}

Task<bool> AdMediationClient::TryToInitializeAsync() {
  try {
    isGdprRegion = co_await service->InitializeAsync();
    co_return true;
  } catch (const std::exception& problem) {
    Log::Warning("There are no adverts yet: {}", problem.what());
    co_return false;
  }
}

void AdMediationClient::Load(const PlacementConfiguration& placement) const {
  if (placement.adType == PlacementType::Banner)
    service->CreateBanner(placement.placementId, placements->bannerBackgroundColor);
  else
    service->LoadAd(placement.placementId, placement.adType);
}

// Waits for 2, 4, 8, 16 and 32 seconds, and then for a minute each time: the player may be offline. Banners look for
// another advert by themselves.
Task<> AdMediationClient::LoadAgainAsync(PlacementConfiguration placement) {
  if (placement.adType == PlacementType::Banner) co_return;
  const int attempt = ++failures[placement.placementId];
  co_await Seconds(attempt > 5 ? 60 : std::exp2f(attempt));
  Load(placement);
}

// --- watching

bool AdMediationClient::IsRewardedAdReady(std::string_view placementId) const {
  const auto& counts = TodaysViews().AdUnitViewCounts;
  const auto today = counts.find(std::string(placementId));
  if (HasReachedCap(config->Get()->dailyAdViewCaps, placementId, today == counts.end() ? 0 : today->second))
    return false;
  return availability->SkipAds() || service->IsAdReady(placementId);
}

Task<bool> AdMediationClient::ShowRewardedAd(std::string placementId) {
  if (!watched.empty() || !IsRewardedAdReady(placementId)) co_return false;
  if (availability->SkipAds()) {
    CountView(placementId);
    co_return true;
  }
  watched = placementId;
  const Source<bool> waiting = answer = Source<bool>(*this);
  service->ShowAd(placementId);
  co_return co_await waiting;
}

void AdMediationClient::ShowInterstitialAd(std::string placementId) {
  if (IsInterstitialAdReady(placementId) && !availability->SkipAds()) service->ShowAd(std::move(placementId));
}

void AdMediationClient::ShowBannerAd(std::string placementId) {
  if (!availability->SkipAds()) service->SetBannerVisible(std::move(placementId), true);
}

void AdMediationClient::HideBanners() {
  for (const PlacementConfiguration& placement : placements->placements)
    if (placement.active && placement.adType == PlacementType::Banner) HideBannerAd(placement.placementId);
}

// --- what the adverts tell

void AdMediationClient::OnNotice(const AdNotice& notice, const PlacementConfiguration& placement) {
  const std::string& id = placement.placementId;
  news->Tell(AdNews{notice, placement.adType});
  switch (notice.What) {
    case AdEvent::Loaded:
      failures.erase(id);
      break;
    case AdEvent::LoadFailed:
      Log::Warning("There is no advert for {}: {}", id, notice.Error);
      LoadAgainAsync(placement);
      break;
    case AdEvent::DisplayFailed:
      Log::Warning("The advert for {} can't be shown: {}", id, notice.Error);
      return Close(placement);
    case AdEvent::RewardReceived:
      if (id == watched) CountView(id);  // otherwise it is told twice
      return Answer(id, true);
    case AdEvent::Hidden:
      return Close(placement);
    case AdEvent::Displayed:
    case AdEvent::Clicked:
    case AdEvent::RevenuePaid:
      break;
  }
}

void AdMediationClient::Answer(const std::string& placementId, bool hasWatched) {
  if (placementId != watched) return;
  watched.clear();  // first: the flow that waits may ask for the next advert at once
  answer.Complete(hasWatched);
}

void AdMediationClient::Close(const PlacementConfiguration& placement) {
  Load(placement);
  Answer(placement.placementId, false);
  if (placement.adType == PlacementType::Interstitial) completed.Raise(placement.placementId);
}

void AdBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<AdViewCountStatsRepository>(builder);
  builder.Register<AdConfigProvider>();
  builder.Register<AdsAvailabilityProvider>();
  builder.Register<AdMediationClient>();
  builder.Register<DisableAdsPurchaseProcessor>();
}

REGISTER(AdViewCountStats)

}  // namespace Talvero::Metagame::inline Ads
