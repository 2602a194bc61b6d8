// Purchases for real money and adverts, from the tap to what the player owns.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/shop-purchaser.h"
#include "engine/application.h"
#include "metagame/Runtime/Ads/ad-button.h"
#include "metagame/Runtime/Ads/ad-service.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Ads/debug-ads.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Purchasing/restore-purchases.h"
#include "platform/trial-store.h"
#include "tests/errors.h"
#include "tests/hand-clock.h"
#include "tests/hand-store.h"
#include "tests/market.h"
#include "tests/own-data.h"
#include "tests/purchase-storm.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame {
namespace {

using namespace std::chrono_literals;
using namespace Talvero::Commons;
using testing::ElementsAre;
using testing::IsEmpty;

// Adverts that do nothing by themselves: they note what they were asked for, and a test tells with
// Tell what has become of it. So each order of events can be played, also those that a network
// should not send.
struct HandAds final : virtual Service, IAdService {
  Task<bool> InitializeAsync() override { co_return true; }
  void LoadAd(std::string placementId, PlacementType) override { asked.push_back(placementId); }
  bool IsAdReady(std::string_view) const override { return ready; }
  void ShowAd(std::string placementId) override { shown.push_back(placementId); }
  void CreateBanner(std::string, Color) override {}
  void SetBannerVisible(std::string placementId, bool visible) override { bannerIsVisible = visible; }
  void ShowDebugger() override {}
  Event<const AdNotice&>& Notified() override { return notified; }
  void Tell(AdEvent what, std::string placementId = "free_gems") {
    notified.Raise({.What = what, .PlacementId = std::move(placementId)});
  }
  std::vector<std::string> asked, shown;
  bool ready = true, bannerIsVisible = false;
  Event<const AdNotice&> notified;
};

// A short one; the program many-purchases plays it for longer. Named so, it runs while this program is small.
TEST(PurchasesDeathTest, NothingIsLostOrGivenTwice) {
  // In memory, because the storm writes a great many files, and named after the process, so that
  // two runs at once don't share a folder. The storm moves the game's data there, so the former
  // place is kept and set again at the end.
  const Files::Path before = Files::Data(), folder = fmt::format("/dev/shm/drenwick-purchases-{}", getpid());
  // Expected rather than asserted, so that the folder is removed after a failure too.
  EXPECT_THAT(PlayPurchaseStorm(folder, 100, 7).faults, IsEmpty());
  std::filesystem::remove_all(folder);
  Files::SetData(before);
}

// The clock, the store and the adverts stay the same for a whole test, while Open makes a new game
// on the same data. So a test can end the game at any point and see what it remembers.
struct PurchasesTest : testing::Test, OwnData {
  PurchasesTest() { Open(); }
  void Open() {
    // Let go first, since a plain assignment would build the new game while the old one still
    // lives.
    game = nullptr;
    game = OpenMarket({store, ads, clock});
    Frames(2);
  }
  static void Frames(int count) {
    // A tenth of a second each, so ten frames are a second of the game's time.
    for (int i = 0; i < count; ++i) Application::Frame(0.1);
  }
  // Two seconds until the goods are on show, a tap, and four seconds until they have gone and the
  // next may come.
  static void TakeRewards() {
    Frames(20);
    TapRewards();
    Frames(40);
  }
  int Amount(const char* id) const {
    const auto balance = game->Get<PlayerResourceHandler>()->GetPlayerResource(id);
    return balance ? balance->Amount : 0;
  }
  size_t Records() const { return game->Get<InAppPurchaseRepository>()->GetAll().size(); }
  // Tells of an order whether or not anybody has asked for one, as a store does with what was paid
  // for earlier.
  void Deliver(const char* product, const char* transaction) const {
    store->pending.Raise({{product}, transaction, "receipt"});
  }

  // A fixed moment, which the transaction ids and the dates of the records are compared with.
  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>(MakeDate(2024, 3, 5, 14h + 7min + 9s));
  const std::shared_ptr<HandStore> store = std::make_shared<HandStore>();
  const std::shared_ptr<HandAds> ads = std::make_shared<HandAds>();
  std::shared_ptr<Scope> game;
};

TEST_F(PurchasesTest, GoodsComeOnceHoweverOftenTheStoreTells) {
  const int gems = Amount("gems");
  const auto purchase = BuyAsync(game, "gems_handful");
  Frames(3);
  EXPECT_THAT(store->asked, ElementsAre("gems_handful"));
  // Asking the store gives nothing yet. The gems come with its answer.
  EXPECT_EQ(Amount("gems"), gems);
  // Told twice before the game has run a frame, so it can't rely on having finished the first.
  for (int i = 0; i < 2; ++i) Deliver("gems_handful", "1");
  Frames(1);
  EXPECT_EQ(Amount("gems"), gems + 100);
  EXPECT_THAT(store->confirmed, testing::Each("1"));
  TakeRewards();
  EXPECT_TRUE(purchase.Result());

  Deliver("gems_handful", "1");
  Frames(1);
  // After this the game knows of the order from its stored records alone.
  Open();
  Deliver("gems_handful", "1");
  Frames(1);
  EXPECT_EQ(Amount("gems"), gems + 100);
  EXPECT_EQ(Records(), 1);
  // Four deliveries, four confirmations, though the goods came once: a store that tells again
  // hasn't heard the first answer, and without another it would go on telling.
  EXPECT_THAT(store->confirmed, ElementsAre("1", "1", "1", "1")) << "it hadn't heard that the player has them";
  const auto record = game->Get<InAppPurchaseHistoryProvider>()->GetLatestPurchase("gems_handful");
  EXPECT_EQ(record->PurchaseDate, clock->now);
  EXPECT_FLOAT_EQ(record->DollarAmount, 1.99f);
}

// Stands for any failure while the goods are shown.
struct BrokenOverlays final : virtual Service, UI::IRotatingOverlayLogger {
  void AddToLog(std::string) override { throw std::runtime_error("no overlay opens"); }
};

TEST_F(PurchasesTest, WhatCantBeShownIsGivenOnceAllTheSame) {
  game = nullptr;
  game = OpenMarket({store, ads, clock, std::make_shared<BrokenOverlays>()});
  Frames(2);
  const int gems = Amount("gems");
  const auto purchase = BuyAsync(game, "gems_handful");
  Deliver("gems_handful", "1");
  Frames(2);
  // Goods are given before they are shown, so a display that fails costs the player nothing, and
  // the purchase still comes to its end.
  EXPECT_TRUE(purchase.Result());
  EXPECT_EQ(Amount("gems"), gems + 100);
  // The adjusted amount leaves out what is still to be shown. As nothing will be shown here, it
  // must not hold the gems back for good.
  EXPECT_EQ(game->Get<PlayerResourceHandler>()->GetAdjustedResourceAmount("gems"), gems + 100) << "purses show it";
  EXPECT_THAT(store->confirmed, ElementsAre("1"));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(PurchasesTest, WhatWasPaidForEarlierIsGivenLater) {
  const int keys = Amount("hero_keys");
  // Nobody is waiting for these two, so the game has to give them by itself.
  Deliver("starter_bundle", "1");
  Deliver("gems_handful", "2");
  Frames(1);
  EXPECT_EQ(Amount("hero_keys"), keys + 10);
  // The second order is held until the goods of the first were tapped away.
  EXPECT_THAT(store->confirmed, ElementsAre("1")) << "one after the other";
  TakeRewards();
  EXPECT_THAT(store->confirmed, ElementsAre("1", "2"));
  // The bundle may be bought once, and the one given without a request uses that up. The answer is
  // there at once, without the store being asked.
  EXPECT_EQ(BuyAsync(game, "starter_bundle").Result(), false) << "it counts as the one that may be bought";
}

TEST_F(PurchasesTest, WhatIsBoughtWhileOtherGoodsAreShownCountsOnce) {
  Deliver("gems_handful", "1");
  Frames(1);
  // Bought while the gems of the first order are still on show, so its own goods have to wait for
  // their turn.
  const auto purchase = BuyAsync(game, "remove_ads");
  Deliver("remove_ads", "2");
  for (int i = 0; i < 2; ++i) TakeRewards();
  EXPECT_TRUE(purchase.Result());
  EXPECT_THAT(store->confirmed, ElementsAre("1", "2"));
  const auto bought = game->Get<CostHistoryRepository>()->Get({"remove_ads", "remove_ads"});
  // The purchase is seen both by the one who asked and by the one who hands out goods in turn, yet
  // it may enter the history once.
  EXPECT_EQ(bought->TotalTimesPurchased, 1);
}

TEST_F(PurchasesTest, WhatArrivesInOneFrameIsNotMistakenForLeftovers) {
  // Both purchases wait at the same time, and both orders arrive before another frame runs. Each
  // has to reach the one who asked for it instead of being handled as an order from an earlier
  // game.
  const auto first = BuyAsync(game, "remove_ads"), second = BuyAsync(game, "gems_handful");
  Deliver("remove_ads", "1");
  Deliver("gems_handful", "2");
  TakeRewards();
  EXPECT_TRUE(first.Result());
  EXPECT_TRUE(second.IsDone());
}

TEST_F(PurchasesTest, ADealForMoneyIsPaidForEachTime) {
  const auto price = std::make_shared<RealMoneyCost>();
  // The same product that the shop sells as gems. What is given depends on where it was bought, so
  // here it must be 7 gold and no gems.
  price->Id = price->StoreProductId = "gems_handful";
  // Two purchases in all.
  price->Limits = CostLimits{2, {}};
  game->Get<DealCollection>()->Deals.push_back(
      {.DealId = "money", .Costs = {price}, .Rewards = {ResourceReward("gold", 7)}});
  const int before = Amount("gold"), gems = Amount("gems");
  const auto buy = [&] { return game->Get<DealPurchasingService>()->Purchase("money", "test", 0); };
  for (const char* transaction : {"1", "2"}) {
    const auto purchase = buy();
    Frames(2);
    // Neither given nor failed while the store is silent.
    EXPECT_FALSE(purchase.IsDone());
    Deliver("gems_handful", transaction);
    Frames(2);
    EXPECT_EQ(purchase.Result(), DealPurchaseResult::Purchased);
  }
  // The limit is checked before the store is asked, so the refusal is there without a frame or a
  // delivery.
  EXPECT_EQ(buy().Result(), DealPurchaseResult::Failed) << "no more than twice";
  EXPECT_EQ(Amount("gold"), before + 14);
  EXPECT_EQ(Amount("gems"), gems) << "only the deal is given";
  EXPECT_THAT(store->confirmed, ElementsAre("1", "2"));
  EXPECT_EQ(Records(), 2);
}

// The game has ended before the store answered, or before the thing was given: an event takes a while to load.
TEST_F(PurchasesTest, SpecialsAreGivenOnlyWhereTheyAreSold) {
  for (ShopItemConfig& item : game->Get<ShopItemCollection>()->Items)
    if (item.Id == "gems_handful") item.Category = ShopConstants::Specials;
  const auto price = std::make_shared<RealMoneyCost>();
  price->Id = price->StoreProductId = "gems_handful";
  const int gems = Amount("gems");
  Deliver("gems_handful", "1");
  Frames(5);
  // The order that is waiting already serves as the payment, so the player isn't asked for money
  // again.
  const auto payment = game->Get<CostController>()->ConsumeAsync(price, "event");
  EXPECT_EQ(payment.Result().Outcome, CostConsumeOutcome::Success) << "no second payment";
  Frames(5);
  EXPECT_EQ(Amount("gems"), gems);
  // The payment was accepted, but the goods are still to come. Confirming now would lose them if
  // the game ended before.
  EXPECT_THAT(store->confirmed, IsEmpty());
  // Called by the seller once the goods are given, and this is what lets the store hear of it.
  game->Get<InAppController>()->SettlePayment(*price, "event");
  Frames(1);
  EXPECT_THAT(store->confirmed, ElementsAre("1"));
}

TEST_F(PurchasesTest, WhoWaitsNoLongerGetsHisGoodsAllTheSame) {
  const int gems = Amount("gems");
  const auto purchase = game->Get<ShopPurchaser>()->Purchase("gems_handful");
  // Ten seconds without an answer are no failure yet.
  Frames(100);
  EXPECT_FALSE(purchase.IsDone()) << "the store may still answer";
  // Ends the waiting, not the order: the purchase returns without success and with a title that
  // says so, and the goods still come when the store tells of them.
  game->Get<InAppController>()->StopWaiting();
  EXPECT_FALSE(purchase.Result().Success());
  EXPECT_EQ(purchase.Result().FailTitle, "Still on its way!");
  Deliver("gems_handful", "1");
  Frames(1);
  EXPECT_EQ(Amount("gems"), gems + 100);
}

TEST_F(PurchasesTest, ACartIsGivenPieceByPieceAlsoWhenTheGameEndsBetween) {
  const int gems = Amount("gems"), keys = Amount("hero_keys");
  // Two products under one transaction, so the order can be confirmed only when both were given.
  const StoreOrder cart{{"starter_bundle", "gems_handful"}, "1", "receipt"};
  store->pending.Raise(cart);
  Frames(1);
  EXPECT_EQ(Amount("hero_keys"), keys + 10);
  EXPECT_THAT(store->confirmed, IsEmpty()) << "something is missing yet";
  // The game ends after the first piece. Its record is stored, so when the cart is told again the
  // bundle is passed over and just the gems are added.
  Open();
  const int before = Amount("gems");
  store->pending.Raise(cart);
  Frames(1);
  EXPECT_EQ(Amount("gems"), before + 100);
  EXPECT_EQ(Amount("hero_keys"), keys + 10);
  EXPECT_GE(before, gems);
  EXPECT_THAT(store->confirmed, ElementsAre("1"));
  // One record for each product, although both have the same transaction.
  EXPECT_EQ(Records(), 2);
}

TEST_F(PurchasesTest, ACartWaitsForWhatTheShopDoesNotKnowYet) {
  const int gems = Amount("gems"), keys = Amount("hero_keys");
  const StoreOrder cart{{"starter_bundle", "gems_handful"}, "1", "receipt"};
  // The store doesn't list the bundle at this start, so the shop can't give it. The gems of the
  // same cart mustn't wait for that, but the confirmation must.
  store->missing = "starter_bundle";
  Open();
  store->pending.Raise(cart);
  TakeRewards();
  EXPECT_EQ(Amount("gems"), gems + 100);
  EXPECT_THAT(store->confirmed, IsEmpty());
  store->missing.clear();
  // Now the bundle is known, and the same cart brings just what it still owes.
  Open();
  store->pending.Raise(cart);
  TakeRewards();
  EXPECT_EQ(Amount("hero_keys"), keys + 10);
  EXPECT_EQ(Records(), 2) << "what was known has come once";
  EXPECT_THAT(store->confirmed, ElementsAre("1"));
  EXPECT_EQ(TakeErrors(), 2) << "the shop missed a product, and so did the order";
}

TEST_F(PurchasesTest, WhatFailsSaysWhyAndCostsNothing) {
  const int gems = Amount("gems");
  const auto buy = [&](const char* item) { return game->Get<ShopPurchaser>()->Purchase(item); };
  // Each reason has its own text, of which a telling part is looked for.
  for (const auto& [reason, text] : {std::pair(PurchaseFailureReason::UserCancelled, "cancelled by the user"),
                                     {PurchaseFailureReason::ExistingPurchasePending, "Restart your game"},
                                     {PurchaseFailureReason::Unknown, "internet connection"}}) {
    const auto purchase = buy("gems_handful");
    // Lets the purchase get as far as waiting for the store, so that somebody hears of the
    // failure.
    Frames(1);
    store->failed.Raise({"gems_handful", reason, ""});
    Frames(1);
    EXPECT_EQ(purchase.Result().Outcome, CostConsumeOutcome::Failed);
    EXPECT_THAT(purchase.Result().FailReason, testing::HasSubstr(text));
  }
  // Paid for with gems, so it fails before any store is involved.
  EXPECT_EQ(buy("gold_chest").Result().FailReason, "Insufficient Gems!");
  EXPECT_EQ(Amount("gems"), gems);
  EXPECT_THAT(game->Get<ProcessedIaps>()->list, IsEmpty());

  store->missing = "gems_chest";
  Open();
  EXPECT_EQ(TakeErrors(), 1) << "the store lacks something that the shop sells";
  const auto purchase = buy("gems_chest");
  Frames(2);
  // What the store doesn't list can't be bought, and the player is told so rather than left
  // waiting.
  EXPECT_THAT(purchase.Result().FailReason, testing::HasSubstr("unavailable"));
  // An order for it arrives all the same. As nothing can be given, it is reported as an error and
  // left unconfirmed.
  Deliver("gems_chest", "1");
  EXPECT_EQ(TakeErrors(), 1);
  Frames(1);
  EXPECT_THAT(store->confirmed, IsEmpty()) << "the player gets his money back";
}

TEST_F(PurchasesTest, TheHistoryIsThePlayersOwn) {
  const auto records = game->Get<InAppPurchaseRepository>();
  const auto history = game->Get<InAppPurchaseHistoryProvider>();
  const auto totals = game->Get<IAPInfoProvider>();
  // Without any purchase the date is the start of the Unix epoch.
  EXPECT_EQ(totals->FirstPurchaseDate(), FromUnixSeconds(0));
  const auto add = [&](const char* player, const char* transaction, DateTime date) {
    const auto record = std::make_shared<InAppPurchase>();
    record->Id = Guid::New();
    // An empty name stands for the player of this device.
    record->PlayerId = *player ? player : game->Get<LocalPlayerProvider>()->LocalPlayerId();
    record->ProductId = "chest";
    record->TransactionId = transaction;
    record->PurchaseDate = date;
    record->DollarAmount = 2;
    records->Create(record);
  };
  // The latest of all by an hour, but somebody else's, so the history must pass it over.
  add("somebody else", "a", clock->now + 1h);
  EXPECT_FALSE(history->HasPlayerPurchased("chest"));
  add("", "b", {});
  add("", "c", clock->now);
  add("", "d", clock->now);
  // The records c and d have the same date, and the one created first is taken.
  EXPECT_EQ(history->GetLatestPurchase()->TransactionId, "c");
  EXPECT_EQ(history->GetPurchases("chest").size(), 3);
  EXPECT_EQ(history->GetLatestPurchase("hat"), nullptr);
  // The totals go over all records, the stranger's too: 4 purchases of 2 dollars make 8.
  EXPECT_EQ(totals->NumPurchases(), 4);
  EXPECT_EQ(totals->MoneySpent(), 8);
  EXPECT_EQ(totals->FirstPurchaseDate(), clock->now) << "a record without a date tells nothing";
}

TEST_F(PurchasesTest, TransactionsAreNumberedByTheClock) {
  const std::string id = game->Get<TransactionIdGenerator>()->GetTransactionId("abc");
  // Year, month, day, hour, minute and second of the test's clock with two digits each, 24-03-05
  // 14:07:09, then eight hexadecimal digits.
  EXPECT_THAT(id, testing::MatchesRegex("240305140709[0-9A-F]{8}"));
}

// --- adverts

TEST_F(PurchasesTest, AnAdvertPaysOnceItWasWatched) {
  const auto films = game->Get<IAds>();
  struct Case {
    std::vector<AdEvent> told;
    bool pays;
  };
  // The first event that matters decides. A reward counts with or without the closing after it,
  // while one that comes after the closing is too late. The two cases that pay use up two of the
  // day's adverts, also the one whose reward is told twice.
  for (const Case& one :
       {Case{{AdEvent::RewardReceived, AdEvent::Hidden}, true},
        Case{{AdEvent::RewardReceived, AdEvent::RewardReceived}, true},
        Case{{AdEvent::Hidden, AdEvent::RewardReceived}, false}, Case{{AdEvent::DisplayFailed}, false}}) {
    const auto film = films->ShowRewardedAd("free_gems");
    EXPECT_FALSE(films->ShowRewardedAd("revive").Result()) << "one at a time";
    for (const auto what : one.told) ads->Tell(what);
    EXPECT_EQ(film.Result(), one.pays);
  }
  // An advert that isn't loaded is refused at once and uses up nothing.
  ads->ready = false;
  EXPECT_FALSE(films->ShowRewardedAd("free_gems").Result());
  ads->ready = true;
  // Three more after the two that have paid above make the five of a day.
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(films->IsRewardedAdReady("free_gems"));
    films->ShowRewardedAd("free_gems");
    ads->Tell(AdEvent::RewardReceived);
  }
  EXPECT_FALSE(films->IsRewardedAdReady("free_gems")) << "five are enough for a day";
  Open();
  // The count is stored, so starting the game again doesn't bring new adverts. Each placement has
  // its own, and "revive" was refused above without being counted.
  EXPECT_FALSE(game->Get<IAds>()->IsRewardedAdReady("free_gems"));
  EXPECT_TRUE(game->Get<IAds>()->IsRewardedAdReady("revive"));
  game->Get<AdMediationClient>()->ClearState();
  EXPECT_TRUE(game->Get<IAds>()->IsRewardedAdReady("free_gems"));
}

TEST_F(PurchasesTest, AnAdButtonPaysAsOftenAsItsSceneAllows) {
  const int gems = Amount("gems");
  int told = 0;
  game->Get<IAdButtonHandler>()->OnAdWatched().Add(*clock, [&](const ResourceReceiptPtr&) { ++told; });
  // One more than the button pays for in a scene. Three times 5 gems make 15, and the fourth tap
  // must bring nothing.
  for (int i = 0; i < 4; ++i) {
    TapAdButton();
    ads->Tell(AdEvent::RewardReceived);
    Frames(20);
  }
  EXPECT_EQ(told, 3);
  EXPECT_EQ(Amount("gems"), gems + 15);
  // A new scene allows the button again. This is the fourth advert of the day, still within the
  // five.
  Open();
  TapAdButton();
  ads->Tell(AdEvent::RewardReceived);
  EXPECT_EQ(Amount("gems"), gems + 20);
}

TEST_F(PurchasesTest, AnAdButtonOffersNothingThatNobodyCanGet) {
  // A resource that the game doesn't know, and an amount that would take something away. In both
  // cases the advert must not even start, since the player would watch it for nothing.
  for (const ResourceReward& gift : {ResourceReward("moons", 5), ResourceReward("gems", -5)}) {
    const auto afar = std::make_shared<AdConfig>();
    afar->adPlacementRewards = {{"free_gems", {gift}}};
    game = nullptr;
    game = OpenMarket({store, ads, clock, afar});
    Frames(2);
    TapAdButton();
    EXPECT_THAT(ads->shown, IsEmpty());
  }
}

TEST_F(PurchasesTest, AnAdButtonPaysWhatItHasShownThoughItsOfferEndsMeanwhile) {
  const int gems = Amount("gems");
  TapAdButton();
  // The new configuration has no rewards at all and arrives while the advert runs. What was on the
  // button at the tap is what has to be paid.
  game->Get<AdConfigProvider>()->OnRemoteConfigUpdated("AdConfig", {"{}", RemoteConfigSource::Remote});
  ads->Tell(AdEvent::RewardReceived);
  EXPECT_EQ(game->Get<PlayerResourceHandler>()->GetPlayerResource("gems")->Amount, gems + 5);
}

TEST_F(PurchasesTest, AdvertsThatAreMissingAreAskedForAgainEverMoreRarely) {
  // The opening has asked for adverts already, and just the repeated requests are to be counted.
  ads->asked.clear();
  for (const int seconds : {2, 4, 8, 16, 32}) {
    ads->Tell(AdEvent::LoadFailed);
    // Stops 0.2 seconds before the time is up, and the four frames below go 0.2 seconds beyond it.
    // For 2 seconds these are 18 frames and then 22 in all.
    Frames(seconds * 10 - 2);
    EXPECT_THAT(ads->asked, IsEmpty()) << seconds;
    Frames(4);
    // Taking the list out empties it for the next round.
    EXPECT_THAT(std::exchange(ads->asked, {}), ElementsAre("free_gems")) << seconds;
  }
  // Doubled again, the waits would be 64 and 128 seconds. Both requests come within 60.5, so the
  // wait stops growing at about a minute.
  for (int i = 0; i < 2; ++i) {
    ads->Tell(AdEvent::LoadFailed);
    Frames(605);
    EXPECT_THAT(std::exchange(ads->asked, {}), ElementsAre("free_gems")) << "he may be online again";
  }
}

TEST_F(PurchasesTest, WhoComesOnlineLaterCanBuy) {
  store->isOnline = false;
  Open();
  EXPECT_FALSE(game->Get<InAppController>()->IsInitialized());
  store->isOnline = true;
  // The game tries again by itself. Five and a half seconds are enough for that, with nobody
  // tapping anything.
  Frames(55);
  EXPECT_TRUE(game->Get<InAppController>()->IsInitialized());

  const int connections = store->connections;
  store->isOnline = false;
  store->disconnected.Raise({"the line is dead", true});
  store->isOnline = true;
  Frames(55);
  // One connection more, so a lost line is taken up again, and just once.
  EXPECT_EQ(store->connections, connections + 1);
}

// Keeps the last value for each key, as a crash report would show it.
struct CrashKeys final : virtual Service, ICrashReportKeySetter {
  void SetKey(std::string_view key, std::string_view value) override { keys[std::string(key)] = value; }
  std::map<std::string, std::string> keys;
};

TEST_F(PurchasesTest, ACrashReportTellsWhyTheStoreDidNotOpen) {
  const auto reports = std::make_shared<CrashKeys>();
  // The store connects but refuses to tell what was bought. Its message and its reason both have
  // to end up in the report.
  store->knowsPurchases = false;
  game = nullptr;
  game = OpenMarket({store, ads, clock, reports});
  Frames(2);
  EXPECT_EQ(reports->keys["ShopPurchasesFetchFailMessage"], "who are you?");
  EXPECT_EQ(reports->keys["ShopPurchasesFetchFailReason"], "SignatureInvalid");
}

TEST_F(PurchasesTest, OtherAdvertsComeWithoutAReward) {
  const auto films = game->Get<IAds>();
  std::string completed;
  films->OnInterstitialAdCompleted().Add(*clock, [&](const std::string& placement) { completed += placement; });
  films->ShowInterstitialAd("between_runs");
  EXPECT_THAT(ads->shown, ElementsAre("between_runs"));
  ads->asked.clear();
  // Closing the advert both tells that it is over and asks for the next one, so that there is one
  // ready for the following occasion.
  ads->Tell(AdEvent::Hidden, "between_runs");
  EXPECT_EQ(completed, "between_runs");
  EXPECT_THAT(ads->asked, ElementsAre("between_runs")) << "the next one";
}

TEST_F(PurchasesTest, WhoPaidForItSeesNoAdverts) {
  const auto films = game->Get<IAds>();
  films->ShowBannerAd("screen_edge");
  EXPECT_TRUE(ads->bannerIsVisible);
  // First a purchase that is cancelled: the adverts must stay as they were, the banner included.
  game->Get<InAppController>()->StartPurchase("remove_ads", "disable_ads_button");
  store->failed.Raise({"remove_ads", PurchaseFailureReason::UserCancelled, ""});
  Frames(1);
  EXPECT_THAT(game->Get<ProcessedIaps>()->list, IsEmpty());
  EXPECT_FALSE(game->Get<IAdsAvailabilityProvider>()->SkipAds());
  EXPECT_TRUE(ads->bannerIsVisible);

  Deliver("remove_ads", "1");
  Frames(1);
  EXPECT_THAT(store->confirmed, ElementsAre("1"));
  EXPECT_TRUE(game->Get<IAdsAvailabilityProvider>()->SkipAds());
  // The banner that is open already has to go as well, without waiting for somebody to hide it.
  EXPECT_FALSE(ads->bannerIsVisible);
  films->ShowBannerAd("screen_edge");
  films->ShowInterstitialAd("between_runs");
  EXPECT_FALSE(ads->bannerIsVisible);
  EXPECT_FALSE(BuyAsync(game, "remove_ads").Result()) << "once is enough";
  // No advert could be shown now, so the rewards below come without one. They are still counted,
  // and the sixth is refused.
  ads->ready = false;
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(game->Get<IAds>()->ShowRewardedAd("free_gems").Result());
  EXPECT_FALSE(game->Get<IAds>()->ShowRewardedAd("free_gems").Result()) << "the day's share is the same for all";
  // Neither the interstitial nor any of the rewarded adverts has reached the network.
  EXPECT_THAT(ads->shown, IsEmpty());
}

TEST_F(PurchasesTest, WhoTriesTheGameCanDoWithoutAdverts) {
  // Stands in front of the real client. Switched off, it pays at once and lets nothing through.
  // Switched on again, it passes requests on, and the reward has to wait for the advert.
  DebugAdMediationClient films(game->Get<AdMediationClient>());
  films.SetAdsDisabled(true);
  EXPECT_TRUE(films.ShowRewardedAd("free_gems").Result());
  films.ShowBannerAd("screen_edge");
  EXPECT_TRUE(ads->shown.empty() && !ads->bannerIsVisible);
  films.SetAdsDisabled(false);
  EXPECT_FALSE(films.ShowRewardedAd("free_gems").IsDone());
  EXPECT_THAT(ads->shown, ElementsAre("free_gems"));
}

TEST_F(PurchasesTest, WhatIsOwnedForGoodComesBackAfterALoss) {
  // The store remembers a purchase that this game has no record of, as after a new installation.
  // Opening is enough to bring it back, with no tap on anything.
  store->owned = {{{"remove_ads"}, "1", ""}};
  Open();
  EXPECT_TRUE(game->Get<IAdsAvailabilityProvider>()->SkipAds());
  EXPECT_FALSE(BuyAsync(game, "remove_ads").Result());
  // The store lists it at each start, so it has to be recognised and not recorded anew.
  Open();
  EXPECT_EQ(Records(), 1);
}

// --- the store for trying

struct AskedStore final : virtual Service, IRestorePurchaseExtension, ISyncedKeyValueStore {
  Task<bool> RestoreTransactionsAsync() override { co_return isOnline; }
  bool HasKey(const std::string& key) const override { return key == owned; }
  void AddKey(const std::string& key) override {}
  // Also the answer to a request to restore, so false means that the store couldn't be asked.
  bool isOnline = false;
  std::string owned;
};

TEST_F(PurchasesTest, WhoAsksForWhatHeOwnsGetsItOnce) {
  const auto asked = std::make_shared<AskedStore>();
  game = nullptr;
  game = OpenMarket({store, ads, clock, asked, std::make_shared<IosPurchaseRestorer>(asked)});
  // A copy of the template under the window root, filled by the game's factory, so that the button
  // gets its services as it would in a real window.
  SceneObject& look = Clone(Assets::NeedTemplate("restore-button"), &*Engine::Find<UI::UiRoot>()->WindowRoot);
  game->Get<UI::UiFactory>()->Fill(*look.Get<UI::View>());
  const Ref<Button> button = look.Get<Button>();
  ASSERT_TRUE(look.ActiveSelf());
  // The key is there from now on, but it must not count until the store has answered.
  asked->owned = "no_ads";
  button->Click();
  EXPECT_EQ(Amount("no_ads"), 0) << "the store didn't answer";
  asked->isOnline = true;
  // The second click finds the thing owned already and adds nothing.
  for (int i = 0; i < 2; ++i) button->Click();
  EXPECT_EQ(Amount("no_ads"), 1);
}

TEST_F(PurchasesTest, TheTrialStoreKeepsItsBook) {
  using Platform::TrialOrderState;
  const Files::Path file = folder / "book.json";
  const auto states = [&] {
    // Reads the file anew each time, so the test sees what was written and not what the first book
    // has in memory.
    const Platform::TrialStoreBook book(file);
    std::vector<TrialOrderState> states;
    for (const auto& order : book.Orders()) states.push_back(order.State);
    return states;
  };
  Platform::TrialStoreBook book(file);
  const std::string first = book.Add("gems_chest", clock->now).TransactionId;
  const std::string second = book.Add("gems_chest", clock->now + 2h).TransactionId;
  book.Add("gems_chest", clock->now + 2h);
  // Just the first order is older than that: it is from now, the others from two hours later.
  // Confirming it afterwards must not undo the refund.
  book.RefundOlderThan(clock->now + 1h);
  book.Confirm(first);
  book.Confirm(second);
  EXPECT_THAT(states(), ElementsAre(TrialOrderState::Refunded, TrialOrderState::Confirmed, TrialOrderState::Paid));

  // A path below a file can't be created, so the writing fails. The order must not stay in memory
  // either, or it would be sold without a note of it.
  Platform::TrialStoreBook unwritable(file / "below");
  EXPECT_ANY_THROW(unwritable.Add("gems_chest", clock->now));
  EXPECT_THAT(unwritable.Orders(), IsEmpty()) << "nobody pays for what isn't noted";
}

TEST_F(PurchasesTest, TheTrialStoreSellsWhatTheShopOffers) {
  const auto catalog = ReadConfig<Platform::TrialStoreCatalog>("TrialStoreCatalog");
  std::set<std::string> sold;
  for (const ShopItemConfig& item : game->Get<ShopItemCollection>()->Items) {
    if (!item.UsesRealMoney()) continue;
    const RealMoneyCost& price = *item.StorePrice();
    // The insertion fails for a product that was seen before. Two items with one product couldn't
    // be told apart when an order comes in.
    EXPECT_TRUE(sold.insert(price.StoreProductId).second) << "two things are one product: " << item.Id;
    ASSERT_NE(catalog->Find(price.StoreProductId), nullptr) << price.StoreProductId;
    EXPECT_EQ(catalog->Find(price.StoreProductId)->Dollars, price.ReferencePriceUsd) << item.Id;
  }
  // Each product sold was found in the catalog and no two are the same, so equal numbers mean that
  // the catalog has nothing that the shop doesn't offer.
  EXPECT_EQ(sold.size(), catalog->Products.size());
  const auto& chest = *catalog->Find("gems_chest");
  // Without a country the price is in dollars. Germany writes a comma and puts the sign behind,
  // and yen have no decimals.
  EXPECT_EQ(catalog->ForSale(chest, "").Price, "$19.99");
  EXPECT_EQ(catalog->ForSale(chest, "DE").Price, "19,99 €");
  EXPECT_EQ(catalog->ForSale(chest, "JP").Price, "¥2998");
}

}  // namespace
}  // namespace Talvero::Metagame
