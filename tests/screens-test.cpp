// How screens and popups come, answer and go.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/assets.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/window.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::UI {
namespace {

struct ScreensTest : testing::Test {
  ScreensTest() { Window::SetSize({1920, 1080}); }
  ~ScreensTest() override {
    Scenes::Close();
    if (scope) scope->Dispose();
    Time::SetScale(1);
    EXPECT_EQ(Log::ErrorCount(), errors);
  }

  static void Run(double seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) Application::Frame();
  }
  static void Tap(Ref<Button> button) {
    Ui::LayoutNow();
    const Vec2 place = Flat(button->object->Position()) - Flat(Find<Canvas>()->object->Position());
    const Vec2 pixels = Vec2(960, 540) + Vec2(place.x, -place.y) * 100.f;
    Input::Point(PointerChange::Down, pixels);
    Application::Frame();
    Input::Point(PointerChange::Up, pixels);
    Application::Frame();
  }

  UiRoot& root = *Clone(Assets::NeedTemplate("ui")).Get<UiRoot>();
  std::shared_ptr<Scope> scope = Scope::Build(nullptr, SceneUiBindings::Configure);
  std::shared_ptr<UiFactory> ui = scope->Get<UiFactory>();
  int errors = Log::ErrorCount();
};

TEST_F(ScreensTest, APopupAnswersWhileGameTimeStandsStill) {
  Time::SetScale(0);
  const auto dialog = ui->CreateOverlay<YesNoPresenter>(YesNoContext{.Text = "Again?", .YesText = "Sure"});
  Run(0.1);
  EXPECT_FALSE(root.OverlayRoot->Child("No")->IsActive());
  Tap(dialog->view->Part("Yes").Get<Button>());
  const auto answer = dialog->WaitForDecision();
  EXPECT_FALSE(answer.IsDone());
  Run(0.5);
  EXPECT_TRUE(answer.Result());
  EXPECT_TRUE(root.OverlayRoot->Children().empty());
  EXPECT_TRUE(dialog->Ended());
}

}  // namespace
}  // namespace Talvero::UI
