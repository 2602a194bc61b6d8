// The game stands still while the player looks where the run is, changes what is heard, or leaves for good.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/time.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

class PausePopupPresenter final : public Presenter {
 public:
  void Prepare() override;
  void OnClosed() override;

 private:
  Task<> Leave();  // the run is lost with all that it has found

  Element<Text> room{"Room"};
  Element<Button> exit{"Exit"}, skills{"Skills"};
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<IActiveRunRepository> runs;
  Needs<Events::UnplayedEntryRepository> unplayed;  // who leaves an event has used his entry
  Needs<IRunLoader> loader;
  Needs<ILoadingScreenController> loadingScreen;
  Needs<GameplayStateHandler> state;
  Needs<News> news;
  Needs<UiFactory> ui;
  Time::Factor time;
  Task<> leaving;
};

}  // namespace Talvero::Ottrel::Gameplay
