// The one way into what costs something: the next run, which takes energy, and live events with prices of their own. It
// asks whether the player can begin, takes the price, starts, and gives the price back when the start fails.
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "main-menu/Runtime/Energy/energy.h"
#include "main-menu/Runtime/run-starter.h"

namespace Talvero::Ottrel::MainMenu {

class PaidStarter final : public virtual Service {
 public:
  // From the question whether the player can pay until he plays. One thing starts at a time: whatever else is asked for
  // meanwhile doesn't.
  bool IsStarting() const { return !starting.IsDone() || runs->IsBeginning(); }

  // The player's run. Without enough energy he may buy some first.
  Task<bool> PlayRunAsync();

  // An event, for one of its prices. A currency that isn't taken only has to be there. Without enough of it the player
  // may buy some, but then has to ask again. `load` is done when the event's run or scene is loaded.
  Task<bool> PlayEventAsync(CostInstance price, bool isTaken, std::function<Task<>(CostConsumeResult)> load);

 private:
  Task<bool> PlayRun();
  Task<bool> PlayEvent(CostInstance price, bool isTaken, std::function<Task<>(CostConsumeResult)> load);
  Task<CostConsumeResult> PayAsync(CostInstance price, bool isTaken) const;

  Task<bool> starting;
  Needs<RunStarter> runs;
  Needs<EnergyChecker> energy;
  Needs<CostController> costs;
  Needs<InAppController> store;
  Needs<InsufficientFundsMitigator> mitigator;
};

}  // namespace Talvero::Ottrel::MainMenu
