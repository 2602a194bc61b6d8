#include "game-commons/Runtime/Characters/UI/hero-pull.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/lists.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "metagame/Runtime/Deals/deals.h"
#include "tests/errors.h"
#include "tests/own-data.h"
#include "tests/playing.h"
#include "ui/skip-animations.h"

namespace Talvero::Ottrel::Commons {
namespace {

// Packs as they are opened on a screen, by someone who taps all the time.
struct PackTest : testing::Test, OwnData {
  PackTest() {
    Start();
    The<Talvero::Commons::PlayerResourceHandler>().Update("hero_keys", -Keys());  // each test has its own
  }
  void Start() {
    Application::Close();
    Application::StartHeadless();
    Scenes::Load("Gallery");
    Frames(2);
  }

  static int Keys(std::string_view kind = "hero_keys") {
    return The<Talvero::Commons::PlayerResourceHandler>().GetAdjustedResourceAmount(kind);
  }
  static int Shards() {
    int shards = 0;
    for (const auto& token : The<HeroTokenRepository>().GetAll()) shards += token->Amount;
    return shards;
  }
  static void Tap(std::string_view name) {
    for (const Ref<Button>& button : FindAll<Button>())
      if (button->object->name == name) button->Click();
  }
  static void TapUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 3000 && !done(); ++i) {
      Tap("Anywhere");
      Tap("Fine");
      Application::Frame();
    }
    EXPECT_TRUE(done());
  }
  template <class Flow = HeroGachaFlow>
  static void Open(int cards) {
    const Task<> opened = The<Flow>().Show(cards);
    TapUntil([&] { return opened.IsDone(); });
  }
};

TEST_F(PackTest, EachCardTakesAKeyAndGivesShards) {
  The<Talvero::Commons::PlayerResourceHandler>().Update("hero_keys", 3);
  int shards = Shards();
  Open(2);
  EXPECT_EQ(Keys(), 1);
  EXPECT_GT(Shards(), shards);
  shards = Shards();
  Open(5);
  EXPECT_EQ(Keys(), 0);
  EXPECT_GT(Shards(), shards);
  shards = Shards();
  Open(1);
  EXPECT_EQ(Shards(), shards) << "nothing comes without a key";
}

TEST_F(PackTest, AHeroIsWelcomedOnceThereAreShardsEnough) {
  for (const auto& hero : The<CharacterCollection>().characters) {
    const auto token = std::make_shared<HeroToken>();
    token->Id = hero->id;
    token->Amount = hero->id == "pomegranate" ? 9 : 100'000;  // nobody else has any use for more
    The<HeroTokenRepository>().Update(token);
  }
  The<ForcedGachaPulls>().pulls.clear();
  The<Talvero::Commons::PlayerResourceHandler>().Update("hero_keys", 1);
  EXPECT_FALSE(The<PlayerCharacterProvider>().HasUnlockedCharacter("pomegranate"));
  Open(1);
  EXPECT_TRUE(The<PlayerCharacterProvider>().HasUnlockedCharacter("pomegranate"));
}

// A "+" on their purse sells more of them.
TEST_F(PackTest, KeysAreSeenWhileThereIsAnythingToOpen) {
  const auto& packs = The<HeroGachaFlow>();
  EXPECT_EQ(packs.Purses(), (std::vector<std::string>{"gems", "hero_keys"}));
  for (const auto& hero : The<CharacterCollection>().characters) {
    const auto token = std::make_shared<HeroToken>();
    token->Id = hero->id;
    token->Amount = 100'000;
    The<HeroTokenRepository>().Update(token);
  }
  EXPECT_EQ(packs.Purses(), (std::vector<std::string>{"gems"}));
}

TEST_F(PackTest, WhoLeavesTheGameBeforeACardIsThereGetsTheSameOneLater) {
  The<Talvero::Commons::PlayerResourceHandler>().Update("hero_keys", 1);
  const int shards = Shards();
  const Task<> opened = The<HeroGachaFlow>().Show(1);
  Frames(20);
  const GachaPullResult drawn = The<GachaPullTrackingRepository>().Get("Hero")->Drawn.value();
  Start();
  EXPECT_EQ(Keys(), 1);
  EXPECT_EQ(Shards(), shards);
  const int before = ShardsOf(The<HeroTokenRepository>(), drawn.Id);
  Open(1);
  EXPECT_EQ(Keys(), 0);
  EXPECT_EQ(ShardsOf(The<HeroTokenRepository>(), drawn.Id), before + drawn.Amount);
  EXPECT_EQ(Shards(), shards + drawn.Amount) << "once";
}

TEST_F(PackTest, WhoWantsFastCardsWaitsLess) {
  const auto framesUntilItIsGiven = [] {
    The<Talvero::Commons::PlayerResourceHandler>().Update("hero_keys", 1);
    const Task<> opened = The<HeroGachaFlow>().Show(1);
    int frames = 0;
    for (; Keys() > 0 && frames < 3000; ++frames) Application::Frame();
    TapUntil([&] { return opened.IsDone(); });
    return frames;
  };
  The<ForcedGachaPulls>().pulls = {{"carrot", {1, 1}}, {"carrot", {1, 1}}};
  const int frames = framesUntilItIsGiven();
  UI::SkipAnimationsProvider::SetSkipAnimations(true);
  EXPECT_LT(framesUntilItIsGiven(), frames / 2);
  UI::SkipAnimationsProvider::SetSkipAnimations(false);
}

TEST_F(PackTest, TalentsSleepUntilThereAreCopiesEnough) {
  TalentCard& card = The<TalentCards>().configurations.front();
  card.Rarity = Rarity::Mythical;
  card.LevelCosts = {3};
  The<TalentCardDefaults>().upgradeCosts[Rarity::Mythical] = {1, 2, 3};
  The<ForcedGachaPulls>().pulls = {{card.Id, {1, 1}}, {card.Id, {2, 2}}};
  The<Talvero::Commons::PlayerResourceHandler>().Update("talent_keys", 2);
  const auto hasSleeping = [] {
    const auto images = FindAll<Image>();
    return std::ranges::any_of(images, [](auto& image) { return image->color == Asleep; });
  };
  const auto open = [](const std::function<void()>& look) {
    const Task<> opened = The<TalentGachaFlow>().Show(1);
    Frames(500);
    look();
    TapUntil([&] { return opened.IsDone(); });
  };
  open([&] { EXPECT_TRUE(hasSleeping()); });
  open([&] {
    EXPECT_FALSE(hasSleeping());
    const auto stars = Find<StarDisplay>()->object->Children();
    EXPECT_EQ(std::ranges::count_if(stars, [](auto* star) { return star->name == "new-star"; }), 3);
  });
}

TEST_F(PackTest, ATalentThatIsNewHasNoBarBeforeItFills) {
  The<ForcedGachaPulls>().pulls = {{The<TalentCards>().configurations.front().Id, {1, 1}}};
  The<Talvero::Commons::PlayerResourceHandler>().Update("talent_keys", 1);
  const Task<> opened = The<TalentGachaFlow>().Show(1);
  const auto isSeen = [](std::string_view part) {  // on the card
    const Ref<GachaProgress> bar = Find<GachaProgress>(Inactive::Include);
    return bar && bar->object->GetInParents<UI::View>()->object->Child(part)->IsActive();
  };
  const auto comes = [&](std::string_view part) {
    for (int i = 0; i < 600 && !isSeen(part); ++i) Application::Frame();
    return isSeen(part);
  };
  ASSERT_TRUE(comes("New"));
  EXPECT_FALSE(isSeen("Progress"));
  EXPECT_TRUE(comes("Progress"));
  TapUntil([&] { return opened.IsDone(); });
}

TEST_F(PackTest, ACardThatFailsLeavesNoStage) {
  for (TalentCard& card : The<TalentCards>().configurations) card.DisplayName = "{";  // nobody can write that
  The<Talvero::Commons::PlayerResourceHandler>().Update("talent_keys", 1);
  Open<TalentGachaFlow>(1);
  Frames(60);
  for (const Ref<UI::View>& view : FindAll<UI::View>()) EXPECT_NE(view->object->name, "gacha");
  EXPECT_EQ(Keys("talent_keys"), 1);
  EXPECT_GT(TakeErrors(), 0);
}

TEST_F(PackTest, WhoeverHasNoKeysBuysThemOnTheWay) {
  Metagame::DealCollection& deals = The<Metagame::DealCollection>();
  const auto price = [&](const char* deal) {
    return std::dynamic_pointer_cast<const Talvero::Commons::CurrencyCost>(deals.Get(deal).DefaultCost())->Amount;
  };
  const auto opened = [] { return The<GachaPullTrackingRepository>().Get("Talent")->Amount; };
  The<ForcedGachaPulls>().pulls.clear();
  The<UI::UiFactory>().CreateOverlay<TalentsScreenPresenter>();
  The<Talvero::Commons::PlayerResourceHandler>().Update("talent_keys", 2);
  The<Talvero::Commons::PlayerResourceHandler>().Update("gems", 1'000);
  const int gems = Keys("gems");
  const auto done = [] {
    for (const Ref<UI::View>& view : FindAll<UI::View>())
      if (view->object->name == "gacha") return false;
    return true;
  };

  Tap("UseKeys");
  TapUntil(done);
  EXPECT_EQ(opened(), 2) << "all that there are keys for";
  EXPECT_EQ(Keys("gems"), gems);

  Tap("UseKeys");
  TapUntil(done);
  EXPECT_EQ(opened(), 3);
  EXPECT_EQ(Keys("gems"), gems - price("talent_key"));

  Tap("PurchaseKeys");
  TapUntil(done);
  EXPECT_EQ(opened(), 13);
  EXPECT_EQ(Keys("gems"), gems - price("talent_key") - price("talent_keys"));
  EXPECT_EQ(Keys("talent_keys"), 0);

  FindBy(&Metagame::Deal::DealId, "talent_key", deals.Deals)->Rewards.at(0).Amount = 5;
  Tap("UseKeys");
  TapUntil(done);
  EXPECT_EQ(opened(), 16) << "no more at once than with keys of one's own";
  EXPECT_EQ(Keys("talent_keys"), 2);
  The<Talvero::Commons::PlayerResourceHandler>().Update("talent_keys", -2);

  for (const TalentCard& card : The<TalentCards>().configurations)
    The<PlayerTalentController>().AddTalentCount(card.Id, 1'000);
  Tap("PurchaseKeys");
  Frames(10);
  EXPECT_EQ(Keys("talent_keys"), 0) << "nobody sells packs in which nothing is left";
  The<Talvero::Commons::PlayerResourceHandler>().Update("talent_keys", 1);
  EXPECT_FALSE(ButtonCalled("UseKeys") || ButtonCalled("PurchaseKeys")) << "nor offers them";
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
