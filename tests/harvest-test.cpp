// What the game does for the player while it is closed: the harvest and the club's daily gems, by a clock that jumps.
#include <gmock/gmock.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/preferences.h"
#include "engine/random.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "main-menu/Runtime/ClubCards/club-cards.h"
#include "tests/hand-clock.h"
#include "tests/hand-progress.h"
#include "tests/in-the-menu.h"
#include "tests/killed-games.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::Pair;

// A game whose harvest and cards can be changed, that keeps its records in memory.
struct HarvestTest : testing::Test {
  HarvestTest() {
    Files::SetData("");
    Preferences::DeleteAll();
    feature->IntervalSettings.Interval = 1h;
    feature->IntervalSettings.MaxAccumulationCount = 8;
    feature->IntervalSettings.Rewards = {ResourceReward("gold", 3)};
    Open();
  }
  ~HarvestTest() override {
    scope->Dispose();
    Preferences::DeleteAll();
    Files::SetData(before);
  }
  void Open() {
    if (scope) scope->Dispose();
    scope = Scope::Build(nullptr, [this](Builder& builder) {
      JsonBindings::Configure(builder);
      builder.Register<SteadyClock>().With(device);
      builder.Register<ScheduleProvider>();
      RegisterJsonConfig<TimeSettings>(builder);
      RegisterJsonConfig<ShopItemCollection>(builder);
      PlayerBindings::Configure(builder);
      CommonCostBindings::Configure(builder);
      builder.Register<InAppPurchaseRepository>().With(Files::Path());
      builder.Register<InAppPurchaseHistoryProvider>();
      builder.RegisterInstance(progress);
      RootRewardBindings::Configure(builder);
      RootIdleBindings::Configure(builder);
      RootClubCardBindings::Configure(builder);
      builder.RegisterInstance(feature);
    });
    harvest = scope->Get<IdleHarvestController>();
    harvests = scope->Get<IdleHarvestRepository>();
    cards = scope->Get<ClubCardsStatusProvider>();
    claims = scope->Get<DailyGemsHistoryRepository>();
    clock = scope->Get<IDateTimeProvider>();
  }
  static std::vector<std::pair<std::string, int>> Amounts(const IdleHarvestRewards& rewards) {
    std::vector<std::pair<std::string, int>> amounts;
    for (const ResourceReward& one : rewards.ResourceRewards) amounts.emplace_back(one.ResourceId, one.Amount);
    for (const GachaReward& one : rewards.GachaRewards) amounts.emplace_back(one.Id, one.Pulls);
    return amounts;
  }

  const std::filesystem::path before = Files::Data();
  const std::shared_ptr<HandClock> device = std::make_shared<HandClock>();
  const std::shared_ptr<HandProgress> progress = std::make_shared<HandProgress>();
  const std::shared_ptr<IdleHarvestFeatureConfiguration> feature = std::make_shared<IdleHarvestFeatureConfiguration>();
  std::shared_ptr<Scope> scope;
  std::shared_ptr<IdleHarvestController> harvest;
  std::shared_ptr<IdleHarvestRepository> harvests;
  std::shared_ptr<ClubCardsStatusProvider> cards;
  std::shared_ptr<DailyGemsHistoryRepository> claims;
  std::shared_ptr<IDateTimeProvider> clock;
};

TEST_F(HarvestTest, FillsByIntervalsAndGoesOnWithTheOneThatHasBegun) {
  EXPECT_FALSE(harvest->ActiveFeature());
  EXPECT_EQ(harvest->GetAccumulatedCount(), 0);
  harvest->OnFeatureActivated("idle_harvest");
  struct {
    TimeSpan away;
    int loads;
    TimeSpan left;  // until the next load, once these are claimed
  } const cases[] = {{150min, 2, 30min}, {29min, 0, 1min}, {1min, 1, 1h}, {3h, 3, 1h}, {10h + 15min, 8, 45min}};
  for (const auto& [away, loads, left] : cases) {
    device->now += away;
    EXPECT_EQ(harvest->GetAccumulatedCount(), loads);
    EXPECT_EQ(harvest->GetTimeUntilNextClaim().has_value(), loads < 8);
    const auto rewards = Amounts(harvest->ClaimAccumulatedRewards());
    if (loads == 0)
      EXPECT_TRUE(rewards.empty());
    else
      EXPECT_THAT(rewards, ElementsAre(Pair("gold", 3 * loads)));
    EXPECT_EQ(harvest->GetTimeUntilNextClaim(), left);
  }
  feature->IntervalSettings.Interval = {};
  EXPECT_EQ(harvest->GetAccumulatedCount(), 0);
  EXPECT_TRUE(harvest->ClaimAccumulatedRewards().ResourceRewards.empty());
}

TEST_F(HarvestTest, AddsUpWhatFormulasBring) {
  const auto gold = std::make_shared<WorldProgressRewardFormula>();
  gold->ResourceId = "gold";
  gold->BaseAmount = 1;
  gold->Multiplier = 2;
  gold->WorldProgressDivider = 1;
  const auto surprise = std::make_shared<WorldProgressGachaRewardFormula>();
  surprise->GachaId = "lucky_bag";
  surprise->WorldProgressMultiplier = 0.2f;
  feature->IntervalSettings.RewardFormulas = {gold, std::make_shared<IRewardFormula>()};  // the second has no kind
  feature->IntervalSettings.GachaRewardFormulas = {surprise};
  feature->QuickHarvestSettings.IntervalRewardMultiplier = 1.5f;
  EXPECT_TRUE(harvest->GetQuickHarvestRewards().ResourceRewards.empty());
  harvest->OnFeatureActivated("idle_harvest");
  progress->world = 2;
  device->now += 1h;
  EXPECT_THAT(Amounts(harvest->GetAccumulatedRewards()), ElementsAre(Pair("gold", 3 + 5)));
  device->now += 4h;
  EXPECT_THAT(Amounts(harvest->GetAccumulatedRewards()),
              ElementsAre(Pair("gold", 5 * 8), Pair("idle_harvest_lucky_bag", 2)));
  EXPECT_THAT(Amounts(harvest->GetQuickHarvestRewards()), ElementsAre(Pair("gold", 4 + 8), Pair(testing::_, 1)))
      << "halves round to even";
}

TEST(RewardFormulasTest, GrowWithTheWorlds) {
  const WorldProgressRewardFormula formula;
  const std::pair<int, int> cases[] = {{0, 3000}, {2, 3000}, {3, 4000}, {6, 5000}, {10, 5000}, {14, 7000}};
  for (const auto& [index, amount] : cases) EXPECT_EQ(formula.Amount(index), amount) << index;
  EXPECT_FLOAT_EQ(WorldProgressGachaRewardFormula().Pulls(10), 0.5f);
}

// --- the club

struct ClubTest : HarvestTest {
  void Buy(const std::string& product) const {
    const auto purchase = std::make_shared<InAppPurchase>();
    purchase->Id = Guid::New();
    purchase->ProductId = product;
    purchase->PlayerId = scope->Get<LocalPlayerProvider>()->LocalPlayerId();
    purchase->PurchaseDate = device->now;
    scope->Get<InAppPurchaseRepository>()->Create(purchase);
  }
  void Claim(const std::string& card) const {
    const auto claim = std::make_shared<DailyGemsHistory>();
    claim->Id = card;
    claim->LastClaimed = clock->UtcNow();
    claims->Update(claim);
  }
};

TEST_F(ClubTest, CardsPayOnceADayForAsLongAsTheyLast) {
  using enum DailyGemsClaimStatus;
  EXPECT_EQ(cards->GetClaimStatus("friends_card"), Claimable);
  EXPECT_EQ(cards->GetClaimStatus("gold_card"), NotClaimable);
  Buy("gold_card");
  EXPECT_EQ(cards->GetClaimStatus("gold_card"), Claimable);
  EXPECT_EQ(cards->TryGetExpiry("gold_card"), device->now + std::chrono::days(30));

  device->now = MakeDate(2026, 5, 5, 23h + 59min);
  Claim("gold_card");
  EXPECT_EQ(cards->GetClaimStatus("gold_card"), Claimed);
  device->now += 1min;
  EXPECT_EQ(cards->GetClaimStatus("gold_card"), Claimable) << "a new day begins at midnight";
  Claim("gold_card");
  EXPECT_EQ(cards->GetClaimStatus("gold_card"), Claimed) << "also when it was claimed in its first moment";
  device->now += 1h;
  EXPECT_EQ(cards->GetRemainingTime("gold_card"), 23h);

  device->now += std::chrono::days(30);
  EXPECT_EQ(cards->GetClaimStatus("gold_card"), NotClaimable);
  EXPECT_FALSE(cards->TryGetExpiry("gold_card"));
}

// --- a player who does what he can to get more

// He claims at any time, turns the device's clock, starts the game again or kills it. A game that is killed has stored
// all of its last frame; whatever came later never happened.
struct StormTest : ClubTest {
  struct Stored {
    DateTime harvested;
    std::map<std::string, DateTime> cards;
    int gameTime = 0, deviceTime = 0;
    int64_t loads = 0;       // that were paid
    DateTime claimed;        // and when the last ones were
    int64_t lastPeriod = 0;  // for which a card has paid
  };
  static constexpr TimeSpan Interval = 20h;

  Stored Store() const {
    Stored stored = state;
    stored.harvested = harvests->Get()->LastHarvestTime;
    for (const auto& claim : claims->GetAll()) stored.cards[claim->Id] = claim->LastClaimed;
    stored.gameTime = Preferences::GetInt("GameTime");
    stored.deviceTime = Preferences::GetInt("DeviceTime");
    return stored;
  }
  void StartAgain(const Stored& stored) {
    Preferences::SetInt("GameTime", stored.gameTime);
    Preferences::SetInt("DeviceTime", stored.deviceTime);
    Open();
    const auto progress = std::make_shared<IdleHarvestProgress>();
    progress->LastHarvestTime = stored.harvested;
    harvests->CreateOrUpdate(progress);
    for (const auto& [card, time] : stored.cards) {
      const auto claim = std::make_shared<DailyGemsHistory>();
      claim->Id = card;
      claim->LastClaimed = time;
      claims->Create(claim);
    }
    state = stored;
  }

  // Loads grow at fixed moments from the first day on, whenever they are claimed.
  int64_t GrownUntil(DateTime time) const { return (time - start) / Interval; }
  void ClaimLoads() {
    const int64_t due = std::clamp<int64_t>(GrownUntil(clock->UtcNow()) - GrownUntil(state.claimed), 0, 3);
    const IdleHarvestRewards rewards = harvest->ClaimAccumulatedRewards();
    const int64_t paid = rewards.ResourceRewards.empty() ? 0 : rewards.ResourceRewards[0].Amount;
    ASSERT_EQ(paid, due);
    state.loads += paid;
    state.claimed = std::max(state.claimed, clock->UtcNow());
    ASSERT_LE(state.loads, GrownUntil(state.claimed));
  }
  void ClaimGems() {
    const int64_t period = (clock->UtcNow() - MakeDate(1970, 1, 1)) / TimeSpan(24h);
    const bool isDue = period > state.lastPeriod;
    ASSERT_EQ(cards->GetClaimStatus("friends_card") == DailyGemsClaimStatus::Claimable, isDue);
    if (!isDue) return;
    Claim("friends_card");
    state.lastPeriod = period;
  }

  const DateTime start = device->now;
  Stored state;
};

TEST_F(StormTest, NobodyIsPaidTwiceForTheSameTimeNorLessThanIsDue) {
  feature->IntervalSettings.Interval = Interval;
  feature->IntervalSettings.MaxAccumulationCount = 3;
  feature->IntervalSettings.Rewards = {ResourceReward("gold", 1)};
  Random::Seed(1);
  state.harvested = state.claimed = start;
  StartAgain(state);
  Stored lastFrame = Store();
  for (int i = 0; i < 1'000'000 && !HasFatalFailure(); ++i) {
    const int chance = Random::Range(0, 10'000);
    if (chance < 2) {
      StartAgain(lastFrame);  // killed
    } else if (chance < 4) {
      StartAgain(Store());
    } else if (chance < 20) {
      device->now += std::chrono::hours(Random::Range(-200, 200));  // somebody sets the clock
    } else if (chance < 5000) {
      device->now += std::chrono::seconds(Random::Range(0, 3600 * 3));
    } else if (chance < 8000) {
      ClaimLoads();
    } else {
      ClaimGems();
    }
    if (chance % 4 == 0) lastFrame = Store();
  }
}

// --- in the menu

struct HarvestMenuTest : InTheMenu {
  void SetUp() override {
    The<IGameProgressController>().FinishCurrentWorld();
    The<Metagame::Commons::FeatureAccessTracker>().RecordSeenFtue("growth_ftue_completed");
    OpenMenu();
    The<QuestMessageBus>().Progress.Add(The<QuestMessageBus>(), [this](QuestType type, int) {
      if (type == QuestType::ClaimHarvestRewards || type == QuestType::QuickHarvestRewards) told.push_back(type);
    });
  }
  static int Amount(std::string_view resource) { return Balances().GetAdjustedResourceAmount(resource); }
  static int Owned(std::string_view resource) { return Balances().GetPlayerResource(resource)->Amount; }
  static void Open(std::string_view button) {
    Click(button);
    Frames(40);
  }
  std::vector<QuestType> told;
};

TEST_F(HarvestMenuTest, TheCartIsEmptiedIntoThePurseWithinOneFrame) {
  const auto progress = The<IdleHarvestRepository>().Get();
  ASSERT_TRUE(progress) << "the first beaten world brings the cart";
  const DateTime before = progress->LastHarvestTime -= 45h;
  const int gold = Owned("gold");
  Open("Harvest");
  EXPECT_FALSE(Sees("It grows"));
  Click("Claim");
  EXPECT_TRUE(Sees("It grows"));
  EXPECT_EQ(progress->LastHarvestTime, before + 40h);
  EXPECT_EQ(Owned("gold"), gold + 6000);
  Click("Claim");
  EXPECT_EQ(Owned("gold"), gold + 6000);
  EXPECT_THAT(told, ElementsAre(QuestType::ClaimHarvestRewards));
}

TEST_F(HarvestMenuTest, AQuickHarvestCountsOnlyOnceItIsPaid) {
  Open("Harvest");
  Open("Quick");
  const int gold = Owned("gold");
  Balances().Update("gems", 100 - Amount("gems"));
  Click("quick-harvest-cost");
  EXPECT_TRUE(told.empty());
  EXPECT_EQ(Owned("gold"), gold);
  Balances().Update("gems", 200);
  Frames(2);
  Click("quick-harvest-cost");
  EXPECT_THAT(told, ElementsAre(QuestType::ClaimHarvestRewards, QuestType::QuickHarvestRewards));
  EXPECT_EQ(Owned("gold"), gold + 6000);
  EXPECT_EQ(Owned("gems"), 180);
}

TEST_F(HarvestMenuTest, TheGoldCardBringsHealthAndGemsAtOnceAndEachDay) {
  const int gems = Owned("gems"), health = The<IStatProvider>().Get<int>(StatIds::MAX_HEALTH);
  Open("Club");
  Open("Buy");
  Click("Pay");  // in the device's store
  Frames(200);
  EXPECT_EQ(Owned("gems"), gems + 300);
  EXPECT_GT(The<IStatProvider>().Get<int>(StatIds::MAX_HEALTH), health);
  EXPECT_EQ(The<ClubCardsStatusProvider>().GetClaimStatus("gold_card"), DailyGemsClaimStatus::Claimable);
}

TEST_F(HarvestMenuTest, WhoLacksTheCurrencyOfACardIsShownWhereItIsSold) {
  const auto price = std::make_shared<CurrencyCost>();
  price->Id = "gold_card";
  price->ResourceId = "gems";
  price->Amount = 100000;
  for (ShopItemConfig& item : The<ShopItemCollection>().Items)
    if (item.Id == price->Id) item.Cost = price;
  Open("Club");
  Open("Buy");
  EXPECT_TRUE(Sees("Offers"));
}

TEST_F(HarvestMenuTest, TheClubPaysItsGemsOnceADay) {
  const int gems = Owned("gems");
  Open("Club");
  Click("Claim");
  EXPECT_FALSE(ButtonCalled("Claim"));
  EXPECT_EQ(Owned("gems"), gems + 10);
}

// All that is his or waits for him, in gold: what a claim moves from one side to the other, and what a quick harvest
// costs.
static int Wealth() {
  const int loads = The<IdleHarvestController>().GetAccumulatedCount();
  const int waiting = The<ClubCardsStatusProvider>().GetGemsToClaim();
  return HarvestMenuTest::Owned("gold") + 3000 * loads + 50 * (HarvestMenuTest::Owned("gems") + waiting);
}

TEST_F(HarvestMenuTest, AGameThatIsKilledWhileItPaysHasPaidAllOrNothing) {
  The<IdleHarvestRepository>().Get()->LastHarvestTime -= 45h;
  The<IdleHarvestRepository>().CreateOrUpdate(The<IdleHarvestRepository>().Get());
  Balances().Update("gems", 200);
  Frames(2);
  const int wealth = Wealth();
  std::vector<Files::Path> kills;
  BeforeEachFile([&] {
    kills.push_back(before / fmt::format("killed-harvest-{}", kills.size()));
    std::filesystem::remove_all(kills.back());
    std::filesystem::copy(folder, kills.back(), std::filesystem::copy_options::recursive);
  });
  Open("Harvest");
  Open("Claim");
  Open("Quick");
  Open("quick-harvest-cost");
  StartGame();
  Open("Club");
  Open("Claim");
  BeforeEachFile(nullptr);
  EXPECT_EQ(Wealth(), wealth);
  EXPECT_GT(kills.size(), 5u);
  for (const Files::Path& killed : kills) {
    Application::Close();
    Files::SetData(killed);
    StartGame();
    EXPECT_EQ(Wealth(), wealth) << killed;
    Application::Close();
    std::filesystem::remove_all(killed);
  }
}

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
