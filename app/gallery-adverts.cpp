// The gallery's page of adverts that bring no reward. The menu offers one that does.
#include "metagame/Runtime/Ads/ad-mediation.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel {

class AdvertsPage final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    film->clicked.Add(*this, [this] { ads->ShowInterstitialAd("between_runs"); });
    // The string that comes with the event is not looked at, so each interstitial that completes
    // raises the number.
    ads->OnInterstitialAdCompleted().Add(*this, [this](const std::string&) { seen->text = std::to_string(++count); });
    show->clicked.Add(*this, [this] { ads->ShowBannerAd("screen_edge"); });
    hide->clicked.Add(*this, [this] { ads->HideBanners(); });
    overview->clicked.Add(*this, [this] { client->ShowDebugger(); });
  }
  // Asked at every tick, since readiness can change while the page is open. The name must match
  // the one that the click passes on, or the button would answer for another placement.
  void Tick() override { film->interactable = ads->IsInterstitialAdReady("between_runs"); }

 private:
  Element<Button> film{"Film"}, show{"Show"}, hide{"Hide"}, overview{"Overview"};
  Element<Text> seen{"Seen"};
  Needs<IAds> ads;
  Needs<AdMediationClient> client;
  int count = 0;
};
PRESENTER(AdvertsPage)

}  // namespace Talvero::Ottrel
