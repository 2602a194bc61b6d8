#include "game-commons/Runtime/Notifications/reminders.h"

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "engine/data/describe.h"
#include "game-commons/Runtime/Events/events.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::inline Reminders {

// There is as much energy as comes by itself.
class EnergyFullScheduler final : public virtual Service, public IFeatureNotificationScheduler {
 public:
  bool NeedsSchedule() const override { return Missing() > 0; }
  void ScheduleNotification() override {
    const auto energy = balances->GetPlayerResource(ids->energyResourceId);
    const int missing = Missing();
    if (missing <= 0 || !energy->NextRefill) return;
    const std::chrono::seconds each(resources->Get(ids->energyResourceId)->FillRateSeconds);
    reminders->ScheduleNotification(settings->reminderCategory, settings->energyFullReminderId,
                                    *energy->NextRefill + each * (missing - 1));
  }

 private:
  int Missing() const {
    const auto energy = balances->GetPlayerResource(ids->energyResourceId);
    const Resource* const type = resources->Get(ids->energyResourceId);
    if (!energy || !type) return 0;
    const int64_t all = type->ReplenishThreshold > 0 ? type->ReplenishThreshold : type->MaxAmount;
    return static_cast<int>(all - energy->Amount);
  }

  Needs<NotificationSettings> settings;
  Needs<LocalNotificationScheduler> reminders;
  Needs<PlayerResourceHandler> balances;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<ResourceSettings> ids;
};

// The first world isn't won yet.
class World1IncompleteScheduler final : public virtual Service, public IFeatureNotificationScheduler {
 public:
  bool NeedsSchedule() const override { return progress->GetCurrentWorldIndex() <= 0; }
  void ScheduleNotification() override {
    reminders->ScheduleNotification(settings->reminderCategory, settings->world1ReminderId,
                                    clock->UtcNow() + std::chrono::seconds(settings->world1ReminderSpan));
  }

 private:
  Needs<NotificationSettings> settings;
  Needs<LocalNotificationScheduler> reminders;
  Needs<IGameProgressController> progress;
  Needs<IDateTimeProvider> clock;
};

class HarvestReadyScheduler final : public virtual Service, public IFeatureNotificationScheduler {
 public:
  bool NeedsSchedule() const override {
    return harvest->ActiveFeature() && harvest->GetAccumulatedCount() < settings->harvestAccumulationAmount;
  }
  void ScheduleNotification() override {
    const auto progress = harvests->Get();
    if (!progress) return;
    const TimeSpan interval = configuration->IntervalSettings.Interval;
    reminders->ScheduleNotification(settings->reminderCategory, settings->harvestReadyReminderId,
                                    progress->LastHarvestTime + interval * settings->harvestAccumulationAmount);
  }

 private:
  Needs<NotificationSettings> settings;
  Needs<LocalNotificationScheduler> reminders;
  Needs<IdleHarvestController> harvest;
  Needs<IdleHarvestRepository> harvests;
  Needs<IdleHarvestFeatureConfiguration> configuration;
};

// Its free entry is there again.
class DailyEventRefreshScheduler final : public virtual Service, public IFeatureNotificationScheduler {
 public:
  bool NeedsSchedule() const override {
    return features->GetState(settings->referenceDailyEventId).state == GameFeatureState::Unlocked;
  }
  void ScheduleNotification() override {
    const Events::Event* const event = events->Get(settings->referenceDailyEventId);
    if (!event || event->EntryCosts.Costs.empty()) return;
    const auto* const entry = dynamic_cast<const FreeCost*>(event->EntryCosts.Costs.front().get());
    if (!entry || !entry->Limits || !entry->Limits->TimedLimits) return;
    const TimeSpan period = entry->Limits->TimedLimits->Duration;
    reminders->ScheduleNotification(settings->reminderCategory, settings->eventsResetReminderId,
                                    schedule->GetScheduleStartTime(period) + period);
  }

 private:
  Needs<NotificationSettings> settings;
  Needs<LocalNotificationScheduler> reminders;
  Needs<GameFeatureController> features;
  Lazy<Events::EventCollection> events;  // a long document, for a moment when nobody waits
  Needs<ScheduleProvider> schedule;
};

void RootNotificationBindings::Configure(Builder& builder) {
  builder.Register<EnergyFullScheduler>();
  builder.Register<World1IncompleteScheduler>();
  builder.Register<HarvestReadyScheduler>();
  builder.Register<DailyEventRefreshScheduler>();
}

REGISTER(NotificationSettings)

}  // namespace Talvero::Ottrel::Commons::inline Reminders
