// From the wish to play to a loaded room.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Enemies/enemy-damage.h"
#include "game-commons/Runtime/Runs/active-run-provider.h"

namespace Talvero::Ottrel::Commons::inline Runs {

// What a mode of the game brings into the scope of each room.
struct IInjectedRunObject {
  virtual ~IInjectedRunObject() = default;
};

// The event that a run belongs to.
struct GameplayEventIdContext final : IInjectedRunObject {
  std::string EventId;
};

// Why the menu comes up.
struct MainMenuLoadingContext {
  enum { Splash, Main, Event } Source = Splash;  // the game has started, or a run is over
  std::string EventId;                           // whose run it was
  bool Win = false;
};

struct IRunLoader {
  struct Load {
    std::shared_ptr<ActiveRun> run;
    std::shared_ptr<WorldConfiguration> world;
    std::vector<EnemyDamage> enemyDamage;
    std::vector<std::shared_ptr<IContextCollection>> contextCollections = {};  // of the last room
    std::vector<std::shared_ptr<IInjectedRunObject>> injectedRunObjects = {};
  };
  virtual Task<> LoadRunAsync(Load load) = 0;   // done when the room's scope is built
  virtual Task<> UnloadRunAsync(bool win) = 0;  // to the menu
};

// What lies over the screen while a scene is replaced.
struct ILoadingScreenController {
  // Done when it covers everything, or is gone. `showsWay` adds how far the player's stored run has come.
  virtual Task<> Toggle(bool enter, bool showsWay = false) = 0;
};

struct IPlayRunHandler {
  // Calls `depart` once the heroes are chosen: now the run may cost something, and the screen is covered. Fails when
  // the room can't be loaded: the caller then gives back the energy that it took.
  virtual Task<> PlayRunAsync(std::function<Task<>()> depart) = 0;
};

class PlayRunHandler final : public virtual Service, public IPlayRunHandler {
 public:
  Task<> PlayRunAsync(std::function<Task<>()> depart) override;

 private:
  Needs<IActiveRunProvider> runs;
  Needs<IRunLoader> loader;
  Needs<IMusicManager> music;
  Needs<ILoadingScreenController> loadingScreen;
  Needs<IGameProgressController> progress;
  Needs<IEnemyDamageProvider> enemyDamage;
  Needs<IFtueStepProvider> ftueSteps;
  Needs<IFtueController> ftue;
};

}  // namespace Talvero::Ottrel::Commons::inline Runs
