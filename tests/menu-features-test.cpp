// What opens in the menu one after another, and how new players are led there.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/assets.h"
#include "engine/scene/scene-scope.h"
#include "main-menu/Runtime/GameFeatures/feature-button.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "tests/in-the-menu.h"

namespace Talvero::Ottrel::MainMenu {
namespace {

using Commons::GameFeatureState;

struct MenuFeaturesTest : InTheMenu {};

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
  OpenMenu();  // with a key for heroes
  const Ref<GameFeatureButton> way = Find("Heroes")->object->Get<GameFeatureButton>();
  const auto pips = Engine::Find<SceneScope>()->GetScope()->Get<PipButtonsHandler>();
  const SceneObject& pip = *way->object->Child("Pip");
  EXPECT_TRUE(pip.ActiveSelf());
  way->SetState(GameFeatureState::Locked, 2);
  EXPECT_FALSE(pip.ActiveSelf());
  way->SetState(GameFeatureState::Unlocked, 2);
  EXPECT_TRUE(pip.ActiveSelf());
  EXPECT_TRUE(pips->HasVisiblePip());
}

}  // namespace
}  // namespace Talvero::Ottrel::MainMenu
