#include "gameplay/Runtime/Rooms/revive-offer.h"

#include <set>

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::Gameplay {

// What a run may still buy. Each life costs more than the one before.
class ReviveDeals final : public virtual Service {
 public:
  std::vector<CostInstance> Costs() const {
    const ReviveConfiguration& rules = world->reviveConfiguration;
    const ReviveHistory& history = run->HealthContext.ReviveHistory;
    if (history.TotalRevivesUsed() >= rules.reviveCap) return {};
    const auto& ids = settings->purchaseReviveDealIds;
    auto costs = deals->GetDealCosts({ids.begin(), ids.end()}, history.TotalRevivesUsed());
    const bool allowsAds = !rules.blockAdRevive && history.AdRevivesUsed == 0;
    std::erase_if(costs, [&](const CostInstance& price) {
      const auto ad = std::dynamic_pointer_cast<const AdCost>(price.Cost);
      return ad && !(allowsAds && ads->IsRewardedAdReady(ad->AdPlacementId));
    });
    return costs;
  }

  Task<DealPurchaseResult> Buy(CostInstance price) {
    const int before = run->HealthContext.ReviveHistory.TotalRevivesUsed();
    const auto result = co_await deals->Purchase(price.InstanceId, PurchaseSource::GameplayLoss, before);
    if (result != DealPurchaseResult::Purchased) co_return result;
    Give(*run, *price.Cost);
    // The run itself is stored only when the room is won. If the game ends before that, the room begins anew, so the
    // stored run must have the new life as well.
    if (const auto stored = run->IsRecordable() ? runs->GetStored() : nullptr) {
      Give(*stored, *price.Cost);
      runs->CreateOrUpdate(stored);
    }
    news->Tell(ReviveGained{});
    co_return result;
  }

 private:
  void Give(ActiveRun& to, const Cost& price) const {
    const ReviveConfiguration& rules = world->reviveConfiguration;
    to.HealthContext.PendingRevives.push_back({rules.reviveHealthPercentage, rules.reviveShieldAmount});
    ReviveHistory& history = to.HealthContext.ReviveHistory;
    ++(dynamic_cast<const AdCost*>(&price) ? history.AdRevivesUsed : history.PremiumRevivesUsed);
  }

  Needs<DealPurchasingService> deals;
  Needs<IAds> ads;
  Needs<News> news;
  Needs<ActiveRun> run;
  Needs<IActiveRunRepository> runs;
  Needs<WorldConfiguration> world;
  Needs<GameplaySettings> settings;
};

struct PurchaseReviveContext {
  bool HasCountDown = false;
  bool ShowsRewards = false;  // what an event's run is played for
};

// Decides true once a life is bought.
class PurchaseRevivePopupPresenter final : public DecisionPresenter<bool> {
 public:
  void Prepare() override {
    close->clicked.Add(*this, [this] { GiveUp(); });
    AddPrices();
    gain->text =
        fmt::format("+{}", HealthFromRevive(run->HealthContext, world->reviveConfiguration.reviveHealthPercentage));
    clock->SetActive(context->HasCountDown);
    if (context->HasCountDown) CountDown();
    rewards->SetActive(context->ShowsRewards && !events.empty());
    if (!rewards->ActiveSelf()) return;
    offer->text = "Play on, and this can still be yours!";
    const Events::EventRewards& event = events.front()->Rewards;
    previews->Create(event.ResourceRewards, event.GachaRewards, {.ShowPrefix = true, .ShowAmounts = true}, *rewards);
  }

 private:
  void AddPrices() {
    std::set<std::string> currencies;
    for (const CostInstance& price : deals->Costs()) {
      ui->Create<CostButtonPresenter>(&*prices, price)->OnButtonClicked.Add(*this, [this](const CostInstance& price) {
        Buy(price);
      });
      if (const auto currency = std::dynamic_pointer_cast<const CurrencyCost>(price.Cost))
        currencies.insert(currency->ResourceId);
    }
    purses->AddRequest(*this, {currencies.begin(), currencies.end()});
    balances->PlayerResourceUpdated.Add(*this, [this, currencies](const PlayerResourceUpdate& update) {
      if (update.Delta > 0 && currencies.contains(update.ResourceId)) EndCountDown();
    });
  }

  // One purchase at a time: while it runs, only its result counts.
  Task<> Buy(CostInstance price) {
    if (std::exchange(buys, true)) co_return;
    try {
      const DealPurchaseResult result = co_await deals->Buy(price);
      if (result != DealPurchaseResult::InsufficientFunds) {
        Decide(result == DealPurchaseResult::Purchased);
        co_return;
      }
      if (co_await Help(price)) EndCountDown();
    } catch (...) {
      Log::Caught("buying another life");
    }
    buys = false;
  }

  Task<bool> Help(CostInstance price) const {
    const auto currency = std::dynamic_pointer_cast<const CurrencyCost>(price.Cost);
    co_return currency&& co_await mitigator->MitigateInsufficientFundsAsync(currency->ResourceId, currency->Amount,
                                                                            PurchaseSource::GameplayLoss);
  }

  void GiveUp() {
    if (!buys) Decide(false);
  }

  Task<> CountDown() {
    for (int left = settings->reviveCountDown; left >= 0; --left) {
      countDown->text = std::to_string(left);
      countDown->object->Get<Animator>()->Play("ScaleIn");
      feedback->PlayFeedback("count_down");
      co_await RealSeconds(1);
      co_await Until([this] { return !view || (!buys && IsOnTop()); });
      if (!view || !context->HasCountDown) co_return;
    }
    GiveUp();
  }

  // A player who has just got more money is no longer hurried.
  void EndCountDown() {
    context->HasCountDown = false;
    if (view) clock->SetActive(false);
  }

  // Otherwise the player is in the shop: a purse leads there, too.
  bool IsOnTop() const { return root->TopOverlay() == &*view->object; }

  Element<Button> close{"Close"};
  Element<Text> offer{"Offer"}, gain{"Gain"}, countDown{"CountDown"};
  Element<SceneObject> clock{"Clock"}, prices{"Prices"}, rewards{"Rewards"};
  Needs<PurchaseReviveContext> context;
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<ReviveDeals> deals;
  Needs<GameplaySettings> settings;
  Needs<IFeedbackController> feedback;
  Needs<DynamicResourceWidgets> purses;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<UiFactory> ui;
  NeedsAll<GameplayEventRewards> events;  // of the event that is played, or none
  Needs<InsufficientFundsMitigator> mitigator;
  Needs<PlayerResourceHandler> balances;
  NeedsRef<UiRoot> root;
  bool buys = false;
};
PRESENTER(PurchaseRevivePopupPresenter, "revive-popup", PopupOpened{"revive"})

int HealthFromRevive(const HealthContext& health, float fraction) {
  return std::clamp(RoundToInt(fraction * static_cast<float>(health.MaxHealth)), 1, std::max(health.MaxHealth, 1));
}

bool ReviveOffer::HoldsLoss() {
  if (!open) {
    if (deals->Costs().empty()) return false;
    open = true;
    Ask();
  }
  return !decided;
}

// Where more than a run is at stake, the player is asked twice.
Task<> ReviveOffer::Ask() {
  music->SetSoft(true);
  try {
    const auto offer = [this](PurchaseReviveContext context) {
      return ui->CreateOverlay<PurchaseRevivePopupPresenter>(context);
    };
    if (run->RunType == RunType::Main)
      co_await offer({.HasCountDown = true})->WaitForDecision();
    else if (!co_await offer({})->WaitForChoice())
      co_await offer({.ShowsRewards = true})->WaitForDecision();
  } catch (...) {
    Log::Caught("the offer of another life");
  }
  music->SetSoft(false);
  decided = true;
}

ROOM_SERVICES(ReviveOffer, ReviveDeals)

}  // namespace Talvero::Ottrel::Gameplay
