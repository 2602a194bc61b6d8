#include "game-commons/Runtime/Events/events.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/log.h"
#include "game-commons/Runtime/Events/event-play.h"

namespace Talvero::Ottrel::Commons::Events {

const Event* EventCollection::Get(std::string_view eventId) const { return FindBy(&Event::Id, eventId, Events); }

static bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](unsigned char one, unsigned char other) { return std::tolower(one) == std::tolower(other); });
}

bool EventInstanceId::operator==(const EventInstanceId& other) const {
  return EqualIgnoringCase(Id1, other.Id1) && EqualIgnoringCase(Id2, other.Id2);
}

// --- what ends

class EventPruner final : public virtual Service {
 public:
  // Tells which have ended just now.
  std::vector<std::string> PruneCompletedEvents() {
    const DateTime now = clock->UtcNow();
    std::vector<std::string> ended;
    const auto all = active->GetAll();  // a copy: the list changes on the way
    for (const auto& event : all) {
      if (!event->EndTime || *event->EndTime > now || event->PlayerId != player->LocalPlayerId()) continue;
      Forget(event);
      const auto record = std::make_shared<CompletedPlayerEvent>();
      record->Id = event->Id;
      record->PlayerId = event->PlayerId;
      record->CompletionTime = now;
      completed->Update(record);
      ended.push_back(event->Id.EventId());
    }

    const auto rest = active->GetAll();
    for (const auto& event : rest)
      if (const Event* known = events->Get(event->Id.EventId()); !known || known->Disabled) Forget(event);
    return ended;
  }

 private:
  void Forget(std::shared_ptr<ActivePlayerEvent> event) {
    active->Delete(event);
    for (const auto& pruner : pruners)
      Log::Guarded("what is kept for " + event->Id.EventId(), [&] { pruner->CleanupEventData(*event); });
  }

  Needs<ActivePlayerEventsRepository> active;
  Needs<CompletedPlayerEventsRepository> completed;
  Needs<IDateTimeProvider> clock;
  Needs<LocalPlayerProvider> player;
  Needs<EventCollection> events;
  NeedsAll<IEventDataPruner> pruners;
};

// How often an entry was paid for.
class EventCostHistoryDataPruner final : public virtual Service, public IEventDataPruner {
 public:
  void CleanupEventData(const ActivePlayerEvent& endedEvent) override {
    std::vector<CompositeId<std::string, std::string>> paidThere;
    for (const auto& history : histories->GetAll())
      if (history->Id.Id2 == endedEvent.Id.InstanceId()) paidThere.push_back(history->Id);
    histories->Delete(paidThere);
  }

 private:
  Needs<CostHistoryRepository> histories;
};

// --- what begins

class EventScheduler final : public virtual Service {
 public:
  // Tells which begin now.
  std::vector<std::string> ScheduleEvents() {
    std::vector<std::string> begun;
    for (const std::string& id : schedule->PermanentEventIds)
      if (TryScheduleEvent(id)) begun.push_back(id);
    int free = FreePlacesForExtraEvents();
    if (free <= 0) return begun;
    for (const std::string& id : ExtraEventsInTurn()) {
      if (free <= 0) break;
      if (!TryScheduleEvent(id)) continue;
      begun.push_back(id);
      --free;
    }
    return begun;
  }

 private:
  // The one that has ended last comes last.
  std::vector<GameFeatureName> ExtraEventsInTurn() const {
    std::vector<GameFeatureName> inTurn = schedule->ExtraEventPriorities;
    const CompletedPlayerEvent* last = nullptr;
    for (const auto& event : completed->GetAll())
      if (event->PlayerId == player->LocalPlayerId() && (!last || event->CompletionTime > last->CompletionTime))
        last = event.get();
    if (!last) return inTurn;
    const auto found = std::ranges::find(inTurn, last->Id.EventId());
    if (found != inTurn.end()) std::rotate(inTurn.begin(), found + 1, inTurn.end());
    return inTurn;
  }

  int FreePlacesForExtraEvents() const {
    const auto& extras = schedule->ExtraEventPriorities;
    int free = schedule->MaxExtraEvents;
    for (const auto& event : active->GetAll())
      if (event->PlayerId == player->LocalPlayerId() && IsIn(event->Id.EventId(), extras)) --free;
    return free;
  }

  bool TryScheduleEvent(const std::string& eventId) {
    const std::string& playerId = player->LocalPlayerId();
    for (const auto& event : active->GetAll())
      if (event->Id.EventId() == eventId && event->PlayerId == playerId) return false;
    const Event* event = events->Get(eventId);
    if (!event) {
      Log::Error(
          "[EventScheduler] Could not find event data for extra event with ID {}, check the EventSchedule and "
          "Collection.",
          eventId);
      return false;
    }
    if (event->Disabled) return false;

    const auto begun = std::make_shared<ActivePlayerEvent>();
    begun->Id = {eventId, Guid::New().ToText()};
    begun->PlayerId = playerId;
    if (event->Timing) {
      begun->StartTime = periods->GetScheduleStartTime(event->Timing->Duration);
      begun->EndTime = *begun->StartTime + event->Timing->Duration;
    }
    active->Create(begun);
    return true;
  }

  Needs<ActivePlayerEventsRepository> active;
  Needs<CompletedPlayerEventsRepository> completed;
  Needs<EventSchedule> schedule;
  Needs<LocalPlayerProvider> player;
  Needs<EventCollection> events;
  Needs<ScheduleProvider> periods;
};

// --- what runs

EventRefreshResult EventController::RefreshEvents() {
  std::vector<std::string> ended = pruner->PruneCompletedEvents();
  return {std::move(ended), scheduler->ScheduleEvents()};
}

std::vector<ActiveEventContext> EventController::GetActiveEventsForPlayer(bool showUpcoming) const {
  const DateTime now = clock->UtcNow();
  std::vector<ActiveEventContext> running;
  for (const auto& event : active->GetAll()) {
    if (event->PlayerId != player->LocalPlayerId()) continue;
    const Event* known = events->Get(event->Id.EventId());
    if (known && (showUpcoming || !event->StartTime || *event->StartTime <= now)) running.push_back({event, known});
  }
  return running;
}

void RootEventBindings::Configure(Builder& builder) {
  RegisterJsonConfig<EventCollection>(builder);
  RegisterJsonConfig<EventSchedule>(builder);
  RegisterJsonConfig<EventUiSettings>(builder);
  RegisterPrivateRepository<ActivePlayerEventsRepository>(builder);
  RegisterPrivateRepository<CompletedPlayerEventsRepository>(builder);
  RegisterPrivateRepository<UnplayedEntryRepository>(builder);
  builder.Register<EventScheduler>();
  builder.Register<EventPruner>();
  builder.Register<EventController>();
  builder.Register<GenericRewardInfoProvider>();
  builder.Register<EventCostHistoryDataPruner>();
}

REGISTER(EventConfiguration)
REGISTER(EventMetadata)
REGISTER(EventTiming)
REGISTER(EventEntryCosts)
REGISTER(EventRule)
REGISTER(Event)
REGISTER(EventCollection)
REGISTER(EventSchedule)
REGISTER(EventUiSettings)
REGISTER(EventInstanceId)
REGISTER(EventInstanceEntityBase)
REGISTER(ActivePlayerEvent)
REGISTER(CompletedPlayerEvent)

}  // namespace Talvero::Ottrel::Commons::Events
