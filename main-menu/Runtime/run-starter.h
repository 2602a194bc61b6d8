// Takes the player into a run, or back to the menu.
#pragma once

#include "engine/log.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"

namespace Talvero::Ottrel::MainMenu {

class RunStarter final : public virtual Service {
 public:
  bool IsBeginning() const { return !beginning.IsDone(); }

  // The price is paid once the player has chosen his heroes. False when the run's room can't be loaded: that run is
  // given up, or it would stand in the way for ever.
  Task<bool> BeginAsync(std::function<void()> pay = [] {}) {
    if (!IsBeginning()) beginning = Begin(std::move(pay));
    return beginning;
  }

 private:
  Task<bool> Begin(std::function<void()> pay) {
    try {
      co_await provider->GetAsync();
      pay();
      co_await loadingScreen->Toggle(true);
      co_await handler->PlayRunAsync();
      co_return true;
    } catch (...) {
      Log::Caught("the start of a run");
    }
    runs->Delete();
    co_await loader->UnloadRunAsync(false);
    loadingScreen->Toggle(false);
    co_return false;
  }

  Task<bool> beginning;
  Needs<Commons::IPlayRunHandler> handler;
  Needs<Commons::IActiveRunProvider> provider;
  Needs<Commons::IActiveRunRepository> runs;
  Needs<Commons::IRunLoader> loader;
  Needs<Commons::ILoadingScreenController> loadingScreen;
};

}  // namespace Talvero::Ottrel::MainMenu
