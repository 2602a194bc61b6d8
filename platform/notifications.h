// Reminders on a Linux desktop. The player's session keeps a timer for each and hands it to whatever shows
// notifications there, so that they come whether the game is put aside, closed or gone. They end with the session.
#pragma once

#include "commons/Runtime/Notifications/notifications.h"

namespace Talvero::Platform {

// For headless runs: tells what would be shown when.
class LoggedNotifications final : public virtual Service, public INotificationPlatform {
 public:
  bool IsAllowed() const override { return true; }
  Task<bool> RequestPermissionAsync() override { co_return true; }
  void Schedule(const LocalNotification& notification) override;
  void CancelAll() override { scheduled.clear(); }
  std::vector<LocalNotification> scheduled;
};

struct NotificationBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Platform
