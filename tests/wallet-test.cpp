// What the player sees of prices, purses and rewards, in the gallery.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/scene/scene-scope.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/main-menu-reward-flows.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-container.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "tests/own-data.h"
#include "tests/playing.h"
#include "ui/pop-text.h"

namespace Talvero::Metagame::Commons {
namespace {

using namespace Talvero::Commons;
using testing::AnyOf;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

struct WalletTest : testing::Test, OwnData {
  WalletTest() {
    Application::StartHeadless();
    Scenes::Load("Gallery");
    Frames(2);
    scope = Find<SceneScope>()->GetScope();
    balances = scope->Get<PlayerResourceHandler>();
    Clone(Assets::NeedTemplate("reward-icon"), &*Find<Talvero::UI::UiRoot>()->WindowRoot).Add<RewardAnchor>().ids = {
        "gold"};
  }
  using Some = ResourceReward;
  int Amount(const char* id) const {
    const auto balance = balances->GetPlayerResource(id);
    return balance ? balance->Amount : 0;
  }

  void Set(const char* id, int amount) const { balances->Update(id, amount - Amount(id)); }

  std::shared_ptr<Scope> scope;
  std::shared_ptr<PlayerResourceHandler> balances;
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
  EXPECT_TRUE(scope->Get<PlayerResourceMultiplierHandler>()->IsInfinite("energy"));
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold);
  Frames(300);
  EXPECT_FALSE(claim.IsDone());
  ButtonCalled("Shade")->Click();
  Frames(30);
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold) << "it is still on its way";
  Frames(200);
  EXPECT_TRUE(claim.IsDone());
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold + 50);
  EXPECT_TRUE(scope->Get<PendingReceipts>()->Receipts().empty());
}

TEST_F(WalletTest, AResourceIsShownOnceHoweverOftenItWasWon) {
  const int gold = Amount("gold");
  scope->Get<RewardClaimer>()->ClaimRewardsAsync(
      {.ResourceRewards = {Some("gold", 50), Some("gems", 1), Some("gold", 7)}});
  Frames(5);
  std::vector<std::string> shown;
  for (const Ref<ResourceRewardView>& view : FindAll<ResourceRewardView>()) shown.push_back(view->amountText->text);
  EXPECT_THAT(shown, UnorderedElementsAre("x57", "x1"));
  Frames(300);
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold + 57);
}

TEST_F(WalletTest, WhatWasNeverTakenCountsInTheNextScene) {
  const int gold = Amount("gold");
  for (const bool waits : {true, false})
    scope->Get<RewardClaimer>()->ClaimRewardsAsync({.ResourceRewards = {Some("gold", 50)}, .TapToClaim = waits});
  Frames(60);
  scope = nullptr;
  Scenes::Load("Gallery");
  Frames(60);
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold + 100);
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

TEST_F(WalletTest, StrengthCanFlyLikeAResource) {
  Find<RewardAnchor>()->ids = {"attack_power"};
  bool hasArrived = false;
  const auto flight =
      scope->Get<RewardEmissions>()->EmitAsync("attack_power", 2, {}, [&hasArrived] { hasArrived = true; });
  Frames(10);
  const auto images = FindAll<Image>();
  const auto mallet = Assets::Load<Sprite>("mallet");
  EXPECT_EQ(std::ranges::count_if(images, [&](auto& image) { return image->sprite == mallet; }), 2);
  Frames(120);
  EXPECT_TRUE(hasArrived && flight.IsDone());
}

TEST_F(WalletTest, TrophiesFlyAsOneThatTellsHowMany) {
  Find<RewardAnchor>()->ids = {"trophies"};
  scope->Get<RewardEmissions>()->EmitAsync("trophies", 20, {});
  Frames(10);
  const auto trophy = Assets::Load<Sprite>("trophy");
  std::vector<std::string> shown;
  for (const Ref<Image>& image : FindAll<Image>())
    if (image->sprite == trophy) shown.push_back(image->object->GetInChildren<Text>()->text);
  EXPECT_THAT(shown, ElementsAre("20"));
}

TEST_F(WalletTest, IconsLeaveWithThePurseThatTheyFlyTo) {
  const Ref<RewardAnchor> purse = Find<RewardAnchor>();
  purse->ids = {"attack_power"};
  const auto flight = scope->Get<RewardEmissions>()->EmitAsync("attack_power", 2, {});
  const auto mallet = Assets::Load<Sprite>("mallet");
  const auto flying = [&] {
    const auto images = FindAll<Image>();
    return std::ranges::count_if(images, [&](auto& image) { return image->sprite == mallet; });
  };
  Frames(10);
  EXPECT_EQ(flying(), 2);
  purse->object->SetActive(false);
  Frames(2);
  EXPECT_EQ(flying(), 0);
  Frames(120);
  EXPECT_TRUE(flight.IsDone());
}

TEST_F(WalletTest, TimeMayStillFlyWhenItsSceneEnds) {
  Find<RewardAnchor>()->ids = {"energy"};
  const auto energy = scope->Get<PlayerResourceMultiplierHandler>()->PrepareMultiplier("energy", 0, 60, false, "");
  const auto flight = scope->Get<RewardEmissions>()->EmitAsync(energy, {});
  Frames(5);
  scope = nullptr;
  Scenes::Load("Gallery");
  Frames(60);
  EXPECT_TRUE(flight.IsDone());
}

TEST_F(WalletTest, IconsBeginAsLargeAsWhatTheyComeOutOf) {
  SceneObject& source = CreateObject("source", &*Find<Talvero::UI::UiRoot>()->WindowRoot);
  source.Add<Rect>().SetSize({900, 400});
  scope->Get<RewardEmissions>()->SpawnEmissions("gold", 4, source);
  Frames(45);
  std::vector<float> sizes;
  const auto coin = Assets::Load<Sprite>("coin");
  for (const Ref<Image>& icon : FindAll<Image>())
    if (icon->sprite == coin && icon->object->name == "reward-icon" && !icon->object->Get<RewardAnchor>())
      sizes.push_back(icon->object->LocalScale().x * icon->object->Get<Rect>()->Size().x);
  EXPECT_EQ(sizes.size(), 4u);
  EXPECT_THAT(sizes, testing::Each(testing::FloatNear(200, 1))) << "they share its place";
}

TEST_F(WalletTest, GoldThatWaitsComesInTwoSteps) {
  const auto flows = scope->Get<GoldRewardFlowProvider>();
  EXPECT_THAT(flows->GetFlows({""}), IsEmpty());
  const int gold = Amount("gold");
  for (const auto& [amount, payload] : {std::pair(40, "chest"), {60, "quest"}, {5, "other"}})
    balances->Update("gold", amount, {.needsConfirmation = true, .payload = payload});
  const auto steps = flows->GetFlows({"chest", "quest", "chest"});
  ASSERT_EQ(steps.size(), 2);
  const auto spawned = steps[0].Executor();
  Frames(60);
  EXPECT_TRUE(spawned.IsDone());
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold) << "it hangs there";
  const auto collected = steps[1].Executor();
  Frames(150);
  EXPECT_TRUE(collected.IsDone());
  EXPECT_EQ(balances->GetAdjustedResourceAmount("gold"), gold + 100);
}

TEST_F(WalletTest, RewardsLookLikeTheirKind) {
  SceneObject& object = Clone(Assets::NeedTemplate("reward-container"), &*Find<Talvero::UI::UiRoot>()->WindowRoot);
  DynamicRewardContainer& rewards = *object.Get<DynamicRewardContainer>();
  EXPECT_TRUE(rewards.Create(Some("gold", 5), {}).amountText->IsActive());
  EXPECT_FALSE(rewards.Create(Some("no_ads", 1), {}).amountText->IsActive()) << "nobody counts what is for good";
  TimedReward energy;
  energy.AffectedResources = {"energy"};
  EXPECT_TRUE(rewards.Create(energy, {}).infiniteSymbol->IsActive());
  EXPECT_EQ(object.Children().size(), 3);
}

TEST_F(WalletTest, PreviewsCanMergeWhatLooksTheSame) {
  const auto combinations = std::make_shared<ResourceCombinations>();
  combinations->combinations.push_back({{"hero_keys", "talent_keys"}, Assets::Load<Sprite>("chest")});
  const auto previews = Scope::Build(scope, [&](Builder& builder) {
                          builder.RegisterInstance(combinations);
                          builder.Register<CombinedResourceRewardViewFactory>();
                        })->Get<CombinedResourceRewardViewFactory>();
  GachaReward bag;
  bag.Pulls = 3;
  bag.IconAddress = {"gift"};
  const auto show = [&](const CombinedRewardDisplayContext& context) {
    std::vector<std::string> amounts;
    for (const auto& view :
         previews->Create({Some("gold", 100), Some("hero_keys", 1), Some("gold", 50), Some("talent_keys", 4)},
                          {bag, bag}, context, CreateObject("shelf")))
      amounts.push_back(view->amountText->text);
    return amounts;
  };
  EXPECT_THAT(show({.CombineResources = true, .ShowAmounts = true}), ElementsAre("150", "5", "3", "3"));
  EXPECT_THAT(show({.ShowPrefix = true, .ShowAmounts = true}), ElementsAre("x100", "x1", "x50", "x4", "x3", "x3"));
  EXPECT_THAT(show({.CombineResources = true, .ShowPrefix = true}), ElementsAre("", "", "", ""));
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

// --- purses

struct PursesTest : WalletTest {
  struct Screen final : virtual Service {};

  // The purses that are seen, as "gold 100".
  static std::vector<std::string> Seen() {
    std::vector<std::string> purses;
    for (const Ref<RewardAnchor>& anchor : FindAll<RewardAnchor>())
      if (const SceneObject* amount = anchor->object->Child("Amount"))
        purses.push_back(anchor->ids[0] + " " + amount->Get<Text>()->text);
    return purses;
  }
  const std::shared_ptr<DynamicResourceWidgets> purses = scope->Get<DynamicResourceWidgets>();
};

TEST_F(PursesTest, BelongToTheScreenThatIsOpen) {
  Set("gold", 100);
  Set("gems", 5);
  auto below = std::make_shared<Screen>(), above = std::make_shared<Screen>();
  EXPECT_THAT(Seen(), IsEmpty());
  purses->AddRequest(*below, {"gold", "gems"});
  Frames(90);
  EXPECT_THAT(Seen(), UnorderedElementsAre("gold 100", "gems 5"));
  purses->AddRequest(*above, {"gems", "energy"});
  Frames(30);
  EXPECT_THAT(Seen(), UnorderedElementsAre("gems 5", "energy 30/30"));
  Set("gold", 70);
  above = nullptr;
  Frames(30);
  EXPECT_THAT(Seen(), UnorderedElementsAre("gold 100", "gems 5")) << "the player is looking there first";
  Frames(60);
  EXPECT_THAT(Seen(), UnorderedElementsAre("gold 70", "gems 5")) << "nothing is missed while out of sight";
  below = nullptr;
  Frames(30);
  EXPECT_THAT(Seen(), IsEmpty());
}

TEST_F(PursesTest, CountToTheLastBalance) {
  Set("gems", 0);
  const Screen screen;
  purses->AddRequest(screen, {"gems"});
  Frames(30);
  Set("gems", 5000);
  Frames(5);
  EXPECT_THAT(Seen(), Not(AnyOf(ElementsAre("gems 0"), ElementsAre("gems 5000")))) << "it is on its way";
  Set("gems", 10);
  Frames(30);
  EXPECT_THAT(Seen(), ElementsAre("gems 10"));

  const auto receipt = balances->Update("gems", 50, {.needsConfirmation = true});
  Frames(30);
  EXPECT_THAT(Seen(), ElementsAre("gems 10")) << "what still flies doesn't count";
  balances->Update("gems", -20);
  Frames(30);
  EXPECT_THAT(Seen(), ElementsAre("gems 0")) << "though it can be spent";
  scope->Get<PendingReceipts>()->Confirm(receipt);
  Frames(30);
  EXPECT_THAT(Seen(), ElementsAre("gems 40"));
}

TEST_F(PursesTest, TheUppermostTellsWhatHasCome) {
  const Screen screen;
  purses->AddRequest(screen, {"gems"});
  SceneObject& above = Clone(Assets::NeedTemplate("purse"), &*Find<Talvero::UI::UiRoot>()->OverlayRoot);
  above.Get<RewardAnchor>()->ids = {"gems"};
  scope->Get<Talvero::UI::UiFactory>()->Fill(*above.Get<Talvero::UI::View>());
  Frames(60);
  scope->Get<PendingReceipts>()->Confirm(balances->Update("gems", 50, {.needsConfirmation = true}));
  Frames(2);
  EXPECT_EQ(FindAll<Talvero::UI::PopText>().size(), 1);
}

TEST_F(PursesTest, ResourcesThatLookTheSameShareOne) {
  Set("carrot_blueprint", 3);
  Set("bun_blueprint", 4);
  Frames(90);
  const Screen screen;
  purses->AddRequest(screen, {"carrot_blueprint", "gems", "bun_blueprint"});
  Frames(90);
  EXPECT_EQ(Seen().size(), 2);
  const std::vector<ResourceReceiptPtr> won{balances->Update("carrot_blueprint", 5, {.needsConfirmation = true}),
                                            balances->Update("bun_blueprint", 6, {.needsConfirmation = true})};
  for (const ResourceReceiptPtr& receipt : won) scope->Get<PendingReceipts>()->Confirm(receipt);
  Frames(40);
  EXPECT_THAT(Seen(), testing::Contains(testing::EndsWith(" 18")));
  const auto told = FindAll<Talvero::UI::PopText>();
  ASSERT_EQ(told.size(), 1);
  EXPECT_EQ(told[0]->textField->text, "11");
}

TEST_F(PursesTest, TellByTheirColourWhetherThereIsAny) {
  const Screen screen;
  purses->AddRequest(screen, {"energy"});
  std::set<std::string> colors;
  for (const int amount : {0, 1, 30}) {
    Set("energy", amount);
    Frames(90);
    for (const Ref<RewardAnchor>& purse : FindAll<RewardAnchor>())
      if (purse->ids[0] == "energy") colors.insert(WriteJson(purse->object->Child("Amount")->Get<Text>()->color));
  }
  EXPECT_EQ(colors.size(), 3);
}

// --- who is short of something

struct DealsTest : WalletTest {
  DealsTest() { Set("hero_keys", 0); }
  static std::vector<Ref<Button>> Offers() {
    std::vector<Ref<Button>> offers;
    for (const Ref<Button>& button : FindAll<Button>())
      if (button->object->name == "DefaultCostButton") offers.push_back(button);
    return offers;
  }
  static void Click(std::string_view name) {
    const Ref<Button> button = ButtonCalled(name);
    ASSERT_TRUE(button) << name;
    button->Click();
  }
  static bool IsOpen(std::string_view overlay) {
    return Find<Talvero::UI::UiRoot>()->OverlayRoot->Child(overlay) != nullptr;
  }
  const std::shared_ptr<DealRequester> deals = scope->Get<DealRequester>();
};

TEST_F(DealsTest, AreOfferedUntilOneIsTaken) {
  EXPECT_FALSE(deals->RequestDealsAsync("no_ads").Result()) << "no deal sells it";
  EXPECT_FALSE(IsOpen("deals"));

  auto bought = deals->RequestDealsAsync("hero_keys");
  deals->RequestDeals("hero_keys");  // the "+" of the purse above them
  EXPECT_EQ(Offers().size(), 2);
  Click("Close");
  Frames(60);
  EXPECT_FALSE(bought.Result());

  Set("gems", 250);
  bought = deals->RequestDealsAsync("hero_keys");
  Offers()[1]->Click();
  Frames(90);
  EXPECT_TRUE(bought.Result());
  EXPECT_FALSE(IsOpen("deals"));
  EXPECT_EQ(Amount("gems"), 10);
  EXPECT_EQ(Amount("hero_keys"), 10);
}

TEST_F(DealsTest, TheShopIsOfferedAfterThemIfItSellsEnough) {
  const auto help = scope->Get<InsufficientFundsMitigator>();
  EXPECT_FALSE(help->MitigateInsufficientFundsAsync("gems", 1'000'000, "test").Result());
  EXPECT_FALSE(help->MitigateInsufficientFunds("gems", 1'000'000, "test"));
  EXPECT_TRUE(help->MitigateInsufficientFunds("gems", 100, "test"));
  EXPECT_TRUE(IsOpen("shop"));
  Click("Back");
  Frames(60);

  const auto gold = help->MitigateInsufficientFundsAsync("gold", 100, "test");
  EXPECT_TRUE(IsOpen("deals"));
  Click("Close");
  Frames(60);
  EXPECT_TRUE(IsOpen("shop"));
  Click("Back");
  Frames(60);
  EXPECT_FALSE(gold.Result());
}

TEST_F(DealsTest, APurseAboveThemOffersItsOwn) {
  const auto purses = scope->Get<WidgetPurchasingHandler>();
  for (int tap = 0; tap < 2; ++tap) purses->TryPurchaseResource("hero_keys");
  EXPECT_EQ(Offers().size(), 2);
  EXPECT_FALSE(IsOpen("shop"));
  purses->TryPurchaseResource("gems");
  EXPECT_TRUE(IsOpen("shop"));
}

TEST_F(DealsTest, ADealThatIsTooDearLeadsToItsCurrency) {
  Set("gems", 0);
  deals->RequestDeals("hero_keys");
  Offers()[0]->Click();
  Frames(5);
  EXPECT_TRUE(IsOpen("deals") && IsOpen("shop"));
  EXPECT_EQ(Amount("hero_keys"), 0);
}

}  // namespace
}  // namespace Talvero::Metagame::Commons
