// Prices, limits, deals and what comes by itself, over stored balances and a clock that can be turned.
#include <gmock/gmock.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "metagame/Runtime/Ads/null-ads.h"
#include "metagame/Runtime/Commons/Costs/cost-consumers.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"
#include "metagame/Runtime/Commons/Resources/resource-services.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"
#include "tests/hand-clock.h"
#include "tests/hand-store.h"
#include "tests/market.h"
#include "tests/own-data.h"

namespace Talvero::Metagame {
namespace {

using namespace std::chrono_literals;
using namespace Talvero::Commons;
using enum CostConsumeOutcome;

// Answers when the test says so.
struct Films final : Metagame::NullAdMediationClient {
  bool IsRewardedAdReady(std::string_view) const override { return ready; }
  Task<bool> ShowRewardedAd(std::string) override { co_return co_await (watched = Source<bool>(*this)); }
  Source<bool> watched;
  bool ready = true;
};

struct CostsTest : testing::Test, OwnData {
  CostsTest() { Open(); }
  ~CostsTest() override { scope->Dispose(); }
  // Also stands for a game that starts again.
  void Open() {
    if (scope) scope->Dispose();
    Files::WriteDue();
    scope = Scope::Build(nullptr, [&](Builder& builder) {
      Metagame::InstallEconomy(builder);
      builder.Register<SteadyClock>().With(clock);
      builder.RegisterInstance(films);
      builder.RegisterInstance(store);
    });
  }

  template <class TCost>
  static std::shared_ptr<TCost> Priced(std::optional<CostLimits> limits = std::nullopt) {
    const auto cost = std::make_shared<TCost>();
    cost->Id = "price";
    cost->Limits = limits;
    return cost;
  }
  static std::shared_ptr<CurrencyCost> Gold(int amount, std::optional<CostLimits> limits = std::nullopt) {
    const auto cost = Priced<CurrencyCost>(limits);
    cost->ResourceId = "gold";
    cost->Amount = amount;
    return cost;
  }
  CostConsumeOutcome Pay(const CostPtr& cost) const { return costs()->ConsumeAsync(cost, "here").Result().Outcome; }
  int Amount(const char* id) const {
    const auto balance = balances()->GetPlayerResource(id);
    return balance ? balance->Amount : 0;
  }
  void Set(const char* id, int amount) const { balances()->Update(id, amount - Amount(id)); }

  std::shared_ptr<CostController> costs() const { return scope->Get<CostController>(); }
  std::shared_ptr<CostLimitController> limits() const { return scope->Get<CostLimitController>(); }
  std::shared_ptr<PlayerResourceHandler> balances() const { return scope->Get<PlayerResourceHandler>(); }

  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>();
  const std::shared_ptr<Films> films = std::make_shared<Films>();
  const std::shared_ptr<HandStore> store = std::make_shared<HandStore>();
  std::shared_ptr<Scope> scope;
};

TEST_F(CostsTest, ResourcesPayWhenThereAreEnough) {
  Set("gold", 130);
  EXPECT_EQ(Pay(Gold(100)), Success);
  EXPECT_EQ(Pay(Gold(100)), NotEnoughResources);
  EXPECT_EQ(Amount("gold"), 30);
  const auto any = Gold(100);
  any->CanEnterWithAnyAmount = true;
  const CostConsumeResult all = costs()->ConsumeAsync(any, "here").Result();
  EXPECT_EQ(all.Outcome, Success);
  EXPECT_EQ(all.ConsumedAmount, 30);
  EXPECT_EQ(Pay(any), NotEnoughResources);

  Set("energy", 20);
  scope->Get<PlayerResourceMultiplierHandler>()->AddMultiplier("energy", 0, 60, true);
  const auto energy = Gold(5);
  energy->ResourceId = "energy";
  EXPECT_EQ(Pay(energy), Failed) << "what is infinite can't be spent, and nothing is sold for it";
}

TEST_F(CostsTest, TheFirstPriceThatCanBePaidIsOffered) {
  const auto film = Priced<AdWatchCost>();
  const auto gold = Gold(100);
  Set("gold", 100);
  EXPECT_EQ(costs()->GetActiveCost({film, gold}, "here"), film);
  films->ready = false;
  EXPECT_EQ(costs()->GetActiveCost({film, gold}, "here"), gold);
  Set("gold", 0);
  EXPECT_EQ(costs()->GetActiveCost({film, gold}, "here"), film);
}

TEST_F(CostsTest, AFilmPaysOnceItWasWatched) {
  const auto film = Priced<AdExchangeCost>(CostLimits{.TotalPurchaseLimit = 2});
  film->RewardResourceId = "gems";
  film->RewardAmount = 5;
  Set("gems", 0);
  auto payment = costs()->ConsumeAsync(film, "here");
  EXPECT_FALSE(payment.IsDone());
  films->watched.Complete(false);
  EXPECT_EQ(payment.Result().Outcome, FailedButAddToLimit);
  payment = costs()->ConsumeAsync(film, "here");
  films->watched.Complete(true);
  films->watched.Complete(true);
  EXPECT_EQ(payment.Result().Outcome, Success);
  EXPECT_EQ(Amount("gems"), 5);
  EXPECT_EQ(Pay(film), LimitReached);
}

TEST_F(CostsTest, RealMoneyWaitsForTheStore) {
  const auto cost = Priced<RealMoneyCost>();
  cost->StoreProductId = "gems_chest";
  const auto first = costs()->ConsumeAsync(cost, "here");
  EXPECT_FALSE(first.IsDone());
  const auto second = costs()->ConsumeAsync(cost, "here");
  EXPECT_EQ(first.Result().Outcome, Failed) << "the store sells one chest, so only one payment may get it";
  store->failed.Raise({"gems_pouch", PurchaseFailureReason::UserCancelled, ""});
  EXPECT_FALSE(second.IsDone());
  store->failed.Raise({"gems_chest", PurchaseFailureReason::UserCancelled, ""});
  EXPECT_EQ(second.Result().Outcome, Failed);

  const auto third = costs()->ConsumeAsync(cost, "here");
  store->pending.Raise({{"gems_pouch", "gems_chest"}, "1", "receipt"});
  EXPECT_EQ(third.Result().TransactionId, "1");
  EXPECT_EQ(store->asked.size(), 3);
  EXPECT_EQ(Pay(cost), Success) << "it was paid for and not given yet";
  EXPECT_EQ(store->asked.size(), 3);
}

TEST_F(CostsTest, TheGreaterNumberWinsOverAsOftenAsOneLikes) {
  const auto limits = scope->Get<CostLimitMultiplierHandler>();
  limits->SetCostLimitMultiplier("price", 0, 1h);
  EXPECT_TRUE(limits->HasInfinitePurchases("price"));
  for (const int next : {2, 0}) {
    limits->SetCostLimitMultiplier("price", next, 1h);
    EXPECT_EQ(limits->GetMultiplier("price"), 2);
    EXPECT_FALSE(limits->HasInfinitePurchases("price"));
  }
}

TEST_F(CostsTest, LimitsCountForEachPlaceAndPeriod) {
  const auto gift = Priced<FreeCost>(CostLimits{-1, TimedCostLimits{24h, 3}});
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Pay(gift), Success);
  EXPECT_EQ(Pay(gift), LimitReached);
  EXPECT_EQ(limits()->GetRemainingPurchases(*gift, "elsewhere"), 3);
  Open();
  EXPECT_EQ(Pay(gift), LimitReached) << "also after a restart";

  const Files::Path file = Files::Private() / "CostHistory_Store.json";
  std::string text = Files::Read(file).value();
  const std::string_view name = "TimedCostHistory";
  Files::Write(file, text.replace(text.find(name), name.size(), "Timed"));
  Open();
  EXPECT_EQ(Pay(gift), LimitReached) << "also with a file of an earlier version";

  const TimeSpan left = limits()->GetTimeUntilReset(*gift, "here");
  EXPECT_GT(left, 0s);
  clock->now += left;
  EXPECT_EQ(limits()->GetRemainingPurchases(*gift, "here"), 3);
  EXPECT_EQ(limits()->GetTimeUntilReset(*gift, "here"), 0s);
}

TEST_F(CostsTest, WhatIsOfferedForADayIsNewOnTheNext) {
  const auto day = Scope::Build(scope, [](Builder& builder) {
                     builder.Register<InAppDailyCostInstanceProvider>();
                   })->Get<InAppDailyCostInstanceProvider>();
  const auto gift = Priced<FreeCost>(CostLimits{1, {}});
  const auto take = [&] { return costs()->ConsumeAsync(gift, day->Today()).Result().Outcome; };
  EXPECT_EQ(take(), Success);
  EXPECT_EQ(take(), LimitReached);
  clock->now += 24h;
  EXPECT_EQ(take(), Success);
}

TEST_F(CostsTest, NothingComesTwiceHoweverTheClockIsSet) {
  const auto gift = Priced<FreeCost>(CostLimits{-1, TimedCostLimits{24h, 1}});
  const auto turn = [&](TimeSpan time, bool restarts = true) {
    clock->now += time;
    if (restarts) Open();
  };
  for (const TimeSpan jump : std::initializer_list<TimeSpan>{1h, 24h, 365 * 24h})
    for (const bool restarts : {false, true}) {
      SCOPED_TRACE(fmt::format("{} hours, {}", jump / 1h, restarts ? "with a restart" : "at once"));
      Set("energy", 10);
      EXPECT_EQ(Pay(gift), Success);
      for (const TimeSpan there : {-jump, jump}) {
        turn(there, restarts);
        EXPECT_EQ(Pay(gift), LimitReached);
        EXPECT_EQ(Amount("energy"), 10);
      }
      turn(24h);
      EXPECT_EQ(Amount("energy"), 30);
    }

  turn(365 * 24h);
  EXPECT_EQ(Pay(gift), Success);
  Set("energy", 10);
  turn(-365 * 24h);
  EXPECT_EQ(Pay(gift), LimitReached);
  turn(24h);
  EXPECT_EQ(Pay(gift), Success) << "nobody waits for a year";
  EXPECT_EQ(Amount("energy"), 30);
}

// A game that was killed may start with a clock that is a little late.
TEST_F(CostsTest, AGiftComesOnceThoughItsDayBeginsTwice) {
  const auto gift = Priced<FreeCost>(CostLimits{-1, TimedCostLimits{24h, 1}});
  const auto comeBack = [&](TimeSpan later) {
    clock->now += later;
    Open();
  };
  clock->now = scope->Get<DailyTimerService>()->NextResetTimeUtc() - 5s;
  comeBack(0s);
  comeBack(10s);
  EXPECT_EQ(Pay(gift), Success);
  for (const TimeSpan late : {-10s, 10s}) {
    comeBack(late);
    EXPECT_EQ(Pay(gift), LimitReached);
  }
  comeBack(24h);
  EXPECT_EQ(Pay(gift), Success);
}

TEST_F(CostsTest, MultipliersRaiseLimitsForAWhile) {
  const auto multipliers = scope->Get<CostLimitMultiplierHandler>();
  const auto gift = Priced<FreeCost>(CostLimits{-1, TimedCostLimits{24h, 3}});
  Pay(gift);
  multipliers->SetCostLimitMultiplier("price", 2, 1h);
  EXPECT_EQ(limits()->GetRemainingPurchases(*gift, "here"), 5);
  multipliers->SetCostLimitMultiplier("price", 3, 10min);
  clock->now += 59min;
  EXPECT_EQ(multipliers->GetMultiplier("price"), 3) << "the greater one, and the later end";
  clock->now += 2min;
  EXPECT_EQ(multipliers->GetMultiplier("price"), 1);
  const auto once = Priced<FreeCost>(CostLimits{.TotalPurchaseLimit = 1});
  once->Id = "once";
  EXPECT_EQ(Pay(once), Success);
  EXPECT_EQ(Pay(once), LimitReached);
  multipliers->SetCostLimitMultiplier("once", 0, 1h);
  EXPECT_EQ(Pay(once), Success) << "as often as the player likes";
}

TEST_F(CostsTest, WhatRaisesLimitsCanNameEveryPrice) {
  for (const auto* price : {"starter_bundle", "quick_harvest", "daily_challenge"})
    EXPECT_TRUE(Names::Prices::Has(price)) << price;
  EXPECT_FALSE(Names::Prices::Has("somewhere_else"));
}

TEST_F(CostsTest, DealsBecomeDearerUntilTheNextDay) {
  const auto deals = scope->Get<DealPurchasingService>();
  const auto history = scope->Get<PurchaseDealHistoryProvider>();
  const auto buy = [&] { return deals->Purchase("gold", "test", history->GetPurchaseCount("gold")).Result(); };
  const Deal& deal = scope->Get<DealCollection>()->Get("gold");
  const auto price = [&](int count) {
    return std::static_pointer_cast<const CurrencyCost>(deal.GetCost(count))->Amount;
  };
  EXPECT_LT(price(0), price(1));
  EXPECT_EQ(deal.GetCost(10), deal.Costs.back());

  Set("gems", price(0) + price(1));
  Set("gold", 0);
  EXPECT_EQ(buy(), DealPurchaseResult::Purchased);
  EXPECT_EQ(buy(), DealPurchaseResult::Purchased);
  EXPECT_EQ(buy(), DealPurchaseResult::InsufficientFunds);
  EXPECT_EQ(Amount("gems"), 0);
  EXPECT_EQ(Amount("gold"), 2 * deal.Rewards[0].Amount);
  Open();
  EXPECT_EQ(scope->Get<PurchaseDealHistoryProvider>()->GetPurchaseCount("gold"), 2);
  clock->now += 24h;
  EXPECT_EQ(scope->Get<PurchaseDealHistoryProvider>()->GetPurchaseCount("gold"), 0);
  EXPECT_THROW(deals->Purchase("moon", "test", 0).Result(), std::invalid_argument);
}

// A deal for real money would leave the store's order open.
TEST_F(CostsTest, EveryDealCanBePaidAndPricesAreCountedApart) {
  std::set<std::string> ids;
  for (const Deal& deal : scope->Get<DealCollection>()->Deals) {
    ASSERT_FALSE(deal.Costs.empty()) << deal.DealId;
    for (const CostPtr& cost : deal.Costs) {
      EXPECT_TRUE(ids.insert(cost->Id).second) << cost->Id;
      EXPECT_EQ(std::dynamic_pointer_cast<const RealMoneyCost>(cost), nullptr) << deal.DealId;
      EXPECT_NO_THROW(costs()->CanAfford(*cost));
    }
  }
  const auto selling = scope->Get<DealPurchasingService>()->GetDeals("hero_keys");
  EXPECT_EQ(selling.size(), 2);
}

TEST_F(CostsTest, EnergyComesByTheClock) {
  const Resource& energy = *scope->Get<IReadOnlyResourceRepository>()->Get("energy");
  const TimeSpan each = std::chrono::seconds(energy.FillRateSeconds);
  const int full = static_cast<int>(energy.ReplenishThreshold);
  EXPECT_EQ(Amount("energy"), full) << "what a new player begins with";
  Set("energy", full - 5);
  clock->now += each;
  Open();
  EXPECT_EQ(Amount("energy"), full - 4);
  clock->now += each * 5 / 2;
  Open();
  EXPECT_EQ(Amount("energy"), full - 2);
  clock->now -= 365 * 24h;
  Open();
  EXPECT_EQ(Amount("energy"), full - 2);
  clock->now += each * 5 / 4;
  Open();
  EXPECT_EQ(Amount("energy"), full - 1) << "time goes on from where it was, a little slower";
  clock->now += 365 * 24h;
  Open();
  EXPECT_EQ(Amount("energy"), full - 1) << "and when the clock is right again, no year has passed";
  clock->now += each;
  Open();
  EXPECT_EQ(Amount("energy"), full);
}

TEST_F(CostsTest, TimesWithoutEndLastAsLongAsTheyWerePaidFor) {
  const auto isInfinite = [&] { return scope->Get<PlayerResourceMultiplierHandler>()->IsInfinite("energy"); };
  scope->Get<PlayerResourceMultiplierHandler>()->AddMultiplier("energy", 0, 2 * 3600, true);
  for (const TimeSpan jump : std::initializer_list<TimeSpan>{-365 * 24h, 365 * 24h, -1h, 1h, 119min}) {
    clock->now += jump;
    Open();
    EXPECT_TRUE(isInfinite()) << jump / 1min;
  }
  clock->now += 2min;
  EXPECT_FALSE(isInfinite());
}

TEST_F(CostsTest, EachDayBringsItsShare) {
  auto resources = std::make_shared<ConfigAssetResourceRepository>();
  Resource& seeds = resources->resources.emplace_back();
  seeds.Id = "seeds";
  seeds.DailyReplenishAmount = 3;
  seeds.DailyReplenishThreshold = 10;
  const auto menu = [&] {
    const auto inner = Scope::Build(scope, [&](Builder& builder) {
      builder.RegisterInstance(resources);
      builder.Register<News>();
      PlayerResourceBindings::Configure(builder);
      builder.Register<Metagame::Commons::DailyResourceReplenishService>();
    });
    const int amount = inner->Get<PlayerResourceHandler>()->GetPlayerResource("seeds")->Amount;
    inner->Dispose();
    return amount;
  };
  const auto spend = [&](int amount) {
    const auto inner = Scope::Build(scope, [&](Builder& builder) {
      builder.RegisterInstance(resources);
      builder.Register<News>();
      PlayerResourceBindings::Configure(builder);
    });
    inner->Get<PlayerResourceHandler>()->Update("seeds", -amount);
    inner->Dispose();
  };
  EXPECT_EQ(menu(), 10) << "a first visit makes up for all days";
  spend(8);
  EXPECT_EQ(menu(), 2) << "once a day";
  for (const TimeSpan jump : std::initializer_list<TimeSpan>{-365 * 24h, 365 * 24h, -1h, 1h}) {
    clock->now += jump;
    Open();
    EXPECT_EQ(menu(), 2) << jump / 1h;
  }
  clock->now += 24h;
  EXPECT_EQ(menu(), 5);
  clock->now += 3 * 24h;
  EXPECT_EQ(menu(), 10) << "never more than enough";
}

TEST_F(CostsTest, SurprisesAreDrawnByTheirWeights) {
  const auto gachas = scope->Get<Metagame::Commons::ResourceGachaResolver>();
  GachaReward bag;
  bag.TableId = "lucky_bag";
  EXPECT_TRUE(gachas->Resolve(bag).empty());
  bag.Pulls = 1000;
  int all = 0;
  std::set<std::string> kinds;
  for (const ResourceReward& reward : gachas->Resolve(bag)) {
    EXPECT_TRUE(kinds.insert(reward.ResourceId).second);
    if (reward.ResourceId == "gems") EXPECT_NEAR(reward.Amount, 600, 100);
    all += reward.Amount;
  }
  EXPECT_EQ(all, 1000);
  bag.TableId = "no_bag";
  EXPECT_THROW(gachas->Resolve(bag), std::invalid_argument);
}

}  // namespace
}  // namespace Talvero::Metagame
