// What opens in the menu one after another, and how new players are led there.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/assets.h"
#include "engine/input.h"
#include "engine/scene/scene-scope.h"
#include "engine/window.h"
#include "main-menu/Runtime/Ftue/ftue-conditions.h"
#include "main-menu/Runtime/GameFeatures/feature-button.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "main-menu/Runtime/Quests/quests-popup.h"
#include "tests/in-the-menu.h"
#include "tests/make.h"
#include "ui/ui-root.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

using Commons::GameFeatureState;

struct MenuFeaturesTest : InTheMenu {
  static Metagame::Commons::FeatureAccessTracker& Marks() { return The<Metagame::Commons::FeatureAccessTracker>(); }

  // Where the hand points; none when the hand isn't there.
  static Ref<Rect> Spotlight() {
    const SceneObject& led = *Find<UI::UiRoot>()->FtueRoot;
    return led.Children().empty() ? nullptr : led.Child("Spotlight")->Get<Rect>();
  }
  static bool IsLed() {  // nothing else can be tapped
    return Spotlight() && Spotlight()->object->GetInParents<CanvasGroup>()->blocksPointer;
  }
  static void Tap(Vec2 place) {  // 0..1 of the window, from its upper left
    Input::Point(PointerChange::Down, place * Window::Size());
    Frames(5);
    Input::Point(PointerChange::Up, place * Window::Size());
    Frames(5);
  }
  static void FollowTheHand() {
    const auto corners = Spotlight()->Corners();
    const Ref<Camera> camera = Find<UI::UiRoot>()->Canvas->SeenBy();
    Tap(camera->WorldToScreen((corners[0] + corners[2]) / 2.f) / Window::Size());
  }
};

TEST_F(MenuFeaturesTest, AWayOpensWithItsWorld) {
  GameFeatureButton& way = Clone(Assets::Component<GameFeatureButton>("menu-button"));
  const auto isSeen = [&](std::string_view part) { return way.object->Child(part)->IsActive(); };
  way.SetState(GameFeatureState::Locked, 3);
  EXPECT_TRUE(isSeen("Locked"));
  EXPECT_FALSE(isSeen("Icon"));
  EXPECT_FALSE(way.button->interactable);
  EXPECT_EQ(way.lockedText->text, "Beat World 2");
  EXPECT_EQ(way.lockedShape->sprite, way.icon->sprite);

  way.SetState(GameFeatureState::Unlocked, 3);
  EXPECT_FALSE(isSeen("Locked"));
  EXPECT_TRUE(isSeen("Icon"));
  EXPECT_TRUE(way.button->interactable);

  way.SetState(GameFeatureState::Hidden, 3);
  way.SetState(GameFeatureState::Unlocked, 3);
  EXPECT_FALSE(way.object->IsActive()) << "a hidden one stays away";
}

TEST_F(MenuFeaturesTest, NobodyIsCalledToALock) {
  OpenMenu();
  Balances().Update("talent_keys", 1);
  const Ref<GameFeatureButton> way = ButtonCalled("Talents")->object->Get<GameFeatureButton>();
  auto& pips = The<PipButtonsHandler>();
  const SceneObject& pip = *way->object->Child("Pip");
  EXPECT_TRUE(pip.ActiveSelf());
  way->SetState(GameFeatureState::Locked, 2);
  EXPECT_FALSE(pip.ActiveSelf());
  way->SetState(GameFeatureState::Unlocked, 2);
  EXPECT_TRUE(pip.ActiveSelf());
  EXPECT_TRUE(pips.HasVisiblePip());
}

// --- lessons

struct Said final : IFtueCondition {
  explicit Said(bool holds) : holds(holds) {}
  std::string Description() const override { return holds ? "yes" : "no"; }
  const bool holds;
};
struct Listener final : virtual Service, IFtueConditionEvaluator {
  bool CanEvaluate(const IFtueCondition& condition) const override { return dynamic_cast<const Said*>(&condition); }
  bool Evaluate(const IFtueCondition& condition) const override { return static_cast<const Said&>(condition).holds; }
};

TEST(FtueConditionsTest, GroupsJoinFromTheFirstToTheLast) {
  const auto conditions = Make<FtueConditions>(std::make_shared<Listener>());
  constexpr auto All = ConditionOperator::All, Any = ConditionOperator::Any;
  const auto group = [](ConditionOperator how, std::vector<bool> said, ConditionOperator next) {
    FtueConditionGroup group{.GroupOperator = how, .ConcatOperator = next};
    for (const bool holds : said) group.Conditions.push_back(std::make_shared<Said>(holds));
    return group;
  };
  EXPECT_TRUE(conditions->Hold({}));
  EXPECT_TRUE(conditions->Hold({group(All, {}, Any)}));
  EXPECT_FALSE(conditions->Hold({group(Any, {}, Any)}));
  EXPECT_FALSE(conditions->Hold({group(All, {true, false}, Any)}));
  EXPECT_TRUE(conditions->Hold({group(Any, {true, false}, All)}));
  // (first or second) and third, whatever the last one says of a next one.
  EXPECT_FALSE(conditions->Hold({group(All, {true}, Any), group(All, {false}, All), group(All, {false}, Any)}));
  EXPECT_TRUE(conditions->Hold({group(All, {true}, Any), group(All, {false}, All), group(All, {true}, Any)}));
}

TEST_F(MenuFeaturesTest, ConditionsKnowThePlayer) {
  OpenMenu();
  auto& conditions = The<FtueConditions>();
  const auto check = [&](auto condition, std::string_view description, bool holds) {
    EXPECT_EQ(condition.Description(), description);
    EXPECT_EQ(conditions.Holds(condition), holds) << description;
  };
  FtueFlagSetCondition flag;
  flag.Flag = "hero_claimed";
  check(flag, "hero_claimed is set", false);
  flag.CheckSet = false;
  check(flag, "hero_claimed is not set", true);
  LockedCharacterStepCondition hero;
  hero.CharacterId = "watermelon";
  check(hero, "watermelon locked", false);
  hero.CharacterId = "hotcrossbun";
  check(hero, "hotcrossbun locked", true);
  LockedTalentStepCondition talent;
  talent.TalentId = "strong-arm";
  check(talent, "strong-arm locked", true);
  WorldProgressCondition world;
  check(world, "World is  1", true);
  world.Not = true;
  check(world, "World is Not 1", false);
}

// In each menu the hand leads to one new thing. Nothing is new twice, and a player who leaves comes back to the same.
TEST_F(MenuFeaturesTest, EachRunOpensOneThing) {
  OpenMenu();
  EXPECT_FALSE(Spotlight()) << "who has never played isn't led";
  Marks().RecordSeenFtue("first_play");
  StartGame();
  EXPECT_FALSE(ButtonCalled("Shop")) << "he has left his first run, and would miss it later";
  EXPECT_FALSE(Spotlight());
  Marks().RecordSeenFtue("retry_ftue_completed");
  StartGame();
  EXPECT_FALSE(ButtonCalled("Talents"));
  EXPECT_FALSE(ButtonCalled("Shop"));
  EXPECT_FALSE(IsLed()) << "he looks around first";
  Frames(150);
  FollowTheHand();
  StartGame();
  Frames(150);
  EXPECT_TRUE(IsLed()) << "he hasn't seen it yet";

  // Goes where the hand points, and looks at what opens, until he knows. Then he is left alone.
  const auto follow = [](std::string_view lesson) {
    for (int i = 0; i < 60 && !Marks().HasSeenFtue(lesson); ++i) {
      if (ButtonCalled("Fine"))
        Click("Fine");
      else if (IsLed())
        FollowTheHand();
      else if (ButtonCalled("Close"))
        Click("Close");
      else
        Tap({0.5f, 0.9f});
      Frames(60);
    }
    EXPECT_TRUE(Marks().HasSeenFtue(lesson)) << lesson;
    Frames(60);
    EXPECT_FALSE(IsLed()) << lesson;
    StartGame();
  };
  follow("hero_claimed");
  EXPECT_FALSE(ButtonCalled("Quests"));
  follow("hero_grown");
  EXPECT_TRUE(ButtonCalled("Quests"));
  EXPECT_FALSE(ButtonCalled("Talents"));
  Frames(150);
  FollowTheHand();
  Frames(120);
  EXPECT_TRUE(ButtonCalled("TodayTab"));
  EXPECT_FALSE(IsLed()) << "the player looks at his quests in peace";
  follow("first_quests");
  EXPECT_TRUE(ButtonCalled("Talents"));
  EXPECT_FALSE(ButtonCalled("Shop"));
  follow("talent_claimed");
  EXPECT_TRUE(ButtonCalled("Shop"));
  EXPECT_FALSE(Spotlight());
}

// Whatever worlds are won meanwhile: what a lesson hides was hidden by all before it.
TEST(LessonsTest, NothingLeavesTheMenuAgain) {
  const auto menu = Assets::Load<PlayScreenSettings>("play-screen-settings");
  for (size_t i = 1; i < menu->ftueFlows.size(); ++i)
    for (const auto& hidden : menu->ftueFlows[i].TemporarilyHiddenFeatures)
      EXPECT_THAT(menu->ftueFlows[i - 1].TemporarilyHiddenFeatures, testing::Contains(hidden))
          << menu->ftueFlows[i].FlowId;
}

// The menu has new tickets then.
TEST_F(MenuFeaturesTest, ADayMayBeginDuringALesson) {
  for (int world = 0; world < 4; ++world) The<Commons::IGameProgressController>().FinishCurrentWorld();
  for (const char* lesson : {"first_play", "retry_ftue_completed", "hero_claimed", "hero_grown", "first_heroes",
                             "first_quests", "first_talents", "first_shop", "first_harvest", "first_club"})
    Marks().RecordSeenFtue(lesson);
  OpenMenu();
  Click("Fine");
  Frames(60);
  const auto isSeen = [](std::string_view event) {
    const auto ways = FindAll<GameFeatureButton>();
    return std::ranges::any_of(ways, [&](auto& way) { return way->featureId == event; });
  };
  ASSERT_TRUE(IsLed() && isSeen("dozovuvi") && !isSeen("zovez_iduza"));
  The<DailyTimerService>().OnDayStarted().Raise(DateTime());
  Frames(10);
  EXPECT_FALSE(isSeen("zovez_iduza"));
  Tap({0.5f, 0.9f});
  EXPECT_FALSE(Marks().HasSeenFtue("first_dozovuvi")) << "he hasn't tapped the ticket";
  FollowTheHand();
  EXPECT_TRUE(Marks().HasSeenFtue("first_dozovuvi"));
}

// The last thing that the hand shows may open only when the hand is gone.
TEST_F(MenuFeaturesTest, ALessonMayEndBeforeItsScreenOpens) {
  OpenMenu();
  for (const char* lesson : {"first_play", "retry_ftue_completed", "hero_claimed", "hero_grown", "first_heroes"})
    Marks().RecordSeenFtue(lesson);
  StartGame();
  Frames(150);
  ButtonCalled("Quests")->clicked.Clear();
  FollowTheHand();
  Frames(30);
  ASSERT_FALSE(Spotlight());
  The<UI::UiFactory>().CreateOverlay<QuestsPopupPresenter>();
  Frames(10);
  EXPECT_TRUE(ButtonCalled("TodayTab"));
}

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
