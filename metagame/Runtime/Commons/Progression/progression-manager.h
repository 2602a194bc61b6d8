// For players who want to begin anew.
#pragma once

#include "commons/Runtime/Notifications/notifications.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"

namespace Talvero::Metagame::Commons {

class ProgressionManager final : public virtual Service {
 public:
  // Everything stored is gone for good, and the running game stores nothing more: let the player do nothing but quit.
  // Fails, with everything as it was, when the disk doesn't let go of it.
  void DeleteProgression() {
    Files::DeleteStored();
    Preferences::DeleteAll();
    notifications->StopUntilNextStart();
  }

 private:
  Needs<NotificationsController> notifications;
};

}  // namespace Talvero::Metagame::Commons
