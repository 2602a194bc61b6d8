// Takes the player into a run or an event, or back to the menu when that can't be loaded.
#pragma once

#include "engine/log.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"

namespace Talvero::Ottrel::MainMenu {

class RunStarter final : public virtual Service {
 public:
  using Action = std::function<void()>;
  bool IsBeginning() const { return !beginning.IsDone(); }

  // The player's own run, a stored or a new one. It is paid for once he has chosen his heroes. When its room can't be
  // loaded the run is given up, or it would stand in the way for ever.
  Task<bool> BeginAsync(
      Action pay = [] {}, Action giveBack = [] {}) {
    const auto depart = [this, pay] {
      pay();
      return loadingScreen->Toggle(true, true);
    };
    return BeginOtherAsync([this, depart] { return handler->PlayRunAsync(depart); },
                           [this, giveBack] {
                             runs->Delete();
                             giveBack();
                           });
  }

  // Starts anything else that `load` loads. When that fails, `giveBack` is called and the menu comes back.
  Task<bool> BeginOtherAsync(std::function<Task<>()> load, Action giveBack) {
    if (!IsBeginning()) beginning = Begin(std::move(load), std::move(giveBack));
    return beginning;
  }

 private:
  Task<bool> Begin(std::function<Task<>()> load, Action giveBack) {
    try {
      co_await load();
      co_return true;
    } catch (...) {
      Log::Caught("the start of a run");
    }
    Log::Guarded("giving back what a run costs", giveBack);
    co_await loader->UnloadRunAsync(false);
    loadingScreen->Toggle(false);
    co_return false;
  }

  Task<bool> beginning;
  Needs<IPlayRunHandler> handler;
  Needs<IActiveRunRepository> runs;
  Needs<IRunLoader> loader;
  Needs<ILoadingScreenController> loadingScreen;
};

}  // namespace Talvero::Ottrel::MainMenu
