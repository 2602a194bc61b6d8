// The gallery's page of popups.
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero {

using namespace UI;

class PopupsPage : public Presenter {
 public:
  void Prepare() override {
    ask->clicked.Add(*this, [this] { Ask(); });
  }

 private:
  Task<> Ask() {
    const auto question = ui->CreateOverlay<YesNoPresenter>(YesNoContext{
        .Title = "Another round?", .Text = "The slimes are still waiting.", .YesText = "Yes!", .NoText = "Later"});
    const bool yes = co_await question->WaitForDecision();
    if (view) answer->text = yes ? "Off we go" : "As you like";
  }

  Element<Button> ask{"Ask"};
  Element<Text> answer{"Answer"};
  Needs<UiFactory> ui;
};
PRESENTER(PopupsPage)

}  // namespace Talvero
