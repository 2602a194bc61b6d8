// The menu's ways to heroes who grow.
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "tests/in-the-menu.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Commons {
namespace {

struct GrowingTest : InTheMenu {
  static void Buy() {
    for (const Ref<Button>& button : FindAll<Button>())
      if (button->object->name == "Buy" && button->Interactable()) button->Click();
    Frames(30);
  }
  static PlayerCharacter& Carrot() { return *The<PlayerCharacterRepository>().Get("carrot"); }
};

TEST_F(GrowingTest, LevelsArePaidAndStarsAreConfirmed) {
  const auto price = The<CharacterUpgrades>().Levels.at(0);
  const int gold = Balances().GetAdjustedResourceAmount("gold");
  Balances().Update("gold", price.GoldCost);
  const int blueprints = Balances().GetAdjustedResourceAmount("carrot_blueprint");
  Balances().Update("carrot_blueprint", price.BlueprintCost);
  OpenMenu();
  Click("Touch");  // the hero who can grow stands in the menu
  Frames(30);
  Buy();
  Buy();
  EXPECT_EQ(Carrot().Level, 1);
  EXPECT_EQ(Carrot().ConfirmedStars, 1);
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("gold"), gold);
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("carrot_blueprint"), blueprints);

  Carrot().Level = 9;
  const int attack = The<PlayerCharacterProvider>().GetStats("carrot").TotalAttack;
  The<HeroTokenRepository>().Get("carrot")->Amount = 40;
  Click("Next");
  Frames(60);
  Click("Previous");
  Frames(60);
  Buy();
  EXPECT_EQ(Carrot().ConfirmedStars, 2);
  EXPECT_GT(The<PlayerCharacterProvider>().GetStats("carrot").TotalAttack, attack);
}

// The number in the menu waits until the player is back there and sees it run.
TEST_F(GrowingTest, TheMenuCountsWhatHasGrown) {
  const auto shown = [] {
    for (const Ref<UI::RampingText>& number : FindAll<UI::RampingText>())
      if (number->object->name == "Attack") return number->text->text;
    return std::string("nowhere");
  };
  const auto price = The<CharacterUpgrades>().Levels.at(0);
  Balances().Update("gold", price.GoldCost);
  Balances().Update("carrot_blueprint", price.BlueprintCost);
  OpenMenu();
  auto& widgets = The<StatWidgetHandler>();
  EXPECT_EQ(widgets.GetEmissionTarget("attack_power")->name, "Attack");
  EXPECT_FALSE(widgets.GetEmissionTarget("luck")) << "the menu doesn't show it";
  const std::string before = shown();
  Click("Touch");
  Frames(30);
  Buy();
  Frames(200);
  EXPECT_EQ(shown(), before);
  Click("Home");
  Frames(200);
  EXPECT_EQ(shown(), std::to_string(std::stoi(before) + 1));
}

// A table that became shorter takes nothing away from those who had come further.
TEST_F(GrowingTest, AHeroAboveTheTopStaysThere) {
  const int top = static_cast<int>(The<CharacterUpgrades>().Levels.size());
  Carrot().ConfirmedStars = 1;
  Carrot().Level = top;
  const int attack = The<PlayerCharacterProvider>().GetStats("carrot").TotalAttack;
  Carrot().Level = top + 3;
  The<PlayerCharacterRepository>().PersistChanges();
  OpenMenu();
  EXPECT_EQ(The<PlayerCharacterProvider>().GetStats("carrot").TotalAttack, attack);
  Click("Touch");
  Frames(30);
  EXPECT_TRUE(ButtonCalled("Next"));
}

TEST_F(GrowingTest, HomeLeadsPastTheCollectionAndBackToIt) {
  OpenMenu();
  Click("Heroes");
  Frames(40);
  Click("Card");
  Frames(40);
  Click("Home");
  Frames(60);
  EXPECT_FALSE(ButtonCalled("Back"));
  Click("Touch");
  Frames(40);
  Click("Back");
  Frames(60);
  EXPECT_TRUE(ButtonCalled("Card"));
  Click("Back");
  Frames(60);
  EXPECT_FALSE(ButtonCalled("Back"));
}

// A star stops everything for two seconds and a half, unless the player has seen enough.
TEST_F(GrowingTest, ATapEndsTheFeastOfAStar) {
  Carrot().Level = 9;
  The<PlayerCharacterRepository>().PersistChanges();
  The<HeroTokenRepository>().Get("carrot")->Amount = 40;
  The<HeroTokenRepository>().PersistChanges();
  OpenMenu();
  Click("Touch");
  Frames(30);
  Buy();
  ASSERT_EQ(Carrot().ConfirmedStars, 2);
  EXPECT_FALSE(ButtonCalled("Next")) << "nobody turns the page meanwhile";
  Click("Night");
  Frames(40);
  EXPECT_TRUE(ButtonCalled("Next"));
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
