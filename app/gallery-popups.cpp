// The gallery's page of what covers the screen.
#include "main-menu/Runtime/Ftue/several-screens.h"
#include "ui/blocking-text.h"
#include "ui/highlight.h"
#include "ui/input-blocker.h"
#include "ui/loading-overlay.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel {

class PopupsPage : public Presenter {
 public:
  void Prepare() override {
    ask->clicked.Add(*this, [this] { Ask(); });
    tell->clicked.Add(*this, [this] { Tell(); });
    teach->clicked.Add(*this, [this] { ui->CreateOverlay<Ottrel::MainMenu::FtuePresenter>(); });
    load->clicked.Add(*this, [this] { Load(); });
    block->clicked.Add(*this, [this] { Block(); });
    lead->clicked.Add(*this, [this] { Lead(); });
  }

 private:
  Task<> Ask() {
    const auto question = ui->CreateOverlay<YesNoPresenter>(YesNoContext{
        .Title = "Another round?", .Text = "The slimes are still waiting.", .YesText = "Yes!", .NoText = "Later"});
    const bool yes = co_await question->WaitForDecision();
    // The page may have lost its view while the question was open, and then there is no text left
    // to write the answer to.
    if (view) answer->text = yes ? "Off we go" : "As you like";
  }

  void Tell() {
    ui->CreateOverlay<BlockingTextPresenter>(BlockingTextContext{
        .Title = "Time for an update", .Body = "There is a newer version of this game, full of new rooms to break."});
  }

  Task<> Load() {
    // Show and Hide form a pair around the wait, so a new way out of this method must still reach
    // Hide.
    loading->Show();
    co_await RealSeconds(2);
    loading->Hide();
  }

  // The same holds here: once BlockInput was called, each path has to come to AllowInput, or the
  // player can't tap anything any more.
  Task<> Block() {
    blocker->BlockInput();
    co_await Seconds(2);
    blocker->AllowInput();
  }

  // From one button to the next.
  Task<> Lead() {
    // One guide serves both steps and is hidden after the second. Each wait holds back the next
    // step until the current one is done. It is created below FtueRoot, unlike the page's other
    // windows, which are overlays.
    const auto guide = ui->Create<HighlightUiPresenter>(root->FtueRoot);
    co_await guide->HighlightTarget("answer", "Here stands what you answered. Tap anywhere to go on.");
    co_await guide->HighlightTarget("ask", "And here you are asked. Tap it!");
    co_await guide->Hide();
  }

  Element<Button> ask{"Ask"}, tell{"Tell"}, teach{"Teach"}, load{"Load"}, block{"Block"}, lead{"Lead"};
  Element<Text> answer{"Answer"};
  Needs<UiFactory> ui;
  Needs<LoadingOverlayHandler> loading;
  Needs<InputBlockerHandler> blocker;
  NeedsRef<UiRoot> root;
};
PRESENTER(PopupsPage)

}  // namespace Talvero::Ottrel
