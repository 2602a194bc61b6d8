// What the player sees of prices, purses and rewards, in the gallery.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/scene-scope.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Metagame::Commons {
namespace {

using namespace Talvero::Commons;

struct WalletTest : testing::Test {
  WalletTest() {
    Application::Close();
    Files::SetData(folder);
    Application::StartHeadless();
    Scenes::Load("Gallery");
    Frames(2);
    scope = Find<SceneScope>()->GetScope();
    balances = scope->Get<IPlayerResourceHandler>();
    Clone(Assets::NeedTemplate("reward-icon"), &*Find<Talvero::UI::UiRoot>()->WindowRoot)
        .Add<RewardAnchor>()
        .resourceId = "gold";
  }
  ~WalletTest() override {
    scope = nullptr;
    balances = nullptr;
    Application::Close();
    Files::SetData(before);
    std::filesystem::remove_all(folder);
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) Application::Frame();
  }
  static ResourceReward Some(const char* resource, int amount) {
    ResourceReward reward;
    reward.ResourceId = resource;
    reward.Amount = amount;
    return reward;
  }
  int Amount(const char* id) const {
    const auto balance = balances->GetPlayerResource(id);
    return balance ? balance->Amount : 0;
  }

  void Set(const char* id, int amount) const { balances->Update(id, amount - Amount(id)); }

  const std::filesystem::path before = Files::Data(), folder = before / "wallet-test";
  const int errors = Log::ErrorCount();
  std::shared_ptr<Scope> scope;
  std::shared_ptr<IPlayerResourceHandler> balances;
};

TEST_F(WalletTest, EverythingIsOwnedAtOnceAndSeenLater) {
  const int gold = Amount("gold");
  TimedReward energy;
  energy.AffectedResources = {"energy"};
  energy.DurationInSeconds = 60;
  GachaReward bag;
  bag.TableId = "lucky_bag";
  bag.Pulls = 2;
  const Time::Factor pause(0);
  const auto claim =
      scope->Get<RewardClaimer>()->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50), Some("no_ads", 1)},
                                                      .TimedRewards = {energy},
                                                      .GachaRewards = {bag},
                                                      .TapToClaim = true});
  EXPECT_EQ(Amount("gold"), gold + 50);
  EXPECT_EQ(Amount("no_ads"), 1);
  EXPECT_TRUE(scope->Get<IInfinitePlayerResourceHandler>()->IsInfinite("energy"));
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold);
  Frames(300);
  EXPECT_FALSE(claim.IsDone());
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == "Shade") button->clicked.Raise();
  Frames(30);
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold) << "it is still on its way";
  Frames(200);
  EXPECT_TRUE(claim.IsDone());
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold + 50);
  EXPECT_TRUE(scope->Get<IPendingReceipts>()->Receipts().empty());
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(WalletTest, WhatCannotBeGivenWholeIsNotGivenAtAll) {
  const auto claimer = scope->Get<RewardClaimer>();
  const int gold = Amount("gold");
  GachaReward bag;
  bag.TableId = "no_bag";
  bag.Pulls = 1;
  EXPECT_ANY_THROW(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50)}, .GachaRewards = {bag}}).Result());
  EXPECT_ANY_THROW(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50), Some("moons", 1)}}).Result());
  EXPECT_ANY_THROW(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50)}, .TimedRewards = {{}}}).Result());
  EXPECT_EQ(Amount("gold"), gold);
  EXPECT_TRUE(claimer->ClaimRewardsAsync({.ResourceRewards = {Some("no_ads", 1)}}).IsDone()) << "nothing to be shown";
}

// --- prices

struct PricesTest : WalletTest {
  template <class TCost>
  static std::shared_ptr<TCost> Priced(std::string id, CostLimits limits = {-1, {}}) {
    const auto cost = std::make_shared<TCost>();
    cost->Id = std::move(id);
    cost->Limits = limits;
    return cost;
  }
  static std::shared_ptr<CurrencyCost> Gold(int amount, bool allowsLess = false) {
    const auto cost = Priced<CurrencyCost>("price", {3, {}});
    cost->ResourceId = "gold";
    cost->Amount = amount;
    cost->CanEnterWithAnyAmount = allowsLess;
    return cost;
  }
  SceneObject& Show(const CostPtr& cost) const {
    return *scope->Get<Talvero::UI::UiFactory>()
                ->Create<CostButtonPresenter>(nullptr, CostInstance{"here", cost})
                ->view->object;
  }
  // What can be read on it; what the player can't pay is in brackets.
  static std::string Read(const SceneObject& button) {
    std::string words;
    for (const Ref<Text>& text : button.GetAllInChildren<Text>()) {
      const bool isWhite = text->color == Color();
      words += (words.empty() || text->text.empty() ? "" : " ") + (isWhite ? text->text : "(" + text->text + ")");
    }
    return words;
  }
};

TEST_F(PricesTest, TellWhetherThePlayerCanPayAndHowOften) {
  Set("gold", 20);
  SceneObject& dear = Show(Gold(50));
  EXPECT_EQ(Read(dear), "(50) Remaining: 3");
  EXPECT_EQ(Read(Show(Gold(20))), "20 Remaining: 3");
  EXPECT_EQ(Read(Show(Gold(50, true))), "20 Remaining: 3") << "all there is will do";
  EXPECT_EQ(Read(Show(Gold(5, true))), "5 Remaining: 3");
  Set("gold", 60);
  EXPECT_EQ(Read(dear), "50 Remaining: 3");
  Set("gold", 0);
  EXPECT_EQ(Read(Show(Gold(50, true))), "50 Remaining: 3");

  scope->Get<CostLimitController>()->RegisterPurchase(*Gold(50), "here");
  EXPECT_EQ(Read(Show(Gold(50))), "(50) Remaining: 2");
  scope->Get<CostLimitMultiplierHandler>()->SetCostLimitMultiplier("price", 0, std::chrono::hours(1));
  SceneObject& unlimited = Show(Gold(50));
  EXPECT_EQ(Read(unlimited), "(50) Remaining: ");
  EXPECT_TRUE(unlimited.Child("Infinity")->IsActive());
}

TEST_F(PricesTest, AGiftThatWasTakenTellsWhenTheNextOneComes) {
  const auto gift = Priced<FreeCost>("gift", {-1, TimedCostLimits{std::chrono::hours(24), 1}});
  SceneObject& button = Show(gift);
  EXPECT_EQ(Read(button), "Free");
  EXPECT_TRUE(scope->Get<CostController>()->ConsumeAsync(gift, "here").IsDone());
  Frames(70);
  EXPECT_THAT(Read(button), testing::MatchesRegex("[0-9]+[hms].*"));
}

TEST_F(PricesTest, EveryKindOfPriceCanBeShown) {
  EXPECT_EQ(Read(Show(Priced<AdWatchCost>("film"))), "Free");
  EXPECT_EQ(Read(Show(Priced<AdExchangeCost>("film"))), "Watch");
  EXPECT_EQ(Read(Show(Priced<FreeCost>("gift"))), "Free");
  EXPECT_THROW(Show(Priced<Cost>("nothing")), std::invalid_argument);
}

}  // namespace
}  // namespace Talvero::Metagame::Commons
