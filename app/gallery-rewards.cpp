// The gallery's pages of what is won and bought: one of everything, how the player gets it and what it costs.
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "commons/Runtime/Rewards/reward-views.h"
#include "engine/data/describe.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"

namespace Talvero::Ottrel {

// Fills itself once, when it is created: for each reward it clones a template below its own object
// and lets the handler write the reward into the copy.
class RewardShelf : public Component {
 public:
  std::shared_ptr<RewardViewObjects> views;

  void OnCreated() override {
    const auto resources = Assets::Load<ConfigAssetResourceRepository>("resources");
    // A small scope without a parent, made only to build the handler with its resources. The
    // handler is used by reference below, so the scope must live until the last call to it.
    const auto scope = Scope::Build(nullptr, [&](Builder& builder) {
      builder.RegisterInstance(resources);
      builder.Register<RewardViewDisplayHandler>();
    });
    RewardViewDisplayHandler& handler = *scope->Get<RewardViewDisplayHandler>();
    int amount = 5;
    for (const Resource& resource : resources->resources) {
      // Gives each resource another amount, to show short and long numbers: 15, 45, 135 and so on,
      // each three times the last. The remainder keeps it below 9,999,991, so the multiplication
      // can't overflow an int. A resource that is not consumable shows 1 and leaves the amount as
      // it was.
      const int shown = resource.Type == ResourceType::NonConsumable ? 1 : amount = amount * 3 % 9'999'991;
      handler.Handle(Clone(*views->BasicResourceRewardView, object), ResourceReward(resource.Id, shown), {});
    }
    TimedReward energy;
    energy.AffectedResources = {"energy"};
    energy.DurationInSeconds = 3600;
    // Both views get the same reward, an hour of energy, so that they can be compared side by
    // side.
    for (const auto& view : {views->BasicTimedRewardView, views->FlowTimedRewardView})
      handler.Handle(Clone(*view, object), energy, {});
    GachaReward pulls;
    pulls.Pulls = 10;
    pulls.IconAddress = {"hero-key"};
    handler.Handle(Clone(*views->BasicGachaRewardView, object), pulls, {});
    handler.Handle(Clone(*views->FlowResourceRewardView, object), ResourceReward("gold", 50), {.ShowPrefix = false});
  }
  DESCRIBE(RewardShelf, (Component), views)
};
REGISTER(RewardShelf)

class ClaimingPage final : public Presenter {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {"energy", "gold", "gems"});
    claim->clicked.Add(*this, [this] { Claim(); });
    spend->clicked.Add(*this, [this] {
      // Spending is an Update with a negative change, one of each resource per click.
      for (const char* resource : {"gold", "energy"}) balances->Update(resource, -1);
    });
  }

 private:
  void Claim() {
    GachaReward bag;
    bag.TableId = "lucky_bag";
    bag.Pulls = 3;
    TimedReward energy;
    energy.AffectedResources = {"energy"};
    energy.DurationInSeconds = 10;
    // All kinds of rewards go into a single claim. Its result is not used, and Claim doesn't wait
    // for it.
    claimer->ClaimRewardsAsync({.ResourceRewards = {{"gold", 250}, {"gems", 5}},
                                .TimedRewards = {energy},
                                .GachaRewards = {bag},
                                .TapToClaim = true});
  }

  Element<Button> claim{"Claim"}, spend{"Spend"};
  Needs<RewardClaimer> claimer;
  Needs<DynamicResourceWidgets> purses;
  Needs<PlayerResourceHandler> balances;
};
PRESENTER(ClaimingPage)

// Every kind of price on a button, and small beside it. A tap pays it, or tells where to get what is missing.
class PricesPage final : public Presenter {
 public:
  void Prepare() override {
    const auto cheap = std::make_shared<CurrencyCost>(), dear = std::make_shared<CurrencyCost>();
    cheap->ResourceId = "gold";
    cheap->Amount = 5;
    dear->ResourceId = "hero_keys";
    // Whoever has fewer than 500 of these keys is led through the last part of Pay, to the
    // mitigator.
    dear->Amount = 500;
    dear->Limits = CostLimits{.TotalPurchaseLimit = 3};
    const auto money = std::make_shared<RealMoneyCost>();
    money->StoreProductId = "gems_handful";
    const auto film = std::make_shared<AdWatchCost>();
    film->AdPlacementId = "free_gems";
    const auto gift = std::make_shared<FreeCost>();
    // The second part of the limits allows one gift in 24 hours.
    gift->Limits = CostLimits{-1, TimedCostLimits{std::chrono::hours(24), 1}};
    int number = 0;
    // The order decides both the id and the column. Odd numbers go left (cheap, film, gift) and
    // even ones right (money, the exchange, dear). A price put in between would change the ids of
    // those after it.
    for (const std::shared_ptr<Cost>& cost : std::initializer_list<std::shared_ptr<Cost>>{
             cheap, money, film, std::make_shared<AdExchangeCost>(), gift, dear}) {
      cost->Id = fmt::format("gallery_{}", ++number);
      Add({"gallery", cost}, number % 2 ? *left : *right);
    }
  }

 private:
  void Add(const CostInstance& price, SceneObject& column) {
    const auto button = ui->Create<CostButtonPresenter>(&column, price);
    button->OnButtonClicked.Add(*this, [this](const CostInstance& price) { Pay(price); });
    CreateCostDisplay(*ui, *displays, price, CostDisplaySize::Small);
  }

  // The price is taken by value, because the event hands over a reference and the coroutine still
  // needs the price after its waits.
  Task<> Pay(CostInstance price) {
    const CostConsumeResult result = co_await costs->ConsumeAsync(price.Cost, price.InstanceId);
    // Called for every kind of cost and whatever the outcome was, so it has to stay above the
    // early return.
    store->SettlePayment(*price.Cost, price.InstanceId);
    // Success and every other outcome end here; only a lack of resources goes on.
    if (result.Outcome != CostConsumeOutcome::NotEnoughResources) co_return;
    // This cast checks nothing at run time. It relies on NotEnoughResources coming from a
    // CurrencyCost alone, so another cost that can end this way needs its own branch.
    const auto currency = std::static_pointer_cast<const CurrencyCost>(price.Cost);
    co_await mitigator->MitigateInsufficientFundsAsync(currency->ResourceId, currency->Amount, "gallery");
  }

  Element<SceneObject> left{"Left"}, right{"Right"}, displays{"Displays"};
  Needs<UiFactory> ui;
  Needs<CostController> costs;
  Needs<InsufficientFundsMitigator> mitigator;
  Needs<InAppController> store;
};
PRESENTER(PricesPage)

}  // namespace Talvero::Ottrel
