// Popups that wait for what the player decides.
#pragma once

#include "ui/presenter.h"

namespace Talvero::UI {

template <class TDecision>
class DecisionPresenter : public Presenter {
 public:
  // Done when the popup has left. A flow that waits for a popup which is destroyed without a decision is dropped.
  Task<TDecision> WaitForDecision() const { return answer; }
  Task<TDecision> WaitForChoice() const { return choice; }  // while it leaves, for what takes its place at once

 protected:
  Task<> Decide(TDecision decision) {  // only the first one counts
    if (std::exchange(decided, true)) co_return;
    choice.Complete(decision);
    co_await Hide();
    answer.Complete(decision);
  }

 private:
  bool decided = false;
  const Source<TDecision> choice{*this}, answer{*this};
};

struct YesNoContext {
  std::string Title, Text;        // empty: as the template has them
  std::string YesText, NoText;    // on the large green button, which loses nothing, and on the other one; empty: none
  std::string ReportedName = {};  // to analytics, as a popup; empty: it isn't reported
};

class YesNoPresenter : public DecisionPresenter<bool> {
 public:
  void Prepare() override;
  std::string ReportedName() const override { return context->ReportedName; }

 protected:
  virtual void Refuse() { Decide(false); }

 private:
  Needs<YesNoContext> context;
  Element<Text> title{"Title"}, text{"Text"};
  Element<Button> yes{"Yes"}, no{"No"};
  Element<Text> yesText{"Yes/Label"}, noText{"No/Label"};
};

}  // namespace Talvero::UI
