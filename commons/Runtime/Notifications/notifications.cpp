#include "commons/Runtime/Notifications/notifications.h"

#include "engine/data/describe.h"
#include "engine/data/preferences.h"

namespace Talvero::Commons::inline Notifications {

// --- whether the player wants any

static constexpr std::string_view SwitchedOn = "NotificationsEnabled", Requested = "NotificationsAlreadyRequested",
                                  Told = "AlreadyDispatched";

bool NotificationsController::IsSwitchedOn() { return Preferences::GetInt(SwitchedOn, 1) == 1; }

bool NotificationsController::CanAsk() const { return gate->HasPassedGate() && !Preferences::Has(Requested); }

bool NotificationsController::EstablishPermission() { return allowed = platform->IsAllowed(); }

Task<bool> NotificationsController::RequestPermissionAsync() {
  if (!CanAsk()) co_return EstablishPermission();
  Preferences::SetInt(Requested, 1);
  allowed = co_await platform->RequestPermissionAsync();
  if (!Preferences::Has(Told)) news->Tell(NotificationsGranted{allowed});
  Preferences::SetInt(Told, 1);
  if (!allowed) Preferences::SetInt(SwitchedOn, 0);
  co_return allowed;
}

Task<bool> NotificationsController::SetNotificationsEnabledAsync(bool enabled) {
  if (!allowed) co_await RequestPermissionAsync();
  Preferences::SetInt(SwitchedOn, enabled && allowed);
  co_return Enabled();
}

// --- reminders

NotificationChannel NotificationDescriptions::GetChannel(std::string_view category) const {
  for (const NotificationChannel& one : channels)
    if (one.category == category) return one;
  return {.category = std::string(category)};
}

const NotificationDescription* NotificationDescriptions::GetDescription(std::string_view id) const {
  for (const NotificationDescription& one : descriptions)
    if (one.Id == id) return &one;
  return nullptr;
}

void LocalNotificationScheduler::ScheduleNotification(std::string_view category, std::string_view descriptionId,
                                                      DateTime dispatchTimeUtc) {
  if (const NotificationDescription* const text = texts->GetDescription(descriptionId))
    ScheduleNotification(category, text->Title, text->Message, dispatchTimeUtc);
}

// The game's clock may be ahead of the device's, which the player looks at.
void LocalNotificationScheduler::ScheduleNotification(std::string_view category, std::string title, std::string message,
                                                      DateTime dispatchTimeUtc) {
  const NotificationChannel channel = texts->GetChannel(category);
  const TimeSpan delay = dispatchTimeUtc - clock->UtcNow();
  if (!permission->Enabled() || delay <= TimeSpan(0) || channel.importance == NotificationImportance::None) return;
  platform->Schedule({channel, std::move(title), std::move(message), device->UtcNow() + delay});
}

// Plans them once each time the player leaves, whether the game is put aside or closed.
class NotificationsApplicationFocusListener final : public virtual Service,
                                                    public IApplicationFocusListener,
                                                    public IInitializable {
 public:
  void Initialize() override { OnApplicationPause(false); }
  void OnApplicationPause(bool isPaused) override {
    if (isPaused) return Schedule();
    scheduler->CancelScheduledNotifications();
    isScheduled = false;
  }
  void OnApplicationQuit() override { Schedule(); }

 private:
  void Schedule() {
    if (std::exchange(isScheduled, true)) return;
    for (const auto& feature : features)
      Log::Guarded("a reminder", [&] {
        if (feature->NeedsSchedule()) feature->ScheduleNotification();
      });
  }

  Needs<LocalNotificationScheduler> scheduler;
  NeedsAll<IFeatureNotificationScheduler> features;
  bool isScheduled = false;
};

void NotificationsBindings::Configure(Builder& builder) {
  builder.Register<AlwaysPassNotificationsGate>();
  builder.Register<NotificationsController>();
  builder.Register<LocalNotificationScheduler>();
  builder.Register<NotificationsApplicationFocusListener>();
}

REGISTER(NotificationChannel)
REGISTER(NotificationDescription)
REGISTER(NotificationDescriptions)

}  // namespace Talvero::Commons::inline Notifications
