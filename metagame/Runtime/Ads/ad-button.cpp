// A button that offers something for watching an advert. Its template names the place: "AdPlacement".
#include "metagame/Runtime/Ads/ad-button.h"

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/data/describe.h"
#include "metagame/Runtime/Ads/ad-config.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "ui/presenter.h"

namespace Talvero::Metagame::inline Ads {

class AdPlacement : public Component {
 public:
  AdPlacementName placementId;
  DESCRIBE(AdPlacement, (Component), placementId)
};

class AdButtonPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    const ResourceReward* offered = config->Get()->RewardOf(placementId);
    if (offered && CanBeGiven(*offered)) {
      reward = *offered;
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
  // The makers' settings may speak of what only a later version of the game has.
  bool CanBeGiven(const ResourceReward& gift) const {
    const Resource* resource = resources->Get(gift.ResourceId);
    return resource && resource->Type != ResourceType::TransientResource && gift.Amount > 0;
  }
  bool IsOffered() const {
    return !watching && reward && ads->IsRewardedAdReady(placementId) &&
           !HasReachedCap(config->Get()->levelAdViewCaps, placementId, views->GetViews(placementId));
  }
  void Refresh() {
    sinceShown = 0;
    if (view) view->object->SetActive(IsOffered());
  }

  Task<> WatchAdClicked() {
    if (!IsOffered()) co_return;
    watching = true;
    const bool isPaid = co_await ads->ShowRewardedAd(placementId);
    watching = false;
    if (isPaid) Give();
    Refresh();
  }

  // The reward is the player's before it flies to its purse.
  Task<> Give() {
    views->IncrementView(placementId);
    const auto receipt = balances->Update(reward->ResourceId, reward->Amount, {.needsConfirmation = true});
    handler->OnAdWatched().Raise(receipt);
    if (view) co_await emissions->EmitAsync(receipt, *icon->object);
    pendingReceipts->Confirm(receipt);
  }

  const std::string placementId = Element<AdPlacement>()->placementId;
  Element<Button> button;
  Element<Image> icon{"Reward"};
  Element<Text> amount{"Label"};
  Needs<AdConfigProvider> config;
  Needs<IAds> ads;
  Needs<AdViewCounter> views;
  Needs<AdButtonHandler> handler;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<PlayerResourceHandler> balances;
  Needs<PendingReceipts> pendingReceipts;
  Needs<ResourceIconLoader> icons;
  Needs<RewardEmissions> emissions;
  std::optional<ResourceReward> reward;  // as the player has seen it, whatever the settings say by now
  bool watching = false;
  float sinceShown = 0;
};
PRESENTER(AdButtonPresenter, "ad-button")

REGISTER(AdPlacement)

}  // namespace Talvero::Metagame::inline Ads
