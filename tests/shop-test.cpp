// What the shop offers, and how players buy there.
#include <gmock/gmock.h>

#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "metagame/Runtime/Shop/shop-requester.h"
#include "metagame/Runtime/Shop/shop-screen.h"
#include "tests/errors.h"
#include "tests/event-table.h"
#include "tests/in-the-menu.h"
#include "tests/make.h"

namespace Talvero::Metagame {
namespace {

using namespace Talvero::Commons;
using testing::ElementsAre, testing::IsEmpty;

// With one item to a row, the vacant container is the first row that is still empty. It moves on
// with each tile, is null once both rows are full, and comes back after Clear.
TEST(ShopGridPanelTest, HoldsSoManyInEachRow) {
  ShopGridPanel& panel = CreateObject("shelf").Add<ShopGridPanel>();
  panel.maxItemsPerRow = 1;
  for (int i = 0; i < 2; ++i) panel.rows.push_back(&CreateObject("row", panel.object));
  for (const Ref<SceneObject>& row : panel.rows) {
    ASSERT_EQ(panel.GetVacantContainer(), row.TryGet());
    CreateObject("tile", panel.GetVacantContainer());
  }
  EXPECT_FALSE(panel.GetVacantContainer());
  panel.Clear();
  EXPECT_TRUE(panel.GetVacantContainer());
  // This test has no fixture and made its objects in the open scene, so it closes that itself.
  Scenes::Close();
}

// --- the catalogue

struct Progress final : virtual Service, Commons::IMetaProgressProvider {
  // Read at each call, so a test can raise the level after the provider has been made.
  int Level() const override { return level; }
  int level = 0;
};

CostPtr Dollars(float amount) {
  const auto price = std::make_shared<RealMoneyCost>();
  price->ReferencePriceUsd = amount;
  return price;
}
CostPtr Coins(int amount) {
  const auto price = std::make_shared<CurrencyCost>();
  price->Amount = amount;
  return price;
}

struct ShopCatalogueTest : testing::Test {
  // The gems are added as a reward even when they are 0. The returned reference leads into the
  // catalogue's own list and is meant for use at once, as with the restriction below, before
  // another Sell adds to that list.
  ShopItemConfig& Sell(std::string category, std::string id, CostPtr price, int gems = 0) {
    return catalogue->Items.emplace_back(ShopItemConfig{
        .Id = id, .Category = category, .Cost = price, .ResourceRewards = {ResourceReward("gems", gems)}});
  }
  // Makes a new provider for each question, but all of them share the catalogue, layouts and
  // progress of the fixture. What a test changes there counts from the next call on.
  std::shared_ptr<PackAndBundleItemProvider> Offers() const {
    return Make<PackAndBundleItemProvider>(layouts, Assets::Load<Settings>("resource-settings"), catalogue,
                                           Make<LevelProgressShopItemExclusionEvaluator>(progress));
  }
  static std::vector<std::string> Ids(const PackAndBundleItemProvider::Items& items) {
    std::vector<std::string> ids;
    for (const InAppShopItem& item : items) ids.push_back(item.ShopItem->Id);
    return ids;
  }

  const std::shared_ptr<ShopItemCollection> catalogue = std::make_shared<ShopItemCollection>();
  const std::shared_ptr<InAppShopLayoutConfiguration> layouts = std::make_shared<InAppShopLayoutConfiguration>();
  const std::shared_ptr<Progress> progress = std::make_shared<Progress>();
};

TEST_F(ShopCatalogueTest, OffersWhatThePlayerMayBuy) {
  // A layout gives the category, the fewest and the most items of it, and the slots that each one
  // covers.
  layouts->Layouts = {{"goldpack", 0, 9, 3}};
  const auto restriction = std::make_shared<LevelPurchaseRestriction>();
  restriction->MinLevel = 2;
  Sell("goldpack", "later", Dollars(1)).Restrictions.push_back(restriction);
  Sell("special", "elsewhere", Dollars(1));
  Sell("goldpack", "now", Dollars(1));
  progress->level = 1;
  EXPECT_THAT(Ids(Offers()->GetAll()), ElementsAre("now"));
  EXPECT_EQ(Offers()->GetAll()[0].CoveredSlots, 3);
  progress->level = 2;
  EXPECT_THAT(Ids(Offers()->GetAll()), ElementsAre("later", "now"));
  // A category that isn't known at all throws, whereas "special", which has no layout here either,
  // is merely left out.
  Sell("unknown", "nowhere", Dollars(1));
  EXPECT_THROW(Offers()->GetAll(), std::invalid_argument);
}

TEST_F(ShopCatalogueTest, SelectsTheCheapestThatFit) {
  // At least one and at most two gem packs of 2 slots each, and at most one bundle of 4. Seven
  // slots thus hold two packs, and the 3 that remain are too few for the bundle. With no slots at
  // all, the minimum still brings one pack.
  layouts->Layouts = {{"gempack", 1, 2, 2}, {"bundle", 0, 1, 4}};
  Sell("gempack", "dear", Dollars(9), 900);
  Sell("gempack", "cheap", Dollars(1), 100);
  Sell("gempack", "gift", nullptr, 5);
  Sell("gempack", "coins", Coins(500), 200);
  Sell("bundle", "box", Dollars(5), 300);
  EXPECT_THAT(Ids(Offers()->Get(7)), ElementsAre("coins", "gift")) << "no more than two; real money comes last";
  EXPECT_THAT(Ids(Offers()->Get(0)), ElementsAre("coins")) << "no fewer than one";
  // Asking for 150 gems rules out "cheap" with 100 and "gift" with 5, so "dear" moves up although
  // it costs more. Eight slots leave 4 after the two packs, just enough for the box.
  EXPECT_THAT(Ids(Offers()->GetWithGemRequirement(4, 150)), ElementsAre("coins", "dear"));
  EXPECT_THAT(Ids(Offers()->GetWithGemRequirement(8, 150)), ElementsAre("coins", "dear", "box"));
  // Nothing in this catalogue gives gold, and the minimum of one pack doesn't force in an item
  // that misses the requirement.
  EXPECT_THAT(Ids(Offers()->GetWithGoldRequirement(8, 1)), IsEmpty());
}

// --- the screen

struct ShopTest : Ottrel::InTheMenu {
  // The player must know the shop and have finished two worlds before the menu opens:
  // NewPlayersPurses shows that gems aren't sold without the first, nor balls without the second.
  ShopTest() {
    The<FeatureAccessTracker>().RecordSeenFtue("first_shop");
    for (int world = 0; world < 2; ++world) The<Ottrel::Commons::IGameProgressController>().FinishCurrentWorld();
    OpenMenu();
    Click("Shop");
    Frames(30);
  }
  // Finds a tile by the text it shows and goes up to the button around it. The result is null when
  // no text matches, which is how the tests tell that something isn't offered.
  static Ref<Button> Tile(std::string_view title) {
    for (const Ref<Text>& text : FindAll<Text>())
      if (text->text == title) return text->object->GetInParents<Button>();
    return nullptr;
  }
  // The assertion leaves only this helper, not the test that called it, so a missing tile is
  // reported and the test goes on.
  static void Buy(std::string_view title) {
    const Ref<Button> tile = Tile(title);
    ASSERT_TRUE(tile) << title;
    tile->Click();
    Frames(60);
  }
  static void Claim() {
    Click("Shade");
    Frames(300);
  }
  // The entry itself and not a copy, so a test can change what the running shop sells. The id has
  // to exist, as the result of the search is dereferenced unchecked. Tiles show such a change once
  // the shop is opened again.
  static ShopItemConfig& Item(std::string_view id) {
    auto& items = The<ShopItemCollection>().Items;
    return *std::ranges::find_if(items, [&](auto& each) { return each.Id == id; });
  }
  static int Has(std::string_view resource) { return Balances().GetAdjustedResourceAmount(resource); }
  // Asked for anew each time, because it belongs to the scope of the scene that is open at the
  // moment.
  static std::shared_ptr<IInAppShopRequester> Requester() {
    return Find<SceneScope>()->GetScope()->Get<IInAppShopRequester>();
  }
};

TEST_F(ShopTest, SellsForCurrencyAndGoesOn) {
  // Update adds to the 10 gems a player starts with, which makes 400. A pouch costs 200 and gives
  // 5500 gold: 100 become 5600, then 11100, and the second pouch takes the last gems.
  Balances().Update("gems", 390);
  const Task<bool> bought = Requester()->RequestShopAsync({.CloseOnConsume = true});
  Buy("Pouch of gold");
  EXPECT_EQ(Has("gems"), 200);
  // Paying is not enough: the request is done only after the reward has been claimed.
  EXPECT_FALSE(bought.IsDone());
  Claim();
  EXPECT_EQ(Has("gold"), 5600);
  EXPECT_TRUE(bought.Result());
  Buy("Pouch of gold");
  Claim();
  EXPECT_EQ(Has("gold"), 11100);
}

TEST_F(ShopTest, SellsForMoneyAndOnlyOnceWhatIsForGood) {
  Buy("No ads");
  Click("Pay");
  Frames(60);
  EXPECT_EQ(Has("no_ads"), 1);
  EXPECT_TRUE(Sees("Successful!"));
  Click("Yes");
  Frames(60);
  // Bought for good, so its tile is gone, while the gems below can be tried again after a
  // cancelled payment.
  EXPECT_FALSE(Tile("No ads"));
  Buy("Handful of gems");
  Click("Cancel");
  Frames(60);
  EXPECT_TRUE(Sees("Purchase failed!"));
  Click("Yes");
  Frames(60);
  Buy("Handful of gems");
  Click("Pay");
  Frames(60);
  Claim();
  // The 10 from the start and 100 from the purchase that was paid; the cancelled one has added
  // nothing.
  EXPECT_EQ(Has("gems"), 110);
}

TEST_F(ShopTest, GivesOncePerDay) {
  EXPECT_TRUE(Tile("Daily gift")->Interactable());
  Buy("Daily gift");
  Claim();
  EXPECT_EQ(Has("gold"), 400);
  EXPECT_FALSE(Tile("Daily gift")->Interactable());
}

TEST_F(ShopTest, BundlesGoOnceThePlayerHasSeenThemForLong) {
  // The time is shortened to 3 seconds by way of the remote settings, so the test needn't wait out
  // the usual one.
  The<InAppSettingsProvider>().OnRemoteConfigUpdated("InAppSettings",
                                                     {R"({"BundleDecayTimeSeconds": 3})", RemoteConfigSource::Remote});
  // Looks only after leaving the shop and entering it again, so that the offers are drawn up anew.
  const auto seesBundles = [] {
    Click("Back");
    Frames(60);
    Click("Shop");
    Frames(30);
    return std::pair(static_cast<bool>(Tile("Starter bundle")), static_cast<bool>(Tile("No ads")));
  };
  EXPECT_EQ(seesBundles(), std::pair(true, true));
  Frames(120);
  EXPECT_EQ(seesBundles(), std::pair(false, true)) << "what doesn't call for him stays";
}

TEST_F(ShopTest, SmallTilesTellOfMoreThanTheirAmount) {
  TimedReward energy;
  energy.AffectedResources = {"energy"};
  // 7200 seconds are the "2h" that the tile must show beside its "5 500".
  energy.DurationInSeconds = 7200;
  Item("gold_pouch").TimedRewards = {energy};
  Click("Back");
  Frames(60);
  Click("Shop");
  Frames(30);
  EXPECT_TRUE(Sees("5 500") && Sees("2h"));
}

TEST_F(ShopTest, MayBeLeftWhileTheGoodsStillFly) {
  const Task<bool> bought = Requester()->RequestShopAsync({});
  Buy("Daily gift");
  Click("Shade");
  // Long enough for the flight to begin but far short of the 300 frames that Claim allows. The
  // gift's 300 gold must arrive all the same, on top of the first 100.
  Frames(20);
  Click("Back");
  Frames(200);
  EXPECT_TRUE(bought.Result());
  EXPECT_EQ(Has("gold"), 400);
}

// The store's dialog comes up in the next scene, where no shop waits for the purchase.
TEST_F(ShopTest, GivesWhatIsPaidForAfterItsSceneIsGone) {
  // Clicked directly and not through Buy, whose 60 frames would let the dialog come up while the
  // old scene is still there.
  Tile("Handful of gems")->Click();
  Scenes::Load("Main");
  Frames(60);
  Click("Pay");
  Frames(100);
  EXPECT_EQ(Has("gems"), 110);
}

TEST_F(ShopTest, PursesCountWhatFliesWhenItsSceneEnds) {
  Click("Back");
  Frames(60);
  Balances().Update("no_ads", 1);
  Frames(60);
  Click("FreeGems");
  // After three frames the gems are on their way but not yet counted. The five must not be lost
  // with the scene that shows them flying.
  Frames(3);
  EXPECT_EQ(Has("gems"), 10);
  Scenes::Load("Main");
  Frames(100);
  EXPECT_EQ(Has("gems"), 15);
}

TEST_F(ShopTest, LeavesOutWhatTheStoreLacks) {
  // A price in real money with nothing filled in. Only this tile is dropped, and the other gems
  // are still for sale.
  Item("gems_pouch").Cost = std::make_shared<RealMoneyCost>();
  Click("Back");
  Frames(60);
  Click("Shop");
  Frames(30);
  EXPECT_TRUE(Tile("Handful of gems"));
  EXPECT_FALSE(Tile("Pouch of gems"));
}

TEST_F(ShopTest, GoesOnAfterAnError) {
  Balances().Update("gems", 290);
  // Both failures must look the same to the player: one error logged, a message, and all his 300
  // gems still there.
  const auto fail = [] {
    Buy("Pouch of gold");
    EXPECT_EQ(TakeErrors(), 1);
    EXPECT_TRUE(Sees("Purchase failed!"));
    EXPECT_EQ(Has("gems"), 300);
    Click("Yes");
    Frames(60);
  };
  const CostPtr price = std::exchange(Item("gold_pouch").Cost, std::make_shared<Cost>());  // which nobody can pay
  fail();
  Item("gold_pouch").Cost = price;
  // The right price is back, so now it is the reward that fails. As the gems are checked again, a
  // pouch that can't be handed over must not cost its 200.
  Item("gold_pouch").ResourceRewards.emplace_back();  // which nobody can get
  fail();
  // Another item, since the pouch keeps its impossible reward. It shows that the shop still sells
  // after two errors.
  Buy("Handful of gold");
  Claim();
  EXPECT_EQ(Has("gold"), 1100);
}

TEST_F(ShopTest, LeadsWhoLacksACurrencyToIt) {
  const Ref<ScrollView> shelves = FindAll<ScrollView>().at(0);
  // Waits until the scrolling has come to rest, then tells how far along the shelves are, with 0
  // as the beginning.
  const auto place = [&] {
    Frames(60);
    return shelves->Normalized().x;
  };
  EXPECT_EQ(place(), 0);
  // The player lacks the gems for it. Instead of a failure he is led to the shelf where gems are
  // sold.
  Buy("Chest of balls");
  EXPECT_FALSE(Sees("Purchase failed!"));
  const float gems = place();
  EXPECT_GT(gems, 0);
  auto& purses = The<WidgetPurchasingHandler>();
  purses.TryPurchaseResource("balls");
  const float balls = place();
  EXPECT_GT(balls, gems);
  purses.TryPurchaseResource("gold");
  EXPECT_LT(place(), balls);
  EXPECT_EQ(FindAll<ScrollView>().size(), 1) << "it was open already";
}

struct NewPlayersPurses : Ottrel::InTheMenu {};

TEST_F(NewPlayersPurses, SellWhatHeKnows) {
  OpenMenu();
  const auto& purses = The<WidgetPurchasingHandler>();
  // There may be several purses on the screen; one that stands for gems and shows its plus is
  // enough.
  const auto offersGems = [] {
    const auto anchors = FindAll<Metagame::Commons::RewardAnchor>();
    return std::ranges::any_of(
        anchors, [](auto& purse) { return IsIn("gems", purse->ids) && purse->object->Child("Plus")->IsActive(); });
  };
  Frames(60);
  EXPECT_FALSE(purses.IsSold("gems") || offersGems());
  The<FeatureAccessTracker>().RecordSeenFtue("first_shop");
  // No frame passes in between, so the purse has to show its plus as soon as the visit is
  // recorded.
  EXPECT_TRUE(purses.IsSold("gems") && offersGems());
  EXPECT_FALSE(purses.IsSold("balls"));
  for (int world = 0; world < 2; ++world) The<Ottrel::Commons::IGameProgressController>().FinishCurrentWorld();
  EXPECT_TRUE(purses.IsSold("balls"));
}

TEST_F(ShopTest, TabsLeadToTheShelvesAndFollowThePlayer) {
  const Ref<ScrollView> shelves = FindAll<ScrollView>().at(0);
  const auto isOn = [](const char* tab) { return ButtonCalled(tab)->object->Get<Toggle>()->IsOn(); };
  EXPECT_TRUE(isOn("BundlesTab"));
  Click("GoldTab");
  Frames(60);
  EXPECT_TRUE(isOn("GoldTab"));
  EXPECT_GT(shelves->Normalized().x, 0.5f);
  // The tabs must follow movement that no tab has caused: the shelves roll back to the beginning,
  // and the first tab lights up again.
  shelves->velocity = {20000, 0};  // flung back
  Frames(120);
  EXPECT_TRUE(isOn("BundlesTab"));
}

TEST_F(ShopTest, MayBeginWithOneShelf) {
  // Asked for while the usual shop is still open, so that one has to be left before the shelf of
  // balls can be looked at. From there "ShowAll" leads to the whole shop, which has no such
  // button.
  Requester()->RequestShopAsync({.CustomShopAddress = "BallShopPopup"});
  Click("Back");  // of the usual one
  Frames(60);
  EXPECT_TRUE(Tile("Pouch of balls"));
  EXPECT_FALSE(Tile("Pouch of gold"));
  Click("ShowAll");
  Frames(30);
  EXPECT_TRUE(Tile("Pouch of gold"));
  EXPECT_FALSE(ButtonCalled("ShowAll"));
}

TEST_F(ShopTest, HasPacksUnlessTheyAreUnwanted) {
  // The button that opens packs with keys serves as the sign that packs are there at all.
  EXPECT_TRUE(ButtonCalled("UseKeys"));
  Click("Back");
  Frames(60);
  Requester()->RequestShopAsync({.HideGachas = true});
  Frames(30);
  EXPECT_TRUE(Tile("Pouch of gold"));
  EXPECT_FALSE(ButtonCalled("UseKeys"));
}

TEST_F(ShopTest, OpensWhereTheNeededThingIs) {
  Click("Back");
  Frames(60);
  Requester()->RequestShopAsync({.ResourceRequirement = "gold"});
  Frames(60);
  EXPECT_TRUE(ButtonCalled("GoldTab")->object->Get<Toggle>()->IsOn());
  EXPECT_GT(FindAll<ScrollView>().at(0)->Normalized().x, 0.5f);
}

TEST_F(ShopTest, TellsWhetherAnythingWasBought) {
  const Task<bool> bought = Requester()->RequestShopAsync({});
  Click("Back");
  Frames(60);
  // The request ends when the shop is left, but with false, as nothing was bought.
  EXPECT_FALSE(bought.Result());
}

TEST_F(ShopTest, LeavesWithWhatWasBoughtWhenAskedTo) {
  Click("Back");
  Frames(60);
  // With the settings opened first, CloseOnConsume really closes the shop after the purchase. When
  // the shop was entered straight from the menu, as in SellsForCurrencyAndGoesOn, it stays open
  // for more.
  Click("Settings");  // no longer right from the menu
  Frames(10);
  Balances().Update("gems", 390);
  const Task<bool> bought = Requester()->RequestShopAsync({.CloseOnConsume = true});
  Frames(30);
  Buy("Pouch of gold");
  Claim();
  EXPECT_TRUE(bought.Result());
  EXPECT_FALSE(Tile("Pouch of gold"));
}

using VisitTest = Ottrel::InTheMenu;

TEST_F(VisitTest, TheShopIsOpenInRoomsToo) {
  // Only static helpers are borrowed from ShopTest. Its constructor doesn't run, so neither the
  // shop nor any world counts as known here.
  StartGame();  // a new player's first run
  ShopTest::Requester()->RequestShopAsync({.ResourceRequirement = "gems"});
  Frames(30);
  EXPECT_TRUE(ShopTest::Tile("Handful of gems"));
  EXPECT_GT(FindAll<ScrollView>().at(0)->Normalized().x, 0);
  EXPECT_FALSE(ButtonCalled("UseKeys")) << "packs are opened in the menu";
}

// Buys gems and balls, lacks more gems, and looks into everything else that the menu has.
TEST_F(VisitTest, RecordedFingersFindTheirWay) {
  // The worlds are finished before the menu opens, as in ShopTest, but the first visit to the shop
  // is left to the recording.
  for (int world = 0; world < 2; ++world) The<Ottrel::Commons::IGameProgressController>().FinishCurrentWorld();
  OpenMenu();
  Play("shopper.jsonl");
  Frames(60);
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("gems"), 80);
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("balls"), 13) << "three came by themselves";
  EXPECT_TRUE(PlaceToTap(*ButtonCalled("Play"))) << "nothing lies over the menu";
  EXPECT_EQ(Ottrel::UnsoundEvents(folder), "");
}

}  // namespace
}  // namespace Talvero::Metagame
