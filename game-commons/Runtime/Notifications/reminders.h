// What the player is reminded of while he is away: NotificationSettings names the text of each, and how patient it is.
#pragma once

#include "commons/Runtime/Notifications/notifications.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Reminders {

class NotificationSettings : public Settings {
 public:
  std::string reminderCategory;           // of all reminders
  int harvestAccumulationAmount = 3;      // loads in the cart
  int world1ReminderSpan = 0;             // seconds
  GameFeatureName referenceDailyEventId;  // whose free entry comes back
  std::string world1ReminderId, energyFullReminderId, eventsResetReminderId, harvestReadyReminderId,
      clubCardReadyReminderId;
  DESCRIBE(NotificationSettings, (), reminderCategory, harvestAccumulationAmount, world1ReminderSpan,
           referenceDailyEventId, world1ReminderId, energyFullReminderId, eventsResetReminderId, harvestReadyReminderId,
           clubCardReadyReminderId)
};

struct RootNotificationBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Reminders
