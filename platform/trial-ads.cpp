#include "platform/trial-ads.h"

#include "engine/scene-scope.h"
#include "engine/time.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/ui-factory.h"

namespace Talvero::Platform {

using Metagame::AdEvent;

constexpr double LoadingTime = 1, SoldOutTime = 60;  // seconds
constexpr float WatchingTime = 5;

// --- what the player sees

class TrialAdvert final : public UI::Presenter, public ITickable {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {});
    last->changed.Add(*this, [this](bool on) { isLast = on; });
  }
  // Game time may stand still behind it.
  void Tick() override {
    if (IsWatched()) return;
    watched += Time::UnscaledDelta();
    bar->fillAmount = watched / WatchingTime;
    left->text = fmt::format("Reward in {:.0f}", std::ceil(WatchingTime - watched));
    if (IsWatched()) Hide();
  }
  bool IsWatched() const { return watched >= WatchingTime; }
  bool IsLast() const { return isLast; }

 private:
  UI::Element<Image> bar{"Fill"};
  UI::Element<Text> left{"Left"};
  UI::Element<Toggle> last{"Last"};
  Needs<Metagame::Commons::DynamicResourceWidgets> purses;
  float watched = 0;
  bool isLast = false;
};
PRESENTER(TrialAdvert, "trial-advert")

// --- what the game hears

Task<bool> TrialAds::InitializeAsync() {
  co_await RealSeconds(0.1);
  co_return false;
}

Task<> TrialAds::LoadAsync(std::string placementId) {
  co_await RealSeconds(LoadingTime);
  if (Time::UnscaledNow() < soldOutUntil) {
    notified.Raise({.What = AdEvent::LoadFailed, .PlacementId = placementId, .Error = "none left for now"});
    co_return;
  }
  loaded.push_back(placementId);
  notified.Raise({.What = AdEvent::Loaded, .PlacementId = placementId, .Network = "trial"});
}

bool TrialAds::IsRewardedAdReady(std::string_view placementId) const {
  return std::find(loaded.begin(), loaded.end(), placementId) != loaded.end();
}

Task<> TrialAds::ShowAsync(std::string placementId) {
  co_await NextFrame();
  const Ref<UI::UiRoot> root = Find<UI::UiRoot>();
  const auto place = std::find(loaded.begin(), loaded.end(), placementId);
  if (!root || place == loaded.end()) {
    notified.Raise({.What = AdEvent::DisplayFailed, .PlacementId = placementId, .Error = "nothing can be shown"});
    co_return;
  }
  loaded.erase(place);
  const auto advert = Ask<UI::UiFactory>(*root)->CreateOverlay<TrialAdvert>();
  notified.Raise({.What = AdEvent::Displayed, .PlacementId = placementId, .Network = "trial"});
  const Task<> closing = advert->WaitForCloseAsync();
  co_await Until([closing] { return closing.IsDone(); });  // also when its scene is gone
  if (advert->IsLast()) soldOutUntil = Time::UnscaledNow() + SoldOutTime;
  if (advert->IsWatched())
    notified.Raise({.What = AdEvent::RewardReceived, .PlacementId = placementId, .Network = "trial"});
  notified.Raise({.What = AdEvent::Hidden, .PlacementId = placementId, .Network = "trial"});
}

}  // namespace Talvero::Platform
