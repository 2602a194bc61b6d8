// Services of the makers that the game talks to: reports of crashes, analytics, settings that change from afar. The
// game starts without them, too.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/log.h"

namespace Talvero::Commons::inline Bootstrap {

// The platform's own part.
struct ICloudServices {
  virtual Task<bool> CheckDependenciesAsync() = 0;  // whether everything is there that they need
};

// Hears once that they have started.
struct ICloudInitializationListener {
  virtual void OnCloudServicesInitialized() = 0;
};

// Hears once that they haven't, and won't until the next start.
struct ICloudErrorHandler {
  virtual void OnCloudServicesInitializedWithError() = 0;
};

class CloudServicesController final : public virtual Service {
 public:
  bool Initialized() const { return initialized; }

  // Never fails: when anything goes wrong, the game does without them.
  Task<bool> StartAsync() {
    try {
      if (co_await services->CheckDependenciesAsync()) {
        for (const auto& listener : listeners) listener->OnCloudServicesInitialized();
        co_return initialized = true;
      }
      Log::Error("The cloud services lack something that they need.");
    } catch (...) {
      Log::Caught("the start of the cloud services");
    }
    for (const auto& handler : errorHandlers) handler->OnCloudServicesInitializedWithError();
    co_return false;
  }

 private:
  Needs<ICloudServices> services;
  NeedsAll<ICloudInitializationListener> listeners;
  NeedsAll<ICloudErrorHandler> errorHandlers;
  bool initialized = false;
};

}  // namespace Talvero::Commons::inline Bootstrap
