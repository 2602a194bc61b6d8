// How screens and popups come, answer and go, and how their presenters find each other.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/time.h"
#include "engine/window.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "tests/errors.h"
#include "tests/playing.h"
#include "ui/highlight.h"
#include "ui/input-blocker.h"
#include "ui/loading-overlay.h"
#include "ui/meta-widgets.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::UI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> told;
std::vector<std::string> Told() { return std::exchange(told, {}); }

// Tells of everything that happens to it.
class Witness : public Presenter, public ITickable, public IDisposable {
 public:
  void Prepare() override { Tell("prepares"); }
  Task<> Show() override { return Tell("shows"), Presenter::Show(); }
  void OnEnabled(bool enabled) override { Tell(enabled ? "on" : "off"); }
  void OnClosed() override { Tell("closed"); }
  void OnFeedbackEvent(std::string_view name) override { Tell("feels " + std::string(name)); }
  void Tick() override { ++ticks; }
  void Dispose() override { Tell("ends"); }
  int ticks = 0;

 protected:
  void Tell(const std::string& what) { told.push_back(view->object->name + " " + what); }
};
PRESENTER(Witness, "popup")

struct Hero {
  std::string name;
};

class InnerWitness : public Witness {
 public:
  Needs<Hero> hero;
};
PRESENTER(InnerWitness)

class OuterWitness : public Witness {
 public:
  void Prepare() override { Tell("prepares for " + inner.front()->hero->name); }
  NeedsAll<InnerWitness> inner;
};
PRESENTER(OuterWitness)

class Hidden : public Witness {
 public:
  bool ShowOnInitialize() const override { return false; }
};
PRESENTER(Hidden, "popup", ScreenPresented{"hidden"})

class Failing : public Presenter, public ITickable {
 public:
  void Prepare() override { throw std::runtime_error("it can't"); }
  void Tick() override { told.push_back("ticks all the same"); }
};
PRESENTER(Failing, "popup")

class Incomplete : public Presenter {
  Element<Button> missing{"Missing"};
};
PRESENTER(Incomplete, "popup")

class Lonely : public Presenter {
  Needs<Hero> nobody;
};
PRESENTER(Lonely, "popup")

struct ScreensTest : testing::Test {
  ScreensTest() {
    Window::SetSize({1920, 1080});
    Told();
  }
  ~ScreensTest() override {
    Scenes::Close();
    if (scope) scope->Dispose();
  }

  // The scope of a scene is built when its objects are there.
  UiFactory& Ui() {
    if (!scope) scope = Scope::Build(nullptr, SceneUiBindings::Configure);
    return *scope->Get<UiFactory>();
  }

  static View& AddView(SceneObject& parent, std::string_view name, std::string_view presenter) {
    SceneObject& object = CreateObject(name, &parent);
    object.Add<Rect>();
    View& view = object.Add<View>();
    view.presenter = PresenterClass::Find(presenter);
    return view;
  }

  void Point(PointerChange change, const SceneObject& at) {
    Ui::LayoutNow();
    const Vec2 place = root.Canvas->object->ToLocal(at.Position());
    Input::Point(change, Vec2(960, 540) + Vec2(place.x, -place.y));
    Application::Frame();
  }
  void Tap(const SceneObject& at) {
    Point(PointerChange::Down, at);
    Point(PointerChange::Up, at);
  }
  std::span<SceneObject* const> Overlays() const { return root.OverlayRoot->Children(); }

  UiRoot& root = *Clone(Assets::NeedTemplate("ui")).Get<UiRoot>();
  std::shared_ptr<Scope> scope;
};

// --- coming and going

TEST_F(ScreensTest, APopupAnswersWhileGameTimeStandsStill) {
  const Time::Factor pause(0);
  const auto dialog = Ui().CreateOverlay<YesNoPresenter>(YesNoContext{.Text = "Again?", .YesText = "Sure"});
  const auto other = Ui().CreateOverlay<YesNoPresenter>(YesNoContext{.YesText = "Yes", .NoText = "No"});
  Wait(1);
  EXPECT_EQ(dialog->view->Part("Text").Get<Text>()->text, "Again?");
  EXPECT_EQ(dialog->view->Part("Title").Get<Text>()->text, "Are you sure?");  // as authored
  EXPECT_FALSE(dialog->view->Part("No").IsActive());

  Tap(other->view->Part("No"));
  Tap(other->view->Part("Yes"));  // too late
  EXPECT_FALSE(other->WaitForDecision().IsDone());
  Wait(0.5);
  EXPECT_FALSE(other->WaitForDecision().Result());
  Tap(dialog->view->Part("Yes"));
  Wait(0.5);
  EXPECT_TRUE(dialog->WaitForDecision().Result());
  EXPECT_THAT(Overlays(), IsEmpty());
  EXPECT_TRUE(dialog->Ended());
}

TEST_F(ScreensTest, TouchesWaitUntilThePlayerHasSeenAScreen) {
  const auto question = [this] {
    return Ui().CreateOverlay<YesNoPresenter>(YesNoContext{.YesText = "Yes", .NoText = "No"});
  };
  const auto surprise = question();
  Wait(0.3);
  const SceneObject& yes = surprise->view->Part("Yes");
  Tap(yes);
  Point(PointerChange::Down, yes);
  Wait(0.6);
  Point(PointerChange::Up, yes);  // it began too early
  Wait(0.5);
  EXPECT_FALSE(surprise->WaitForChoice().IsDone());
  Tap(yes);
  EXPECT_TRUE(surprise->WaitForChoice().IsDone());
  Wait(0.5);

  const auto offer = question();
  offer->view->firstTouch = FirstTouch::AfterCalm;
  for (int i = 0; i < 12; ++i) {
    Tap(offer->view->Part("Yes"));
    Wait(0.18);
  }
  EXPECT_FALSE(offer->WaitForChoice().IsDone());
  Wait(0.2);  // the player has stopped to read
  Tap(offer->view->Part("Yes"));
  EXPECT_TRUE(offer->WaitForChoice().IsDone());
  Wait(0.5);

  std::shared_ptr<YesNoPresenter> wanted;
  Button& opener = CreateObject("opener").Add<Button>();
  opener.clicked.Add(opener, [&] { wanted = question(); });
  opener.Click();
  Frames(2);
  Tap(wanted->view->Part("Yes"));
  EXPECT_FALSE(wanted->WaitForChoice().IsDone());
  Wait(0.15);  // he knew that it would come
  Tap(wanted->view->Part("Yes"));
  EXPECT_TRUE(wanted->WaitForChoice().IsDone());
  Destroy(*opener.object);
}

TEST_F(ScreensTest, APopupLivesInThisOrder) {
  const auto popup = Ui().CreateOverlay<Witness>();
  EXPECT_THAT(Told(), ElementsAre("popup prepares", "popup shows", "popup on"));
  Wait(1);
  EXPECT_NEAR(popup->ticks, 60, 1);
  Send(*popup->view->object, &Component::OnAnimationEvent, "Feedback_Feedback_Coin");
  Send(*popup->view->object, &Component::OnAnimationEvent, "Coin");
  EXPECT_THAT(Told(), ElementsAre("popup feels Coin"));

  Ui().OnViewLifecycle.Add(Ui(), [](const Ref<View>&, bool made) { told.push_back(made ? "is made" : "is gone"); });
  const auto closed = popup->WaitForCloseAsync();
  Tap(popup->view->Part("Close"));
  Tap(popup->view->Part("Close"));
  EXPECT_FALSE(closed.IsDone());
  Wait(0.5);
  EXPECT_TRUE(closed.IsDone());
  EXPECT_THAT(Told(), ElementsAre("popup closed", "popup off", "is gone", "popup ends"));
}

TEST_F(ScreensTest, PopupsLeaveNothingBehindHoweverTheyAreUsed) {
  const auto hurried = Ui().CreateOverlay<Witness>();
  const auto first = hurried->Hide();  // while it opens
  const auto second = hurried->Hide();
  Wait(0.5);
  EXPECT_TRUE(first.IsDone() && second.IsDone());
  EXPECT_THAT(Overlays(), IsEmpty());

  const auto one = Ui().CreateOverlay<Witness>(), two = Ui().CreateOverlay<Witness>();
  EXPECT_THAT(Overlays(), ElementsAre(one->view->object, two->view->object));
  one->Hide();
  two->Hide();
  two->Show();  // it is wanted after all
  Wait(0.5);
  EXPECT_THAT(Overlays(), ElementsAre(two->view->object));
  EXPECT_FALSE(two->WaitForCloseAsync().IsDone());
  Destroy(*two->view->object);
  Wait(0.1);
  EXPECT_TRUE(two->Ended());
}

TEST_F(ScreensTest, APresenterThatFailsTakesItsViewAlong) {
  Ui();
  Scopes::Root();
  const size_t scopes = Scopes::All().size();
  EXPECT_ANY_THROW(Ui().CreateOverlay<Failing>());
  EXPECT_ANY_THROW(Ui().CreateOverlay<Incomplete>());
  EXPECT_ANY_THROW(Ui().CreateOverlay<Lonely>());
  EXPECT_EQ(Ui().Fill(AddView(*root.WindowRoot, "nobody's", "")), nullptr);
  EXPECT_THAT(Overlays(), IsEmpty());
  Wait(0.1);
  EXPECT_THAT(Told(), IsEmpty());
  EXPECT_EQ(Scopes::All().size(), scopes);
}

TEST_F(ScreensTest, AViewMayWaitForItsTimeAndComeAgain) {
  const auto hidden = Ui().CreateOverlay<Hidden>();
  hidden->view->staysWhenHidden = true;
  for (int time = 0; time < 2; ++time) {
    EXPECT_FALSE(hidden->view->object->IsActive());
    hidden->Show();
    Wait(0.5);
    EXPECT_TRUE(hidden->view->object->IsActive());
    const auto closed = hidden->WaitForCloseAsync();
    Tap(hidden->view->Part("Close"));
    EXPECT_FALSE(closed.IsDone());
    Wait(0.5);
    EXPECT_TRUE(closed.IsDone());
  }
}

// --- presenters around each other

TEST_F(ScreensTest, InnerViewsAreReadyFirstAndKnowWhatTheOuterOneWasGiven) {
  UiFactory& ui = Ui();
  View& outer = AddView(*root.OverlayRoot, "outer", "OuterWitness");
  AddView(*outer.object, "first", "InnerWitness");
  AddView(*AddView(*outer.object, "plain", "").object, "second", "InnerWitness").object->SetActive(false);
  const auto presenter = std::dynamic_pointer_cast<OuterWitness>(ui.Fill(outer, {Instance(Hero{"Coconut"})}));
  EXPECT_THAT(Told(), ElementsAre("first prepares", "first shows", "first on", "second prepares",
                                  "outer prepares for Coconut", "outer shows", "outer on"));
  EXPECT_EQ(presenter->inner.size(), 2u);
  Wait(0.5);
  EXPECT_NEAR(presenter->inner[1]->ticks, 30, 1);  // once a frame, though two scopes know it
  Destroy(*outer.object);
  Wait(0.1);
  EXPECT_TRUE(presenter->inner[1]->Ended());  // although its view was never switched on
}

TEST_F(ScreensTest, AScenesServicesFindThePresentersOfItsViews) {
  AddView(*root.WindowRoot, "one", "Witness");
  AddView(*root.WindowRoot, "two", "Witness").object->SetActive(false);
  AddView(*root.WindowRoot, "three", "Failing");
  SceneObject& container = CreateObject("Container", AddView(*root.WindowRoot, "bar", "MetaWidgetsPresenter").object);

  Ui();
  EXPECT_EQ(TakeErrors(), 1) << "of the one that fails";
  EXPECT_EQ(root.WindowRoot->Child("three"), nullptr);
  EXPECT_EQ(scope->GetAll<Witness>().size(), 2u);
  EXPECT_EQ(scope->Get<Witness>()->view->object->name, "two");
  scope->Get<MetaWidgetsPresenterHandler>()->SetVisible(false);
  EXPECT_FALSE(container.ActiveSelf());

  const auto two = scope->Get<Witness>();
  Destroy(*two->view->object);
  Wait(0.1);
  EXPECT_TRUE(two->Ended());
}

TEST_F(ScreensTest, WhatOpensIsNotWhatOtherFingersPressed) {
  const auto guide = Ui().Create<Witness>(root.FtueRoot);  // lies above all that opens, as purses do
  Wait(1);
  const SceneObject& close = guide->view->Part("Close");
  Point(PointerChange::Down, close);
  Ui().CreateOverlay<Witness>();
  Point(PointerChange::Up, close);
  Wait(1);
  ASSERT_TRUE(guide->view);
  Tap(close);
  Wait(1);
  EXPECT_FALSE(guide->view) << "it was meant this time";
}

// --- what covers the screen

TEST_F(ScreensTest, TheLoadingOverlayCoversAllOthersAndDoesNotCountAsOne) {
  Ui();
  const auto loading = scope->Get<LoadingOverlayHandler>();
  const auto menu = Scope::Build(scope, [](Builder& builder) {
                      builder.Register<Metagame::Commons::MainMenuInfoProvider>();
                    })->Get<Metagame::Commons::IMainMenuInfoProvider>();
  loading->Show();
  EXPECT_TRUE(menu->IsOnMainMenu());
  const auto popup = Ui().CreateOverlay<Witness>();
  EXPECT_FALSE(menu->IsOnMainMenu());
  loading->Hide();
  Wait(0.3);
  EXPECT_EQ(root.TopOverlay(), &*popup->view->object);
  loading->Show();
  loading->Show();
  EXPECT_THAT(Overlays(), ElementsAre(popup->view->object, testing::_));
  EXPECT_TRUE(loading->IsShowing());
}

TEST_F(ScreensTest, ALongWaitHasAWayBack) {
  Ui();
  const auto loading = scope->Get<LoadingOverlayHandler>();
  int asked = 0;
  loading->WantsBack.Set(*loading, [&] { ++asked; });
  loading->Show();
  const Ref<SceneObject> back = Overlays().back()->Child("Back");
  Wait(7);
  const auto store = Ui().CreateOverlay<Witness>();
  Wait(7);
  EXPECT_FALSE(back->IsActive()) << "there is something else to see";
  Destroy(*store->view->object);
  Wait(9);
  Tap(*back);
  EXPECT_EQ(asked, 1);
}

TEST_F(ScreensTest, BlockedInputIsFreedAfterAWhile) {
  const auto popup = Ui().CreateOverlay<Witness>();
  const auto blocker = scope->Get<InputBlockerHandler>();
  blocker->BlockInput();
  Wait(4.5);
  Tap(popup->view->Part("Close"));
  EXPECT_FALSE(popup->WaitForCloseAsync().IsDone());
  Wait(1);
  EXPECT_EQ(TakeErrors(), 1) << "nobody has freed it";
  Tap(popup->view->Part("Close"));
  Wait(0.5);
  EXPECT_THAT(Overlays(), IsEmpty());
}

TEST_F(ScreensTest, AHighlightLetsOnlyTheTapsOnItsTargetThrough) {
  const auto page = Ui().CreateOverlay<YesNoPresenter>(YesNoContext{.YesText = "Yes", .NoText = "No"});
  SceneObject &yes = page->view->Part("Yes"), &no = page->view->Part("No"), &title = page->view->Part("Title");
  yes.Add<HighlightTarget>().TargetId = "yes";
  title.Add<HighlightTarget>().TargetId = "title";
  yes.Get<Button>()->clicked.Add(*page, [] { told.push_back("yes"); });
  Wait(1);
  const auto guide = Ui().Create<HighlightUiPresenter>(root.FtueRoot);
  EXPECT_EQ(guide->view->object->Get<CanvasGroup>()->alpha, 0) << "it has nothing to point at";
  guide->SetHighlightEnabled(true);
  Wait(0.1);

  const auto anywhere = guide->HighlightTarget("title", "Read this");
  Tap(no);
  EXPECT_TRUE(anywhere.IsDone());

  const auto pressed = guide->HighlightTarget("yes", "Tap here");
  [](Task<> pressed) -> Task<> {
    co_await pressed;
    told.push_back("step");
  }(pressed);
  Tap(no);
  EXPECT_FALSE(pressed.IsDone());
  EXPECT_FALSE(page->WaitForDecision().IsDone());
  yes.Get<Button>()->interactable = false;
  Tap(yes);
  EXPECT_FALSE(pressed.IsDone()) << "the button hasn't answered";
  yes.Get<Button>()->interactable = true;
  Tap(yes);
  EXPECT_THAT(Told(), ElementsAre("step", "yes"));

  EXPECT_TRUE(guide->HighlightTarget("nowhere", "").IsDone());
  EXPECT_EQ(TakeErrors(), 1);
  guide->SetHighlightEnabled(false);
  Wait(0.3);
  EXPECT_EQ(guide->view->object->Get<CanvasGroup>()->alpha, 0);
  EXPECT_NE(Ui::Under({960, 540}), guide->view->object);
}

TEST_F(ScreensTest, AHighlightFindsATargetThatIsMadeAnew) {
  const auto page = Ui().CreateOverlay<YesNoPresenter>(YesNoContext{.YesText = "Yes", .NoText = "No"});
  SceneObject& yes = page->view->Part("Yes");
  yes.Add<HighlightTarget>().TargetId = "yes";
  Wait(1);
  const auto guide = Ui().Create<HighlightUiPresenter>(root.FtueRoot);
  guide->SetHighlightEnabled(true);
  const auto pressed = guide->HighlightTarget("yes", "Tap here");
  SceneObject& another = Clone(yes, yes.Parent());
  Destroy(yes);
  Wait(0.1);
  Tap(page->view->Part("No"));
  EXPECT_FALSE(pressed.IsDone());
  Tap(another);
  EXPECT_TRUE(pressed.IsDone());
}

// --- what the makers learn

struct Makers final : virtual Service, Commons::ICrashReportKeySetter {
  void SetKey(std::string_view key, std::string_view value) override { keys[std::string(key)] = value; }
  std::map<std::string, std::string> keys;
};

TEST_F(ScreensTest, CrashReportsAndNewsTellWhatWasOpened) {
  const auto outer = Scope::Build(nullptr, [](Builder& builder) {
    builder.Register<Makers>();
    builder.Register<RotatingOverlayLogger>();
    builder.Register<Commons::News>();
  });
  const auto news = outer->Get<Commons::News>();
  news->On<ScreenPresented>().Add(*outer->Get<Makers>(), [](auto& screen) { told.push_back("screen " + screen.Name); });
  news->On<PopupOpened>().Add(*outer->Get<Makers>(), [](auto& popup) { told.push_back("popup " + popup.Name); });
  news->On<PopupClosed>().Add(*outer->Get<Makers>(), [](auto& popup) { told.push_back("closed " + popup.Name); });
  scope = Scope::Build(outer, [](Builder& builder) { SceneUiBindings::Configure(builder); });
  const auto ui = scope->Get<UiFactory>();
  ui->CreateOverlay<YesNoPresenter>(YesNoContext{});
  for (int i = 0; i < 9; ++i) ui->CreateOverlay<Hidden>();
  Told();
  ui->CreateOverlay<YesNoPresenter>(YesNoContext{});
  EXPECT_THAT(Told(), testing::Not(testing::Contains(testing::StartsWith("popup"))));
  const auto popup = ui->CreateOverlay<YesNoPresenter>(YesNoContext{.ReportedName = "revive"});
  ui->CreateOverlay<Hidden>();
  EXPECT_THAT(Told(), testing::IsSupersetOf({"popup revive", "screen hidden"}));
  Destroy(*popup->view->object);
  Application::Frame();
  EXPECT_THAT(Told(), testing::Contains("closed revive"));
  const auto& keys = outer->Get<Makers>()->keys;
  EXPECT_EQ(keys.size(), 10u);
  EXPECT_EQ(keys.at("OverlayHistory_0"), "Hidden");
  EXPECT_EQ(keys.at("OverlayHistory_1"), "YesNoPresenter-YesNoContext");
  EXPECT_EQ(keys.at("OverlayHistory_9"), "Hidden");
  Scenes::Close();
  outer->Dispose();
}

}  // namespace
}  // namespace Talvero::UI
