// The settings, and the ways from the game to those who make it.
#include <gmock/gmock.h>

#include "main-menu/Runtime/Splash/terms.h"
#include "metagame/Runtime/Commons/Support/support.h"
#include "metagame/Runtime/Ratings/ratings.h"
#include "platform/notifications.h"
#include "tests/errors.h"
#include "tests/hand-clock.h"
#include "tests/in-the-menu.h"
#include "tests/make.h"
#include "ui/skip-animations.h"
#include "ui/toggle-button.h"
#include "ui/ui-factory.h"
#include "ui/ui-root.h"

namespace Talvero::Metagame {
namespace {

using testing::HasSubstr;

// Each test starts from the opened menu. OpenSettings lets 60 frames pass after its click, so that
// the popup has its buttons before a test looks for them; the clicks below are followed by frames
// for the same reason.
struct SettingsTest : Ottrel::InTheMenu {
  static void OpenSettings() {
    OpenMenu();
    Click("Settings");
    Frames(60);
  }
  // The order of the two checks matters: is_empty throws for a path that doesn't exist, so a
  // missing folder has to count as "no files" first.
  static bool HasFiles() {
    const std::filesystem::path data = Files::Data();
    return std::filesystem::exists(data) && !std::filesystem::is_empty(data);
  }
};

TEST_F(SettingsTest, WhatIsDeletedStaysDeleted) {
  OpenSettings();
  Click("Delete");
  Frames(60);
  Click("Yes");  // it is called "No"
  Frames(60);
  EXPECT_TRUE(HasFiles());
  EXPECT_TRUE(ButtonCalled("Delete")) << "nothing has happened";

  // Something is put on top of the starting gold, so that the 100 at the end can't come from a
  // balance that was left as it was.
  Balances().Update("gold", 5000);
  Click("Delete");
  Frames(60);
  // The names are crossed, so this is the button that goes through with the deletion.
  Click("No");
  Frames(60);
  EXPECT_TRUE(ButtonCalled("Quit")) << "there is nothing else to do";
  Application::paused.Raise();
  EXPECT_TRUE(The<Platform::LoggedNotifications>().scheduled.empty()) << "nothing is left to be reminded of";
  Application::resumed.Raise();
  // A change after the deletion must not be carried over: when the menu is opened anew, these 5000
  // are gone as well.
  Balances().Update("gold", 5000);
  Frames(60);
  OpenMenu();
  EXPECT_EQ(Balances().GetAdjustedResourceAmount("gold"), 100) << "as a new player has it";
}

TEST_F(SettingsTest, FastCardsStayFast) {
  OpenSettings();
  EXPECT_FALSE(Talvero::UI::SkipAnimationsProvider::SkipAnimations());
  // The button is looked up inside the overlay's "FastCards" child, as it need not bear that name
  // itself.
  const Ref<Button> row = Find<Talvero::UI::UiRoot>()->OverlayRoot->Child("FastCards")->GetInChildren<Button>();
  row->Click();
  EXPECT_EQ(Preferences::GetInt("ShowHints"), 1);
  // A click has stored 1. A stored 2 still reads as false, so being other than zero is not enough
  // to count as on.
  Preferences::SetInt("ShowHints", 2);
  EXPECT_FALSE(Talvero::UI::SkipAnimationsProvider::SkipAnimations());
}

TEST_F(SettingsTest, AreUpToDateOnAPageOfAScrollingMenu) {
  using namespace Talvero::UI;
  OpenMenu();
  // A scrolling menu with a single page is built by hand: the window holds the ScrollView, the
  // "Pages" object is its content, and the settings panel, cloned without the rest of its popup,
  // lies in there as page 0.
  SceneObject& window = CreateObject("Menu", &*Engine::Find<UiRoot>()->Canvas->object);
  window.Add<Rect>();
  ScrollView& menu = window.Add<ScrollView>();
  SceneObject& pages = CreateObject("Pages", &window);
  menu.content = &pages.Add<Rect>();
  SceneObject& settings = Clone(*Assets::NeedTemplate("settings-popup").Child("Panel"), &pages);
  Ask<UiFactory>(menu)->Fill(*settings.Get<View>());
  const Ref<ToggleButton> fastCards = settings.Child("FastCards")->GetInChildren<ToggleButton>();
  // The setting is changed behind the toggle's back, after it was filled. It shows the old value
  // until the menu scrolls to its page, which is what brings it up to date.
  SkipAnimationsProvider::SetSkipAnimations(true);
  EXPECT_FALSE(fastCards->Value());
  menu.ScrollToPage(0);
  Frames(60);
  EXPECT_TRUE(fastCards->Value());
}

TEST_F(SettingsTest, WhatHasNoAddressHasNoButton) {
  OpenSettings();
  EXPECT_FALSE(ButtonCalled("Help"));
  const auto terms = Assets::Load<Ottrel::MainMenu::TermsSettings>("terms-settings");
  // Each page is a path below the content folder. An empty one would lead to the folder itself,
  // which is no regular file, and fail here.
  for (const std::string& page :
       {terms->ToSLink, terms->PrivacyPolicyLink, The<Commons::SocialSettings>().socialPageUrl})
    EXPECT_TRUE(std::filesystem::is_regular_file(Files::Content() / page)) << page;
}

TEST_F(SettingsTest, TheFirstVisitToThePageOfHeroesPays) {
  OpenSettings();
  const auto gems = [] { return Balances().GetAdjustedResourceAmount("gems"); };
  // What the player has is taken before the clicks, so the test holds whatever he starts with. Two
  // clicks must bring 50 together, not 50 each.
  const int before = gems();
  Click("Social");
  Click("Social");
  Frames(400);
  EXPECT_EQ(gems(), before + 50);
  EXPECT_FALSE(ButtonCalled("Social")->object->Child("Badge")->ActiveSelf());
}

TEST_F(SettingsTest, NothingElseOpensWhileTheStoreIsAsked) {
  OpenSettings();
  Click("RemoveAds");
  // Asked right after the click, with no frame between. The button is still there, or it couldn't
  // be dereferenced, but no place on it can be tapped until the store is cancelled and the message
  // closed.
  EXPECT_FALSE(PlaceToTap(*ButtonCalled("Delete")));
  Frames(60);
  Click("Cancel");
  Frames(60);
  Click("Yes");
  Frames(60);
  EXPECT_TRUE(PlaceToTap(*ButtonCalled("Delete")));
}

// The space in the id shows that it is escaped on its way into the letter: "a b" becomes "a%20b".
struct SomeId final : virtual Service, Talvero::Commons::ILocalIdProvider {
  std::string Get() override { return "a b"; }
  void Delete() override {}
};

TEST(SupportTest, ALetterTellsWhoseGameItIsAbout) {
  const auto settings = std::make_shared<Commons::SocialSettings>();
  settings->supportAddress = "us@here.example";
  const std::string letter =
      Make<Commons::BasicEmailSupportManager>(
          settings, std::make_shared<HandClock>(ParseDateTime("2026-03-04T09:05:03Z")), std::make_shared<SomeId>())
          ->Letter();
  // Address, subject and body are percent-encoded, so "@" turns into %40 and a line break into
  // %0A. The clock's 09:05:03 is written with seven decimals and its colons as %3A.
  EXPECT_THAT(letter, testing::StartsWith("mailto:us%40here.example?subject=Drenwick%21%20Support&body=%0A%0A"));
  EXPECT_THAT(letter, HasSubstr("%0ADO%20NOT%20DELETE%20BELOW%20THIS%20LINE%0A--"));
  EXPECT_THAT(letter,
              HasSubstr("User%20State%3A%20a%20b%20%0ADate%3A%202026-03-04T09%3A05%3A03.0000000Z%20%0AVersion"));
}

// A store that answers as it is told. It counts a launch before it reports the problem, so a
// launch that fails is counted too.
struct Store final : virtual Service, IReviewManager {
  Store(bool asks, std::string problem) : asks(asks), problem(std::move(problem)) {}
  Task<bool> RequestReviewFlowAsync() override { co_return asks; }
  Task<std::string> LaunchReviewFlowAsync() override {
    ++launched;
    co_return problem;
  }
  std::string ProductPage() const override { return "page"; }
  const bool asks;
  const std::string problem;
  int launched = 0;
};

// A store that doesn't want to ask is not launched, and its problem stays unreported. A launch
// that ends with "5" still completes the task, but leaves the one error that is taken after all
// three calls.
TEST(RatingsTest, TheStoreDecidesWhetherItAsks) {
  const auto ask = [](bool asks, std::string problem) {
    const auto store = std::make_shared<Store>(asks, problem);
    EXPECT_TRUE(Make<RatingsController>(store)->ShowRateUs().IsDone());
    return store->launched;
  };
  EXPECT_EQ(ask(false, "never seen"), 0);
  EXPECT_EQ(ask(true, ""), 1);
  EXPECT_EQ(ask(true, "5"), 1);
  EXPECT_EQ(TakeErrors(), 1);
}

}  // namespace
}  // namespace Talvero::Metagame
