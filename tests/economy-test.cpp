/*
 * Checks what a player owns and is given: balances and their limits, refills, multipliers, rewards
 * with their views, and loot tables. The economy tests build a real scope around a few made-up
 * resources and a clock that moves only when a test moves it, so times can be compared exactly.
 * They change balances through the store and then look at the returned receipt, the last update
 * and the news that was heard. The reward tests use the authored assets instead, and the loot
 * tests make their own tables.
 */
#include <gmock/gmock.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/LootTables/loot-tables.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Rewards/reward-views.h"
#include "tests/errors.h"
#include "tests/hand-clock.h"
#include "tests/make.h"
#include "tests/own-data.h"

namespace Talvero::Commons {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

struct EconomyTest : testing::Test, OwnData {
  EconomyTest() {
    // The order matters, as the lines below go by index: gold is capped at 1000, energy gains by
    // itself every 1800 seconds while below 5, and score is transient. Gems keep the defaults.
    for (const char* id : {"gold", "energy", "gems", "score"}) resources->resources.emplace_back().Id = id;
    resources->resources[0].MaxAmount = 1000;
    resources->resources[1].FillRateSeconds = 1800;
    resources->resources[1].ReplenishThreshold = 5;
    resources->resources[3].Type = ResourceType::TransientResource;
    Open();
  }
  // Can be called again after Dispose to act as a new start: resources and clock stay the same,
  // while the store and its listeners are made anew.
  void Open() {
    scope = Scope::Build(nullptr, [&](Builder& builder) {
      builder.RegisterInstance(resources);
      builder.RegisterInstance(clock);
      builder.Register<News>();
      Persistence::JsonBindings::Configure(builder);
      Players::PlayerBindings::Configure(builder);
      PlayerResourceBindings::Configure(builder);
    });
    store = scope->Get<PlayerResourceHandler>();
    store->PlayerResourceUpdated.Add(*clock, [this](const PlayerResourceUpdate& update) { last = update; });
    scope->Get<News>()->On<CurrencyChange>().Add(*clock, [this](const CurrencyChange& change) {
      // Lets a test choose a failing listener by the source of its change. It throws before
      // anything is added to heard.
      if (change.Source == "nowhere") throw std::runtime_error("a listener that fails");
      heard.push_back(change.ChangeType + " " + std::to_string(change.ChangeAmount));
    });
  }
  ~EconomyTest() override { scope->Dispose(); }

  int Amount(const char* id) const {
    // A resource without a balance gives -1, which tells it from one with a balance of 0.
    const auto balance = store->GetPlayerResource(id);
    return balance ? balance->Amount : -1;
  }
  // Needs an existing balance of energy, since the result isn't checked for null.
  std::optional<DateTime> Refill() const { return store->GetPlayerResource("energy")->NextRefill; }

  const std::shared_ptr<ConfigAssetResourceRepository> resources = std::make_shared<ConfigAssetResourceRepository>();
  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>(MakeDate(2026, 5, 4, 13h + 7min + 9s));
  std::vector<std::string> heard;
  std::shared_ptr<Scope> scope;
  std::shared_ptr<PlayerResourceHandler> store;
  PlayerResourceUpdate last;
};

// Spending 50 of 30 gold takes 30: the receipt holds what really changed, while the update still
// tells the -50 that was asked for. From 0, adding 5000 stops at the cap of 1000. Gems have no cap
// set, yet adding to the greatest int must not overflow. An unknown resource gives no receipt.
TEST_F(EconomyTest, BalancesStayWithinTheirBounds) {
  EXPECT_EQ(store->Update("diamonds", 5), nullptr);
  store->Update("gold", 30);
  const auto spent = store->Update("gold", -50);
  EXPECT_EQ(spent->Delta(), -30);
  EXPECT_EQ(last.Delta, -50);
  EXPECT_EQ(Amount("gold"), 0);
  EXPECT_EQ(store->Update("gold", 5000)->Delta(), 1000);
  store->Update("gems", std::numeric_limits<int>::max());
  store->Update("gems", 100);
  EXPECT_EQ(Amount("gems"), std::numeric_limits<int>::max()) << "the richest player loses nothing";
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(EconomyTest, WhatAnAnimationShowsIsLeftOutUntilItArrives) {
  store->Update("gold", 20);
  const auto receipt = store->Update("gold", 100, {.needsConfirmation = true, .payload = "chest"});
  EXPECT_EQ(last.NewValue, 120);
  EXPECT_EQ(last.AdjustedValue, 20);
  const auto pending = scope->Get<PendingReceipts>();
  std::vector<std::shared_ptr<const TransactionReceipt>> receipts;
  // True only says that gold has pending receipts. The payload then filters the list, so it can be
  // empty all the same.
  EXPECT_TRUE(pending->TryGetReceipts("gold", receipts, "other"));
  EXPECT_TRUE(receipts.empty());
  EXPECT_TRUE(pending->TryGetReceipts("gold", receipts));
  EXPECT_THAT(receipts, ElementsAre(receipt));
  pending->Confirm(receipt);
  EXPECT_EQ(store->GetAdjustedResourceAmount("gold"), 120);
  EXPECT_TRUE(receipt->Id.starts_with("0504010509_")) << receipt->Id;
}

// A spend from 5 to 4 starts a refill 30 minutes ahead. Ten minutes later, a spend to 3 leaves
// that time alone, but a gain back to 4 sets a full 30 minutes from now. At 8 there is nothing to
// refill.
TEST_F(EconomyTest, EnergyRefillsFromTheFirstSpend) {
  store->Update("energy", 5);
  EXPECT_FALSE(Refill());
  store->Update("energy", -1);
  const DateTime first = clock->now + 30min;
  EXPECT_EQ(Refill(), first);
  clock->now += 10min;
  store->Update("energy", -1);
  EXPECT_EQ(Refill(), first) << "a further spend doesn't start it anew";
  store->Update("energy", 1);
  EXPECT_EQ(Refill(), clock->now + 30min);
  store->Update("energy", 4);
  EXPECT_FALSE(Refill()) << "nothing refills above the threshold";
}

TEST_F(EconomyTest, InfiniteResourcesAreNotSpent) {
  const auto multipliers = scope->Get<PlayerResourceMultiplierHandler>();
  store->Update("energy", 3);
  // A multiplier of 0 means infinite. Spends are then refused with a null receipt, while gains
  // still count. It lasts 60 seconds and 10 of grace: at 65 a spend is still refused, at 71 it is
  // taken.
  multipliers->AddMultiplier("energy", 0, 60, true);
  EXPECT_EQ(store->Update("energy", -1, {.changeContext = ResourceChangeContext{.Source = "play"}}), nullptr);
  EXPECT_EQ(store->Update("energy", 2)->Delta(), 2);
  clock->now += 65s;
  EXPECT_EQ(store->Update("energy", -1), nullptr) << "10 seconds of grace";
  clock->now += 6s;
  EXPECT_EQ(store->Update("energy", -1)->Delta(), -1);
  EXPECT_THAT(heard, ElementsAre("Spent 1"));
}

// Stacking adds the times and keeps the greater multiplier: 600 and 3600 seconds make 70 minutes
// at 3. An expired one adds nothing, so the next begins from now. Without stacking the time is
// replaced, leaving 30 seconds and not 90.
TEST_F(EconomyTest, TimesOfInfinityStack) {
  const auto multipliers = scope->Get<PlayerResourceMultiplierHandler>();
  multipliers->AddMultiplier("energy", 3, 600, false);
  EXPECT_EQ(multipliers->AddMultiplier("energy", 2, 3600, true)->Multiplier, 3);
  EXPECT_EQ(multipliers->TryGetMultiplier("energy")->ExpirationTime, clock->now + 70min);
  clock->now += 24h;
  EXPECT_EQ(multipliers->TryGetMultiplier("energy"), nullptr);
  EXPECT_EQ(multipliers->AddMultiplier("energy", 2, 60, true)->ExpirationTime, clock->now + 60s);
  EXPECT_EQ(multipliers->AddMultiplier("energy", 1, 30, false)->ExpirationTime, clock->now + 30s);
}

TEST_F(EconomyTest, TellsOfMultipliersThatNoAnimationShows) {
  const auto multipliers = scope->Get<PlayerResourceMultiplierHandler>();
  std::vector<int> told;
  multipliers->MultiplierUpdated.Add(*clock, [&](const std::string&, int multiplier) { told.push_back(multiplier); });
  multipliers->AddMultiplier("energy", 3, 60, false);
  multipliers->AddMultiplier("energy", 2, 60, true);
  // Only prepared, for an animation to show later, so its 4 is not told. The second 3 comes from
  // adding a 2 to the running 3.
  multipliers->PrepareMultiplier("energy", 4, 60, false, "");
  EXPECT_THAT(told, ElementsAre(3, 3)) << "the greater one counts";
}

TEST_F(EconomyTest, AFailingListenerCostsNothing) {
  store->PlayerResourceUpdated.Add(
      *clock, [](const PlayerResourceUpdate&) { throw std::runtime_error("a wallet that fails"); });
  EXPECT_EQ(store->Update("gold", 50, {.changeContext = ResourceChangeContext{.Source = "nowhere"}})->Delta(), 50);
  // One error for the wallet and one for the listener of news, and the change is made in spite of
  // both.
  EXPECT_EQ(TakeErrors(), 2);
}

TEST_F(EconomyTest, BalancesKnowAPlayerWhoseFileWasLost) {
  store->Update("gold", 50);
  // The balance has to be on the disk before the player's file and its copy are removed, as the
  // next scope reads it from there.
  Files::WriteDue();
  for (const char* file : {"Player_Store.json", "Player_Store.json.copy"})
    std::filesystem::remove(Files::Private() / file);
  scope->Dispose();
  Open();
  EXPECT_EQ(Amount("gold"), 50);
}

// Nothing is kept, so there is no receipt and no balance, only the update. Asking for a
// confirmation is an error of the caller and throws.
TEST_F(EconomyTest, TransientResourcesAreOnlyTold) {
  EXPECT_EQ(store->Update("score", 7), nullptr);
  EXPECT_EQ(last.AdjustedValue, 7);
  EXPECT_EQ(Amount("score"), -1);
  EXPECT_THROW(store->Update("score", 7, {.needsConfirmation = true}), std::logic_error);
}

// A time of infinity keeps its resource from being spent, so only energy may have one; and what refills by itself would
// miss its daily share.
TEST(Rewards, AreAuthoredSoThatNothingIsLost) {
  const auto resources = Assets::Load<ConfigAssetResourceRepository>("resources");
  for (const Resource& resource : resources->GetAll())
    EXPECT_FALSE(resource.FillRateSeconds && resource.DailyReplenishAmount) << resource.Id;
  for (const TimedReward& reward : Assets::Load<RewardCollection>("run-rewards")->timedRewards) {
    EXPECT_THAT(reward.AffectedResources, ElementsAre("energy")) << reward.Id;
    // 0 is the infinite multiplier. Without stacking, a second reward would replace the time that
    // is left instead of adding to it.
    EXPECT_TRUE(reward.Multiplier == 0 && reward.Stacking) << reward.Id;
  }
}

TEST(Rewards, GoByTheirIds) {
  // Without an id of its own, a reward gets one made from its resource and amount.
  EXPECT_EQ(ResourceReward("gold", 50).RewardId(), "dynamic_gold_50");
  const auto welcome =
      ReadJson<ResourceReward>(R"({"rewardId": "welcome", "resource": {"resourceId": "gold", "amount": 5}})");
  EXPECT_EQ(std::tuple(welcome.RewardId(), welcome.ResourceId, welcome.Amount), std::tuple("welcome", "gold", 5));
  EXPECT_EQ(FormatCurrencyAmount(999'999), "999999");
  EXPECT_EQ(FormatCurrencyAmount(1'234'567), "1.23M");
  // 1.005 has no exact binary form and lies slightly below it, so plain formatting to two digits
  // would give 1.00. Amounts below a million, negative ones included, are written out in full.
  EXPECT_EQ(FormatCurrencyAmount(1'005'000), "1.01M");
  EXPECT_EQ(FormatCurrencyAmount(-1'000'000), "-1000000");
}

// Each view with its authored template.
struct RewardViewsTest : testing::Test {
  ~RewardViewsTest() override {
    for (SceneObject* view : shown) Destroy(*view);
  }
  template <class TView>
  TView& Show(const Ref<TView>& source, const auto& reward, const RewardViewDisplayContext& context = {}) {
    // Works on a clone, so the authored template stays as it is. The clone is noted before it is
    // filled, so the destructor removes it even when Handle throws.
    TView& view = Clone(*source);
    shown.push_back(view.object);
    Make<RewardViewDisplayHandler>(resources)->Handle(view, reward, context);
    return view;
  }

  const std::shared_ptr<ConfigAssetResourceRepository> resources =
      Assets::Load<ConfigAssetResourceRepository>("resources");
  const std::shared_ptr<RewardViewObjects> views = Assets::Load<RewardViewObjects>("reward-views");
  std::vector<SceneObject*> shown;
};

TEST_F(RewardViewsTest, ResourcesShowHowMuch) {
  ResourceReward gold;
  gold.ResourceId = "gold";
  gold.Amount = 2'500'000;
  // Cloned first because the prefix is changed here. Show clones it once more, and the prefix goes
  // along.
  ResourceRewardView& withSign = Clone(*views->FlowResourceRewardView);
  shown.push_back(withSign.object);
  withSign.amountPrefix = "+";
  EXPECT_EQ(Show(Ref(&withSign), gold).amountText->text, "+x2.50M") << "the view's own prefix comes first";
  const auto& plain = Show(views->BasicResourceRewardView, gold, {.ShowPrefix = false});
  EXPECT_EQ(plain.amountText->text, "2.50M");
  EXPECT_EQ(plain.rewardImage->sprite, resources->Get("gold")->Icon);
  gold.ResourceId = "silver";
  EXPECT_THROW(Show(views->BasicResourceRewardView, gold), std::invalid_argument);
}

TEST_F(RewardViewsTest, TimesAreInfiniteOrMultiply) {
  TimedReward energy;
  energy.AffectedResources = {"energy"};
  // Two days, shown as 48h. No multiplier is set, which makes the reward infinite.
  energy.DurationInSeconds = 2 * 24 * 3600;
  const auto& infinite = Show(views->BasicTimedRewardView, energy, {.ShowDaysAsHours = true});
  EXPECT_TRUE(infinite.infiniteSymbol->IsActive());
  EXPECT_FALSE(infinite.multiplierText->object->IsActive());
  EXPECT_EQ(infinite.durationText->text, "48h");
  energy.Multiplier = 2;
  const auto& twice = Show(views->BasicTimedRewardView, energy);
  EXPECT_FALSE(twice.infiniteSymbol->IsActive());
  EXPECT_EQ(twice.multiplierText->text, "x2");
  // An icon of its own replaces that of the resource.
  energy.IconAddress = {"gem"};
  const auto& other = Show(views->BasicTimedRewardView, energy);
  EXPECT_EQ(other.rewardImage->sprite, Assets::Load<Sprite>("gem"));
  EXPECT_EQ(other.multiplierText->text, "");
}

// Both tables draw from the same seed and must agree at each step. Every destructive draw takes an
// entry out, so after three the first table has none left and throws. The configured entries are
// still three, as a table works on its own copy.
TEST(LootTables, DrawTheSameForTheSameSeed) {
  auto settings = std::make_shared<LootTableConfigCollection>();
  LootTableConfig& chest = settings->lootTables.emplace_back();
  chest.id = "chest";
  for (int i = 0; i < 3; ++i) chest.entries.push_back({.resourceRewards = {}, .timedRewards = {}, .weight = 1});
  const auto configs =
      std::make_shared<LootTableConfigProvider>(settings, std::make_shared<ConfiguredJsonSerializer>());
  const auto provider = Make<LootTableProvider>(configs, std::make_shared<Utilities::RandomFactory>());
  LootTable first = provider->GetLootTable("chest", "monday"), second = provider->GetLootTable("chest", "monday");
  for (int i = 0; i < 3; ++i)
    EXPECT_EQ(first.GetRewardDestructive().identifier, second.GetRewardDestructive().identifier);
  EXPECT_THROW(first.GetReward(), std::logic_error);
  EXPECT_EQ(chest.entries.size(), 3);
  EXPECT_THROW(provider->GetLootTable("box", ""), std::out_of_range);
  // The box was unknown a moment ago and threw; the remote text adds it without a new provider.
  configs->OnRemoteConfigUpdated("LootTableConfigCollection",
                                 {R"({"lootTables":[{"id":"box"}]})", RemoteConfigSource::Remote});
  EXPECT_NO_THROW(provider->GetLootTable("box", "")) << "a table from afar";
}

TEST(LootTables, DrawByWeight) {
  LootTableConfig chest;
  for (float weight : {3.0f, 0.0f, 1.0f})
    chest.entries.push_back({.resourceRewards = {}, .timedRewards = {}, .weight = weight});
  // The fixed seed makes each run draw alike. Weights 3 and 1 share 4000 draws as 3000 and 1000,
  // with a spread of about 27, so 150 is a wide margin. An entry of weight 0 must not come up at
  // all.
  LootTable table(chest, Utilities::RandomFactory().Create(7));
  std::map<float, int> drawn;
  for (int i = 0; i < 4000; ++i) ++drawn[table.GetReward().entry.weight];
  EXPECT_EQ(drawn[0], 0);
  EXPECT_NEAR(drawn[3], 3000, 150);
}

}  // namespace
}  // namespace Talvero::Commons
