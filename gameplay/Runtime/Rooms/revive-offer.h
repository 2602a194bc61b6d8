// The player may buy another life before the room is lost.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

class ReviveDeals;

int HealthFromRevive(const HealthContext& health, float fraction);

class ReviveOffer final : public virtual Service {
 public:
  bool IsOpen() const { return open; }
  bool HoldsLoss();  // opens it when the player may have one; true until the player has decided
  void Close() { open = decided = false; }
  void CloseIfDecided() {  // something else has healed the launcher; what was bought is kept
    if (decided) Close();
  }

 private:
  Task<> Ask();

  Needs<ActiveRun> run;
  Needs<ReviveDeals> deals;
  Needs<UiFactory> ui;
  Needs<IMusicManager> music;
  bool open = false, decided = false;
};

}  // namespace Talvero::Ottrel::Gameplay
