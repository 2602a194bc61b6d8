#pragma once

#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

// Before the first room that leads to a boss: who waits there, and what the launcher has against it.
class BossRoomIntroPresenter final : public Presenter {
 public:
  void Prepare() override;
  Task<> WaitForExit();  // plays it

 private:
  Element<Text> health{"Bar/Label"}, attackPower{"AttackPower"};
  Element<RampingBarView> bar{"Bar"};
  Element<Image> boss{"Boss"}, crown{"Boss/Crown"};
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<EnemySettings> enemies;
  Needs<IStatProvider> stats;
};

}  // namespace Talvero::Ottrel::Gameplay
