// Live events: what is played beside the worlds for a day, a week or always. content/events/EventCollection.json lists
// them, EventSchedule.json which ones run. Each time one begins for the player, that is an instance of its own: its
// progress and how often it was entered are forgotten when it ends.
//
//   for (const ActiveEventContext& running : events->GetActiveEventsForPlayer()) Show(running.Event->Metadata.Name);
#pragma once

#include "commons/Runtime/Players/player.h"
#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"

namespace Talvero::Ottrel::Commons::Events {

// --- the catalogue

// What kind of event it is: each kind has a class of its own, and its starter, rewards and progress go by that.
class EventConfiguration : public Object {
 public:
  DESCRIBE(EventConfiguration, ())
};

struct EventMetadata {
  std::string Name, Description;
  std::string ButtonAddress, EntryButtonAddress, InfoCardAddress;  // templates: in the menu, and on the event's page
  DESCRIBE(EventMetadata, (), Name, Description, ButtonAddress, EntryButtonAddress, InfoCardAddress)
};
struct EventTiming {
  TimeSpan Duration{};
  DESCRIBE(EventTiming, (), Duration)
};
struct EventEntryCosts {
  std::vector<CostPtr> Costs;  // counted for each instance by itself
  DESCRIBE(EventEntryCosts, (), Costs)
};
BOOST_DEFINE_ENUM_CLASS(EventRuleType, Allowed, Forbidden, Modified)
struct EventRule {
  std::string Description;
  EventRuleType Type{};
  DESCRIBE(EventRule, (), Description, Type)
};

class Event final : public IGameFeature {
 public:
  GameFeatureName Id;
  bool Disabled = false;
  std::shared_ptr<const EventConfiguration> Configuration;
  EventMetadata Metadata;
  std::optional<EventTiming> Timing;  // none: it never ends
  EventEntryCosts EntryCosts;
  std::shared_ptr<const FeatureGateConfiguration> Gate;
  std::vector<EventRule> Rules;
  bool ConsumeOnEntry = false;    // otherwise the player only has to own what an entry costs
  bool CanEnterDirectly = false;  // its button in the menu leads right into it

  const std::string& FeatureId() const override { return Id; }
  DESCRIBE(Event, (IGameFeature), Id, Disabled, Configuration, Metadata, Timing, EntryCosts, Gate, Rules,
           ConsumeOnEntry, CanEnterDirectly)
};

class EventCollection : public Object {  // a document, like the next two
 public:
  std::vector<Event> Events;
  const Event* Get(std::string_view eventId) const;  // nullptr when there is none
  DESCRIBE(EventCollection, (), Events)
};

class EventSchedule : public Object {
 public:
  std::vector<GameFeatureName> PermanentEventIds;
  std::vector<GameFeatureName> ExtraEventPriorities;  // take turns in this order
  int MaxExtraEvents = 0;                             // at once
  DESCRIBE(EventSchedule, (), PermanentEventIds, ExtraEventPriorities, MaxExtraEvents)
};

class EventUiSettings : public Object {
 public:
  std::vector<GameFeatureName> EventSortingPriorities;  // the others come last
  DESCRIBE(EventUiSettings, (), EventSortingPriorities)
};

// --- what is stored

// An event, and which time it is that the player meets it. The same ones are equal however they are written.
struct EventInstanceId {
  std::string Id1, Id2;
  const std::string& EventId() const { return Id1; }
  const std::string& InstanceId() const { return Id2; }
  bool operator==(const EventInstanceId& other) const;
  DESCRIBE(EventInstanceId, (), Id1, Id2)
};

class EventInstanceEntityBase : public IEntity<EventInstanceId> {
 public:
  using Base = IEntity<EventInstanceId>;
  DESCRIBE(EventInstanceEntityBase, (Base))
};
class ActivePlayerEvent : public EventInstanceEntityBase {
 public:
  std::string PlayerId;
  std::optional<DateTime> StartTime, EndTime;
  DESCRIBE(ActivePlayerEvent, (EventInstanceEntityBase), PlayerId, StartTime, EndTime)
};
class CompletedPlayerEvent : public EventInstanceEntityBase {
 public:
  std::string PlayerId;
  DateTime CompletionTime{};
  DESCRIBE(CompletedPlayerEvent, (EventInstanceEntityBase), PlayerId, CompletionTime)
};
using ActivePlayerEventsRepository = JsonFileRepository<EventInstanceId, ActivePlayerEvent>;
using CompletedPlayerEventsRepository = JsonFileRepository<EventInstanceId, CompletedPlayerEvent>;

// --- what runs

struct ActiveEventContext {
  std::shared_ptr<const Events::ActivePlayerEvent> ActivePlayerEvent;
  const Events::Event* Event;
  const std::string& InstanceId() const { return ActivePlayerEvent->Id.InstanceId(); }  // its entries are counted by it
};

// Keeps something for each instance of an event, and forgets it with the instance.
struct IEventDataPruner {
  virtual void CleanupEventData(const ActivePlayerEvent& endedEvent) = 0;
};

class EventPruner;
class EventScheduler;

struct EventRefreshResult {
  std::vector<std::string> EndedEventIds, StartedEventIds;
};

class EventController final : public virtual Service {
 public:
  EventRefreshResult RefreshEvents();  // ends what is over, and begins what is due
  std::vector<ActiveEventContext> GetActiveEventsForPlayer(bool showUpcoming = false) const;

 private:
  Needs<EventPruner> pruner;
  Needs<EventScheduler> scheduler;
  Needs<ActivePlayerEventsRepository> active;
  Needs<IDateTimeProvider> clock;
  Needs<LocalPlayerProvider> player;
  Needs<EventCollection> events;
};

struct RootEventBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::Events
