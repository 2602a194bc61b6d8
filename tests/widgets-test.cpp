// Small things of the interface that move by themselves.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/window.h"
#include "tests/errors.h"
#include "tests/playing.h"
#include "ui/display-texts.h"
#include "ui/edit-config-asset.h"
#include "ui/error-clipboard.h"
#include "ui/feedback-settings.h"
#include "ui/overlay-text.h"
#include "ui/pop-text.h"
#include "ui/ramping.h"
#include "ui/sliding-drawers.h"
#include "ui/toggle-button.h"
#include "ui/ui-factory.h"

namespace Talvero::UI {
namespace {

using testing::ElementsAre;

struct WidgetsTest : testing::Test {
  WidgetsTest() { Window::SetSize({1920, 1080}); }
  ~WidgetsTest() override {
    Scenes::Close();
    if (scope) scope->Dispose();
  }

  template <class T>
  T& Make(std::string_view address) {
    return *Clone(Assets::NeedTemplate(address), &*root.WindowRoot).Get<T>();
  }

  UiRoot& root = *Clone(Assets::NeedTemplate("ui")).Get<UiRoot>();
  std::shared_ptr<Scope> scope = Scope::Build(nullptr, SceneUiBindings::Configure);
};

TEST_F(WidgetsTest, ABarRunsToItsValueInTheColourOfItsPart) {
  RampingBarView& bar = CreateObject("bar", &*root.WindowRoot).Add<RampingBarView>();
  bar.object->Add<Rect>();
  for (const char* name : {"low", "middle", "high"}) {
    bar.barImages.emplace_back(&CreateObject(name, bar.object).Add<Image>());
    bar.barImages.back()->object->Add<Rect>();
  }
  bar.normalizedCutoffs = {0.3f, 0.6f, 1};
  int steps = 0;
  bar.OnValueChanged.Add(bar, [&] { ++steps; });
  auto seen = [&](float value) {
    bar.SetValue(value, true);
    std::string names;
    for (const Ref<Image>& image : bar.barImages)
      if (image->object->ActiveSelf()) names += image->object->name;
    return names;
  };
  bar.SetMaxValue(100);
  EXPECT_EQ(seen(0), "");
  EXPECT_EQ(seen(30), "low");
  EXPECT_EQ(seen(45), "middle");
  EXPECT_EQ(seen(100), "high");
  EXPECT_EQ(steps, 0);

  bar.SetValue(0, false);
  Time::Factor pause(0);  // as under a popup
  Frames(117);
  EXPECT_TRUE(bar.IsAnimating());
  Frames(2);
  EXPECT_FALSE(bar.IsAnimating());
  EXPECT_NEAR(steps, 118, 1);
  pause.Set(1);

  bar.SetMaxValue(0);
  bar.SetValue(50, false);
  Frames(10);
  EXPECT_EQ(bar.CurrentValue(), 0);
}

TEST_F(WidgetsTest, DrawersMoveUpWhenOneHasLeft) {
  auto& shelf = CreateObject("shelf", &*root.WindowRoot).Add<SlidingDrawerContainerView>();
  shelf.container = &shelf.object->Add<Rect>();
  shelf.hiddenPosition = {0, -300};
  shelf.spacing = 100;
  std::vector<Ref<Rect>> drawers;
  for (int i = 0; i < 3; ++i) {
    drawers.emplace_back(&CreateObject("drawer").Add<Rect>());
    shelf.AddDrawer(drawers.back(), true);
    EXPECT_EQ(drawers.back()->Position(), Vec2(100 * i, -300));
  }
  auto places = [&] { return std::vector{drawers[0]->Position(), drawers[1]->Position(), drawers[2]->Position()}; };
  Frames(30);
  EXPECT_THAT(places(), ElementsAre(Vec2(0, 0), Vec2(100, 0), Vec2(200, 0)));

  shelf.HideDrawer(drawers[0]);
  Frames(3);
  shelf.ShowDrawer(drawers[0]);  // comes back from where it is
  EXPECT_GT(drawers[0]->Position().y, -300);
  Frames(30);
  EXPECT_THAT(places(), ElementsAre(Vec2(0, 0), Vec2(100, 0), Vec2(200, 0)));

  shelf.HideDrawer(drawers[0]);
  Frames(60);
  EXPECT_THAT(places(), ElementsAre(Vec2(0, -300), Vec2(0, 0), Vec2(100, 0)));

  shelf.HideDrawer(drawers[1]);
  shelf.ShowDrawer(drawers[0]);
  shelf.Sort({drawers[0], drawers[2]});
  Frames(3);
  EXPECT_EQ(drawers[0]->Position().y, -300) << "it waits for the one who leaves";
  Frames(60);
  EXPECT_THAT(places(), ElementsAre(Vec2(0, 0), Vec2(0, -300), Vec2(100, 0)));
  shelf.HideAll();
  Frames(60);
  EXPECT_THAT(places(), testing::Each(testing::Field(&Vec2::y, -300)));
}

TEST_F(WidgetsTest, ASwitchShowsItsValueWheneverItIsSeenAgain) {
  auto& button = Make<ToggleButton>("switch");
  const Ref<SceneObject> crossed = button.offObject = &CreateObject("crossed");
  std::vector<bool> told;
  button.Toggled.Add(button, [&](bool on) { told.push_back(on); });
  button.SetValue(true);
  EXPECT_EQ(button.animator->State(), "Enable");
  EXPECT_FALSE(crossed->IsActive());
  button.button->Click();
  EXPECT_EQ(button.animator->State(), "ToggleOff");
  EXPECT_TRUE(crossed->IsActive());
  EXPECT_THAT(told, ElementsAre(false));
  button.object->SetActive(false);
  Frames(2);
  button.object->SetActive(true);
  Frames(2);
  EXPECT_EQ(button.animator->State(), "Disable");
  button.SetInteractable(false);
  EXPECT_EQ(button.animator->State(), "DisabledVisually");
  button.SetInteractable(true);
  EXPECT_EQ(button.animator->State(), "Disable");
}

TEST_F(WidgetsTest, SwitchesForSoundShowWhatIsChangedElsewhere) {
  scope->Dispose();
  scope = Scope::Build(Scopes::Root(), SceneUiBindings::Configure);
  const auto audio = scope->Get<Commons::IAudioManager>();
  const auto switches = scope->Get<UiFactory>()->CreateOverlay<FeedbackSettingsPresenter>();
  const ToggleButton& music = *switches->view->Part("MusicRow/Switch").Get<ToggleButton>();
  for (const bool on : {false, true}) {
    audio->SetMusicEnabled(on);
    EXPECT_NE(music.Value(), on);
    scope->Get<FeedbackSettingsHandler>()->Refresh();
    EXPECT_EQ(music.Value(), on);
  }
}

TEST_F(WidgetsTest, NoticesOfOneKindAreOne) {
  const Ref<OverlayTextContainer> notices = Find<OverlayTextContainer>();
  auto collection = std::make_shared<OverlayTextCollection>();
  for (int i = 0; i < 11; ++i) collection->entries.push_back({std::to_string(i), "text"});
  notices->entries = collection;
  auto seen = [&] { return notices->object->GetAllInChildren<OverlayText>().size(); };

  notices->Show("0", OverlayTextType::Info);
  Frames(90);
  notices->Show("0", OverlayTextType::Info);
  EXPECT_EQ(seen(), 1);
  notices->Show("0", OverlayTextType::Error);
  EXPECT_EQ(seen(), 2);
  Frames(60);  // the first would be gone by now
  EXPECT_EQ(seen(), 2);
  Frames(70);
  EXPECT_EQ(seen(), 0);
  for (int i = 0; i < 11; ++i) notices->Show(std::to_string(i), OverlayTextType::Info);
  notices->Show("unknown", OverlayTextType::Info);
  EXPECT_EQ(seen(), 11);
  notices->Hide("0");
  EXPECT_EQ(seen(), 10);
}

TEST_F(WidgetsTest, NoticesAreStillReadInTheNextScene) {
  Find<OverlayTextContainer>()->Show("character_not_unlocked", OverlayTextType::Info);
  Scenes::Load("Gallery");
  Frames(10);
  EXPECT_TRUE(Find<OverlayText>());
  EXPECT_EQ(FindAll<OverlayTextContainer>().size(), 1u);
}

TEST_F(WidgetsTest, PopTextsAreUsedAgain) {
  const auto texts = scope->Get<PopTextController>();
  root.WindowRoot->SetLocalScale(2);
  texts->Show("+5", *root.WindowRoot, {30, 40});
  const Ref<PopText> first = root.WindowRoot->GetInChildren<PopText>();
  EXPECT_EQ(first->textField->text, "+5");
  EXPECT_EQ(first->object->LocalScale(), Vec3(1));
  EXPECT_EQ(Flat(first->object->LocalPosition()), Vec2(30, 40));
  Frames(90);
  EXPECT_FALSE(first->IsActive());
  CreateObject("MainCamera").Add<Camera>();
  texts->Show("+6", {0, 0});
  EXPECT_EQ(root.OverlayRoot->GetInChildren<PopText>(), first);
}

TEST_F(WidgetsTest, DevelopersChangeSettingsWhileTheGameRuns) {
  const auto settings = Assets::Load<OverlayTextCollection>("overlay-texts");
  const auto sounds = Assets::Load<Commons::AudioSettings>("audio-settings");
  WatchForEditing();
  auto press = [] {
    Input::Press("F2");
    Frames(2);
    Input::Release("F2");
  };
  const auto open = [&](std::string_view address) {
    press();
    for (const Ref<Button>& button : FindAll<Button>()) {
      const SceneObject* label = button->object->Child("Label");
      if (label && label->Get<Text>()->text == address) button->Click();
    }
    Frames(2);
  };
  open("audio-settings");
  const Ref<TextInput> first = Find<TextInput>();
  const std::string before = first->value;
  EXPECT_EQ(before, fmt::format("{}", sounds->sfxTrackVolume));
  first->changed.Raise("0.25");
  EXPECT_EQ(sounds->sfxTrackVolume, 0.25f);
  first->changed.Raise("0.");  // not there yet
  EXPECT_EQ(sounds->sfxTrackVolume, 0.25f);
  first->changed.Raise(before);
  press();
  EXPECT_FALSE(Find<TextInput>());

  open("overlay-texts");
  const std::string text = settings->entries[0].Value;
  FindAll<TextInput>()[1]->changed.Raise("Not yet!");
  EXPECT_EQ(std::exchange(settings->entries[0].Value, text), "Not yet!") << "in a list";
  press();
}

TEST_F(WidgetsTest, DevelopersAreToldOfErrorsAndCanCopyThem) {
  WatchForErrors();
  const Ref<ErrorClipboardHelper> helper = Find<ErrorClipboardHelper>();
  Frames(2);
  EXPECT_FALSE(helper->notice->IsActive());
  for (const char* what : {"no coins", "no coins", "no hero"}) Log::Error("{}, as expected by a test", what);
  Frames(2);
  EXPECT_TRUE(helper->notice->IsActive());
  EXPECT_THAT(helper->Report(), testing::MatchesRegex("no coins, as expected by a test x 2 \n .*\\(.*\n\n"
                                                      "no hero, as expected by a test x 1 \n .*"));
  testing::internal::CaptureStderr();
  Input::Point(PointerChange::Down, {5, 5});
  Frames(1);
  Input::Point(PointerChange::Up, {5, 5});
  Frames(1);
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(helper->Report()));
  Frames(200);
  EXPECT_FALSE(helper->notice->IsActive()) << "after three seconds";
  EXPECT_EQ(TakeErrors(), 3);
}

TEST(DisplayTexts, AreWithoutTags) {
  const std::pair<const char*, const char*> cases[] = {
      {"plain", "plain"}, {"a <b>big</b> box", "a big box"}, {"2 > 1 <b>!", "2 > 1 !"}, {"1 < 2", "1 < 2"}};
  for (const auto& [with, without] : cases) EXPECT_EQ(WithoutRichText(with), without);
  EXPECT_EQ(ToDisplayString(-1234567), "-1,234,567");
}

}  // namespace
}  // namespace Talvero::UI
