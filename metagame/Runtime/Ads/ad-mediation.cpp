#include "metagame/Runtime/Ads/ad-mediation.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/purchase-history.h"
#include "engine/log.h"
#include "metagame/Runtime/Ads/remove-ads.h"

namespace Talvero::Metagame::inline Ads {

using namespace Talvero::Commons;

// --- how often, and for whom

const ResourceReward* AdConfig::RewardOf(std::string_view placementId) const {
  for (const AdPlacementRewards& placement : adPlacementRewards)
    if (placement.adPlacementId == placementId && !placement.rewards.empty()) return &placement.rewards.front();
  return nullptr;
}

bool HasReachedCap(const std::vector<AdPlacementViewCap>& caps, std::string_view placementId, int views) {
  const auto cap = std::find_if(caps.begin(), caps.end(), [&](auto& one) { return one.adPlacementId == placementId; });
  return cap != caps.end() && views >= cap->viewCap;
}

class AdsAvailabilityProvider final : public virtual Service, public IAdsAvailabilityProvider {
 public:
  bool SkipAds() const override {
    const auto current = config->Get();
    if (purchases->HasPlayerPurchased(current->PurchaseDisableAdsProductId)) return true;
    const auto& owned = current->DisableAdsResourceIds;
    return std::any_of(owned.begin(), owned.end(),
                       [&](auto& id) { return balances->GetPlayerResource(id) != nullptr; });
  }

 private:
  Needs<AdConfigProvider> config;
  Needs<InAppPurchaseHistoryProvider> purchases;
  Needs<IPlayerResourceHandler> balances;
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
  service->Notified().Add(*this, [this](const AdNotice& notice) { OnNotice(notice); });
  InitializeAsync();
}

Task<> AdMediationClient::InitializeAsync() {
  isGdprRegion = co_await service->InitializeAsync();
  initialized = true;
  for (const std::string& placement : config->Get()->placements) service->LoadRewardedAd(placement);
}

// Waits for 2, 4, 8, 16 and 32 seconds, then gives up.
Task<> AdMediationClient::LoadAgainAsync(std::string placementId) {
  const int attempt = ++failures[placementId];
  if (attempt > 5) co_return;
  co_await Seconds(std::exp2f(attempt));
  service->LoadRewardedAd(placementId);
}

// --- watching

bool AdMediationClient::IsRewardedAdReady(std::string_view placementId) const {
  const auto& counts = TodaysViews().AdUnitViewCounts;
  const auto today = counts.find(std::string(placementId));
  if (HasReachedCap(config->Get()->dailyAdViewCaps, placementId, today == counts.end() ? 0 : today->second))
    return false;
  return availability->SkipAds() || service->IsRewardedAdReady(placementId);
}

Task<bool> AdMediationClient::ShowRewardedAd(std::string placementId) {
  if (!watched.empty() || !IsRewardedAdReady(placementId)) co_return false;
  if (availability->SkipAds()) {
    CountView(placementId);
    co_return true;
  }
  watched = placementId;
  const Source<bool> waiting = answer = Source<bool>(*this);
  service->ShowRewardedAd(placementId);
  co_return co_await waiting;
}

void AdMediationClient::OnNotice(const AdNotice& notice) {
  const std::string& placement = notice.PlacementId;
  switch (notice.What) {
    case AdEvent::Loaded:
      failures.erase(placement);
      return analytics->SendAdLoadedEvent(placement, notice.Network);
    case AdEvent::LoadFailed:
      Log::Warning("There is no advert for {}: {}", placement, notice.Error);
      LoadAgainAsync(placement);
      return analytics->SendAdLoadedFailedEvent(placement, notice.Error);
    case AdEvent::Displayed:
      return analytics->SendAdDisplayedEvent(placement, notice.Network);
    case AdEvent::DisplayFailed:
      Log::Warning("The advert for {} can't be shown: {}", placement, notice.Error);
      analytics->SendAdLoadedFailedEvent(placement, notice.Error);
      return Close(placement);
    case AdEvent::Clicked:
      return analytics->SendAdClickedEvent(placement, notice.Network);
    case AdEvent::RewardReceived:
      analytics->SendAdRewardReceivedEvent(placement, notice.Network);
      if (placement == watched) CountView(placement);  // otherwise it is told twice
      return Answer(placement, true);
    case AdEvent::Hidden:
      return Close(placement);
    case AdEvent::RevenuePaid:
      return analytics->SendAdPaidEvent(placement, notice.Network, notice.Revenue, "REWARDED");
  }
}

void AdMediationClient::Answer(const std::string& placementId, bool hasWatched) {
  if (placementId != watched) return;
  watched.clear();  // whoever waits may ask for the next one at once
  answer.Complete(hasWatched);
}

void AdMediationClient::Close(const std::string& placementId) {
  service->LoadRewardedAd(placementId);
  Answer(placementId, false);
}

void AdBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<AdViewCountStatsRepository>(builder);
  builder.Register<AdConfigProvider>();
  builder.Register<AdsAvailabilityProvider>();
  builder.Register<AdMediationClient>();
  builder.Register<DisableAdsPurchaseProcessor>();
}

REGISTER(AdPlacementRewards)
REGISTER(AdPlacementViewCap)
REGISTER(AdConfig)
REGISTER(AdViewCountStats)

}  // namespace Talvero::Metagame::inline Ads
