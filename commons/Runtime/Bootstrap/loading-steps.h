// What happens behind the first picture that players see, one after the other. A step takes part by being registered in
// the splash's scope.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/task.h"

namespace Talvero::Commons::inline Bootstrap {

// Must be over before anything is played.
struct IPreloadStep {
  virtual std::string Description() const = 0;
  virtual Task<> ProcessAsync() = 0;
};

// Loads what would make the game stand still later. These come after all preload steps.
struct ILoadingStep {
  virtual std::string Description() const = 0;
  virtual Task<> LoadAsync() = 0;
};

// News of how far the start has come.
struct LoadingStep {
  std::string Step, Phase;  // "start" or "end"
};
struct LoginComplete {
  bool Success = false;
  float Seconds = 0;  // that it took
};

struct TermsPopupPresented {};  // or taken as read
struct StartupTimeout {
  std::string ScopesPresent;  // the game is still there
};

// Where the player comes to when all of that is done.
struct IPostSplashResolver {
  virtual Task<> ResolveAsync() = 0;
};

// Adds what only the game's start knows to the scope of the menu that comes after it.
struct IPostSplashScopeDecorator {
  virtual void Decorate(Builder& builder) = 0;
};

}  // namespace Talvero::Commons::inline Bootstrap
