// Services that want to know when the player puts the game away, such as those that have something left to store.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons {

struct IApplicationFocusListener {
  virtual void OnApplicationPause(bool isPaused) = 0;
  virtual void OnApplicationQuit() = 0;
};

// Tells all listeners of its scope and those around it, in the order of registration.
class ApplicationFocus final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

 private:
  NeedsAll<IApplicationFocusListener> listeners;
};

}  // namespace Talvero::Commons
