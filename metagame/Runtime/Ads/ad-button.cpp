// A button that offers something for watching an advert. Its template names the place: "AdPlacement".
#include "engine/describe.h"
#include "metagame/Runtime/Ads/ad-config.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Metagame::inline Ads {

using namespace Talvero::Commons;
using Talvero::UI::Element;

class AdPlacement : public Component {
 public:
  std::string placementId;
  DESCRIBE(AdPlacement, (Component), placementId)
};

class AdButtonPresenter final : public Talvero::UI::Presenter, public ITickable {
 public:
  void Prepare() override {
    if (const ResourceReward* reward = config->Get()->RewardOf(placement->placementId)) {
      icon->sprite = icons->LoadSprite(reward->ResourceId);
      amount->text = fmt::format("+{}", reward->Amount);
    }
    button->clicked.Add(*this, [this] { WatchAdClicked(); });
    Refresh();
  }
  void Tick() override {
    if ((sinceShown += Time::UnscaledDelta()) >= 1) Refresh();
  }

 private:
  bool IsOffered() const {
    const std::string& id = placement->placementId;
    return !watching && config->Get()->RewardOf(id) && !HasReachedCap(config->Get()->levelAdViewCaps, id, views) &&
           ads->IsRewardedAdReady(id);
  }
  void Refresh() {
    sinceShown = 0;
    view->object->SetActive(IsOffered());
  }

  Task<> WatchAdClicked() {
    if (!IsOffered()) co_return;
    watching = true;
    const bool isPaid = co_await ads->ShowRewardedAd(placement->placementId);
    watching = false;
    if (!isPaid) co_return;
    ++views;
    claimer->ClaimRewards({.ResourceRewards = {*config->Get()->RewardOf(placement->placementId)}, .Source = "ad"},
                          icon->object->Position());
    Refresh();
  }

  Element<AdPlacement> placement;
  Element<Button> button;
  Element<Image> icon{"Reward"};
  Element<Text> amount{"Label"};
  Needs<AdConfigProvider> config;
  Needs<IAds> ads;
  Needs<IResourceIconLoader> icons;
  Needs<Commons::RewardClaimer> claimer;
  int views = 0;  // since the scene began
  bool watching = false;
  float sinceShown = 0;
};
PRESENTER(AdButtonPresenter, "ad-button")

REGISTER(AdPlacement)

}  // namespace Talvero::Metagame::inline Ads
