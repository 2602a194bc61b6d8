// Reminders that reach the player while the game is closed. A feature with something worth a reminder registers an
// IFeatureNotificationScheduler, which is asked when the player leaves, and all reminders are taken back when he
// returns.
#pragma once

#include "commons/Runtime/Engine/application-focus.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/data/assets.h"

namespace Talvero::Commons::inline Notifications {

// --- what the player's device does

BOOST_DEFINE_ENUM_CLASS(NotificationImportance, None, Low, Default, High)  // None: it isn't shown

// How notifications of a category come: players tell their devices which ones they want to see.
struct NotificationChannel {
  std::string category;
  std::string displayName, description;  // for the player
  NotificationImportance importance = NotificationImportance::Default;
  std::string Id() const { return StringUtility::ToSnakeCase(category); }
  DESCRIBE(NotificationChannel, (), category, displayName, description, importance)
};

struct LocalNotification {
  NotificationChannel Channel;
  std::string Title, Message;
  DateTime DispatchTimeUtc{};  // by the device's clock
};

struct INotificationPlatform {
  virtual bool IsAllowed() const = 0;               // doesn't ask the player
  virtual Task<bool> RequestPermissionAsync() = 0;  // may ask the player
  virtual void Schedule(const LocalNotification& notification) = 0;
  virtual void CancelAll() = 0;  // also those that an earlier game has left
};

// --- whether the player wants any

struct NotificationsGranted {  // told once: what he answered when he was asked first
  bool Granted = false;
};

// Whether it is time to ask the player: a game may wait until he knows it.
struct INotificationsGate {
  virtual bool HasPassedGate() const = 0;
};
class AlwaysPassNotificationsGate final : public virtual Service, public INotificationsGate {
 public:
  bool HasPassedGate() const override { return true; }
};

class NotificationsController final : public virtual Service {
 public:
  bool Allowed() const { return allowed; }                    // by the device, as far as is known
  bool Enabled() const { return allowed && IsSwitchedOn(); }  // and by the player's own switch
  bool CanAsk() const;                                        // it is time to, and the player wasn't asked yet
  bool EstablishPermission();                                 // doesn't ask the player, nor do all of the above
  Task<bool> RequestPermissionAsync();                        // asks on the first start, and never again
  Task<bool> SetNotificationsEnabledAsync(bool enabled);      // the player's switch; whether he will get any now
  void StopUntilNextStart() { allowed = false; }              // nothing is left that he could be reminded of

 private:
  static bool IsSwitchedOn();

  Needs<INotificationPlatform> platform;
  Needs<INotificationsGate> gate;
  Needs<News> news;
  bool allowed = false;
};

// --- reminders

struct NotificationDescription {
  std::string Id, Title, Message;
  DESCRIBE(NotificationDescription, (), Id, Title, Message)
};
class NotificationDescriptions : public Settings {
 public:
  std::vector<NotificationChannel> channels;  // a category without one has what is usual
  std::vector<NotificationDescription> descriptions;
  NotificationChannel GetChannel(std::string_view category) const;
  const NotificationDescription* GetDescription(std::string_view id) const;  // nullptr when there is none
  DESCRIBE(NotificationDescriptions, (), channels, descriptions)
};

class LocalNotificationScheduler final : public virtual Service {
 public:
  // By the game's clock. What would be late, or has no text, is left out.
  void ScheduleNotification(std::string_view category, std::string_view descriptionId, DateTime dispatchTimeUtc);
  void ScheduleNotification(std::string_view category, std::string title, std::string message,
                            DateTime dispatchTimeUtc);
  void CancelScheduledNotifications() { platform->CancelAll(); }

 private:
  Needs<INotificationPlatform> platform;
  Needs<NotificationsController> permission;
  Needs<NotificationDescriptions> texts;
  Needs<IDateTimeProvider> clock;
  Needs<SystemDateTimeProvider> device;
};

struct IFeatureNotificationScheduler {
  virtual bool NeedsSchedule() const = 0;
  virtual void ScheduleNotification() = 0;
};

struct NotificationsBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Notifications
