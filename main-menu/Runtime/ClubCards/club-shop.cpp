// The club: its cards beside each other. Each shows its price, today's gems, or the check once they are taken.
#include "commons/Runtime/Utilities/duration-texts.h"
#include "main-menu/Runtime/ClubCards/club-cards.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Shop/checkout.h"

namespace Talvero::Ottrel::MainMenu {

// --- a card

class ClaimDailyGemsButtonPresenter final : public Presenter {
 public:
  void Prepare() override {
    button->clicked.Add(*this, [this] {
      gems->Claim(card->id, view->object->Position());
      Claimed.Raise();
    });
  }
  Event<> Claimed;

 private:
  Element<Button> button;
  Needs<ClubCardConfig> card;
  Needs<DailyGemsController> gems;
};
PRESENTER(ClaimDailyGemsButtonPresenter)

class ClubCardsShopItemPresenter final : public Presenter, public ITimerListener {
 public:
  void Prepare() override {
    daily->text = std::to_string(card->dailyGems);
    for (const std::string& benefit : Benefits()) AddBenefit(benefit);
    claim->Claimed.Add(*this, [this] { Refresh(); });
    buy->clicked.Add(*this, [this] { BuyClicked.Raise(card->id); });
    timer->RegisterListener(*this, std::chrono::seconds(1));
    if (item.Cost) {
      CreateCostDisplay(*ui, *priceParent, {card->id, item.Cost}, CostDisplaySize::Large);
      priceParent->Child("Limit")->SetActive(false);  // a player who has the card can't buy it again anyway
    }
    Refresh();
  }
  // A membership may end while its card is shown, and a new day begin.
  void OnTimerTick() override { Refresh(); }

  void Refresh() {
    const DailyGemsClaimStatus now = status->GetClaimStatus(card->id);
    claim->view->object->SetActive(now == DailyGemsClaimStatus::Claimable);
    claimed->SetActive(now == DailyGemsClaimStatus::Claimed);
    buy->object->SetActive(now == DailyGemsClaimStatus::NotClaimable);
    untilNext->text = FormattedTimeHms(status->GetRemainingTime(card->id));
    const auto expiry = status->TryGetExpiry(card->id);
    lasts->SetActive(expiry.has_value());
    if (expiry) left->text = FormattedTime(*expiry - clock->UtcNow(), false);
  }

  Event<const std::string&> BuyClicked;

 private:
  std::vector<std::string> Benefits() const {
    std::vector<std::string> benefits = card->effectDescriptions;
    for (const ResourceReward& reward : item.ResourceRewards)
      if (reward.ResourceId == resources->gemsResourceId)
        benefits.push_back(fmt::format("{} gems at once", reward.Amount));
    return benefits;
  }
  void AddBenefit(const std::string& benefit) {
    Clone(Assets::NeedTemplate("club-benefit"), &*benefits).Child("Text")->Get<Text>()->text = benefit;
  }

  Element<Text> daily{"Daily/Amount"}, left{"Lasts/Time"}, untilNext{"Claimed/Next"};
  Element<SceneObject> benefits{"Benefits"}, lasts{"Lasts"}, claimed{"Claimed"};
  Element<SceneObject> priceParent{"Buy/Price"};
  Element<Button> buy{"Buy"};
  Needs<ClaimDailyGemsButtonPresenter> claim;
  Needs<ClubCardConfig> card;
  Needs<ShopItemCollection> items;
  Needs<ClubCardsStatusProvider> status;
  Needs<ResourceSettings> resources;
  Needs<IDateTimeProvider> clock;
  Needs<TimerService> timer;
  Needs<UiFactory> ui;
  const ShopItemConfig& item = items->Get(card->id);
};
PRESENTER(ClubCardsShopItemPresenter, "club-offer")

// --- all of them

class ClubCardsShopPresenter final : public Presenter {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {resources->gemsResourceId});
    ShowCards();
    if (!store->IsInitialized()) ShowAllOnceStoreAnswers();
  }

 private:
  // What the device's store doesn't sell isn't shown. What was bought there pays, whether the store answers or not.
  void ShowCards() {
    DestroyChildren(*body);
    cards.clear();
    for (const ClubCardConfig& card : settings->cards) {
      const bool isOwned = status->GetClaimStatus(card.id) != DailyGemsClaimStatus::NotClaimable;
      if (!isOwned && !store->Sells(items->Get(card.id))) continue;
      cards.push_back(ui->CreateFromAddress<ClubCardsShopItemPresenter>(card.shopItemAddress.address, &*body, card));
      cards.back()->BuyClicked.Add(*this, [this](const std::string& id) { Buy(id); });
    }
  }
  void Refresh() {
    for (const auto& card : cards) card->Refresh();
  }

  Task<> Buy(std::string cardId) {
    if (checkout->IsBusy()) co_return;
    co_await checkout->BuyAsync({.ShopItemId = cardId, .Shop = ShopType::ClubCardShop});
    if (view) Refresh();
  }

  Task<> ShowAllOnceStoreAnswers() {
    co_await Until([this] { return !view || store->IsInitialized(); });
    if (view) ShowCards();
  }

  Element<SceneObject> body{"Body"};
  std::vector<std::shared_ptr<ClubCardsShopItemPresenter>> cards;
  Needs<ClubCardSettings> settings;
  Needs<ClubCardsStatusProvider> status;
  Needs<ShopItemCollection> items;
  Needs<InAppController> store;
  Needs<Checkout> checkout;
  Needs<DynamicResourceWidgets> purses;
  Needs<ResourceSettings> resources;
  Needs<UiFactory> ui;
};
PRESENTER(ClubCardsShopPresenter, "club-shop", ScreenPresented{"club"})

// --- the way there

// Tells how many gems wait, or for how long there are none.
class ClubCardsShopButtonPresenter final : public PipButton, public ITimerListener {
 public:
  void Prepare() override {
    button->clicked.Add(*this, [this] {
      if (visit.IsDone()) visit = Open();
    });
    timer->RegisterListener(*this, std::chrono::seconds(1));
    PipButton::Prepare();
    OnTimerTick();
  }
  void OnTimerTick() override {
    const int gems = IsOpen() ? status->GetGemsToClaim() : 0;
    const std::string time = FormattedTime(days->TimeUntilNextReset(), false);
    label->text = gems > 0 ? fmt::format("+{}", gems) : time.substr(0, time.find(' '));
    gem->SetActive(gems > 0);
    plate->color = gems > 0 ? toTake : toOpen;
    RefreshPip();
  }
  bool IsPipActive() const override { return IsOpen() && status->GetGemsToClaim() > 0; }

 private:
  static constexpr Color toTake{1, 0.71f, 0.18f, 1}, toOpen{0.25f, 0.71f, 1, 1};

  bool IsOpen() const { return features->GetState(ClubCardsConstants::FeatureKey).state == GameFeatureState::Unlocked; }
  Task<> Open() {
    co_await ui->CreateOverlay<ClubCardsShopPresenter>()->WaitForCloseAsync();
    OnTimerTick();
  }

  Element<Button> button;
  Element<Image> plate;
  Element<Text> label{"Label"};
  Element<SceneObject> gem{"Reward"};
  Needs<GameFeatureController> features;
  Needs<ClubCardsStatusProvider> status;
  Needs<DailyTimerService> days;
  Needs<UiFactory> ui;
  Needs<TimerService> timer;
  Task<> visit;
};
PRESENTER(ClubCardsShopButtonPresenter)

}  // namespace Talvero::Ottrel::MainMenu
