#include "platform/trial-ads.h"

#include "engine/data/assets.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "platform/country.h"
#include "ui/ui-factory.h"

namespace Talvero::Platform {

constexpr double LoadingTime = 1, SoldOutTime = 60;  // seconds
constexpr float WatchingTime = 5;

// --- what the player sees

struct TrialFilm {
  bool pays;  // a reward, when it is watched to its end
};

class TrialAdvert final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {});
    last->changed.Add(*this, [this](bool on) { isLast = on; });
  }
  // Game time may stand still behind it.
  void Tick() override {
    if (IsWatched()) return;
    watched = std::min(watched + Time::UnscaledDelta(), WatchingTime);
    bar->fillAmount = watched / WatchingTime;
    left->text = fmt::format("{} in {:.0f}", film->pays ? "Reward" : "Over", std::ceil(WatchingTime - watched));
    if (IsWatched()) Hide();
  }
  bool IsWatched() const { return watched >= WatchingTime; }
  bool IsLast() const { return isLast; }

 private:
  Element<Image> bar{"Fill"};
  Element<Text> left{"Left"};
  Element<Toggle> last{"Last"};
  Needs<TrialFilm> film;
  Needs<DynamicResourceWidgets> purses;
  float watched = 0;
  bool isLast = false;
};
PRESENTER(TrialAdvert, "trial-advert")

// For developers. It is up to date as long as it is open.
class TrialAdvertOverview final : public Presenter, public ITickable {
 public:
  void Prepare() override { purses->AddRequest(*this, {}); }
  void Tick() override { lines->text = ads->Overview(); }

 private:
  Element<Text> lines{"Lines"};
  Needs<TrialAds> ads;
  Needs<DynamicResourceWidgets> purses;
};
PRESENTER(TrialAdvertOverview, "trial-advert-overview")

void TrialAds::ShowDebugger() {
  if (const Ref<UiRoot> root = Find<UiRoot>()) Ask<UiFactory>(*root)->CreateOverlay<TrialAdvertOverview>();
}

std::string TrialAds::Overview() const {
  std::string lines;
  for (const auto& [placement, state] : states)
    lines += fmt::format("{}{}: {}", lines.empty() ? "" : "\n", placement, state);
  return lines;
}

// --- what the game hears

// The countries whose laws want players to be asked.
static bool HasToBeAsked(std::string_view country) {
  constexpr std::string_view Countries =
      "AT BE BG CH CY CZ DE DK EE ES FI FR GB GR HR HU IE IS IT LI LT LU LV MT NL NO PL PT RO SE SI SK";
  return country.empty() || Countries.find(country) != std::string_view::npos;
}

Task<bool> TrialAds::InitializeAsync() { co_return HasToBeAsked(Country()); }

Task<> TrialAds::LoadAsync(std::string placementId, PlacementType type) {
  states[placementId] = "loading";
  co_await RealSeconds(LoadingTime);
  if (Time::UnscaledNow() < soldOutUntil) {
    states[placementId] = "none left for now";
    notified.Raise({.What = AdEvent::LoadFailed, .PlacementId = placementId, .Error = "none left for now"});
    co_return;
  }
  loaded[placementId] = type;
  states[placementId] = "ready";
  notified.Raise({.What = AdEvent::Loaded, .PlacementId = placementId, .Network = "trial"});
}

Task<> TrialAds::ShowAsync(std::string placementId) {
  co_await NextFrame();
  const Ref<UiRoot> root = Find<UiRoot>();
  const auto film = loaded.extract(placementId);
  if (!root || !film) {
    notified.Raise({.What = AdEvent::DisplayFailed, .PlacementId = placementId, .Error = "nothing can be shown"});
    co_return;
  }
  states[placementId] = "seen";
  const bool pays = film.mapped() == PlacementType::Rewarded;
  const auto advert = Ask<UiFactory>(*root)->CreateOverlay<TrialAdvert>(TrialFilm{pays});
  notified.Raise({.What = AdEvent::Displayed, .PlacementId = placementId, .Network = "trial"});
  const Task<> closing = advert->WaitForCloseAsync();
  co_await Until([closing] { return closing.IsDone(); });  // also when its scene is gone
  if (advert->IsLast()) soldOutUntil = Time::UnscaledNow() + SoldOutTime;
  if (pays && advert->IsWatched())
    notified.Raise({.What = AdEvent::RewardReceived, .PlacementId = placementId, .Network = "trial"});
  notified.Raise({.What = AdEvent::Hidden, .PlacementId = placementId, .Network = "trial"});
}

// --- banners

void TrialAds::CreateBanner(std::string placementId, Color background) {
  banners[placementId] = {background};
  states[placementId] = "ready";
}

void TrialAds::SetBannerVisible(std::string placementId, bool visible) {
  const auto banner = banners.find(placementId);
  if (banner == banners.end()) return;
  banner->second.isWanted = visible;
  states[placementId] = visible ? "seen" : "ready";
}

// They stay when another scene begins.
void TrialAds::Tick() {
  for (auto& [placement, banner] : banners) {
    if (banner.isWanted == static_cast<bool>(banner.onScreen)) continue;
    if (!banner.isWanted) {
      Destroy(*banner.onScreen);
    } else if (const Ref<UiRoot> root = Find<UiRoot>()) {
      banner.onScreen = &Clone(Assets::NeedTemplate("trial-banner"), &*root->Canvas->object);
      banner.onScreen->Get<Image>()->color = banner.background;
    }
  }
}

}  // namespace Talvero::Platform
