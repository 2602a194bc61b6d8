// Live events begin and end with the clock, take turns, and are forgotten with all that was kept for them.
#include <gmock/gmock.h>

#include "commons/Runtime/Utilities/utility-bindings.h"
#include "engine/data/files.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "tests/errors.h"
#include "tests/hand-clock.h"
#include "tests/hand-store.h"
#include "tests/market.h"
#include "tests/own-data.h"

namespace Talvero::Ottrel::Commons::Events {
namespace {

using namespace std::chrono_literals;
using namespace Talvero::Commons;
using testing::ElementsAre;
using testing::IsEmpty;

struct RoomsOfToday : EventConfiguration {};
struct RoomsOfTomorrow : RoomsOfToday {};

// Starts one kind of event, and remembers which.
struct TodayStarter final : EventStarterBase<RoomsOfToday> {
  bool HasSomethingToPlay(const ActiveEventContext& event) const override { return hasRooms; }
  Task<> StartEventAsync(ActiveEventContext event, CostConsumeResult) override {
    started.push_back(event.Event->Id);
    co_return;
  }
  std::vector<std::string> started;
  bool hasRooms = true;
};

struct EventsTest : testing::Test, OwnData {
  EventsTest() {
    for (const char* id : {"always", "a", "b", "c"}) Add(id);
    schedule.PermanentEventIds = {"always"};
    schedule.ExtraEventPriorities = {"a", "b", "c"};
    schedule.MaxExtraEvents = 2;
  }
  ~EventsTest() override {
    if (scope) scope->Dispose();
  }

  void Add(const char* id) {
    Event& event = catalogue.Events.emplace_back();
    event.Id = id;
    event.Timing = EventTiming{24h};
    event.Configuration = std::make_shared<RoomsOfToday>();
  }
  Event& Known(std::string_view id) { return const_cast<Event&>(*catalogue.Get(id)); }

  // Also stands for a game that starts again.
  void Open() {
    if (scope) scope->Dispose();
    Files::WriteDue();
    scope = Scope::Build(nullptr, [&](Builder& builder) {
      Metagame::InstallEconomy(builder);
      builder.Register<SteadyClock>().With(clock);
      RootEventBindings::Configure(builder);
      builder.RegisterInstance(catalogue);
      builder.RegisterInstance(schedule);
      builder.RegisterInstance(today);
      builder.RegisterInstance(std::make_shared<HandStore>());
      builder.Register<EventPlayHandler>();
    });
  }
  EventRefreshResult Refresh() { return scope->Get<EventController>()->RefreshEvents(); }
  std::vector<ActiveEventContext> Running(bool upcoming = false) {
    return scope->Get<EventController>()->GetActiveEventsForPlayer(upcoming);
  }

  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>();
  const std::shared_ptr<TodayStarter> today = std::make_shared<TodayStarter>();
  EventCollection catalogue;
  EventSchedule schedule;
  std::shared_ptr<Scope> scope;
};

TEST_F(EventsTest, BeginWithTheDayAndComeAgainAsNewOnes) {
  Open();
  EXPECT_THAT(Refresh().StartedEventIds, ElementsAre("always", "a", "b"));
  const auto first = Running();
  ASSERT_EQ(first.size(), 3u);
  const DateTime end = *first[0].ActivePlayerEvent->EndTime;
  EXPECT_LE(*first[0].ActivePlayerEvent->StartTime, clock->now);
  EXPECT_EQ(end - *first[0].ActivePlayerEvent->StartTime, 24h);

  clock->now = end - 1s;
  Open();
  EXPECT_THAT(Refresh().EndedEventIds, IsEmpty());
  EXPECT_EQ(Running()[0].InstanceId(), first[0].InstanceId());

  clock->now = end;
  const EventRefreshResult next = Refresh();
  EXPECT_THAT(next.EndedEventIds, ElementsAre("always", "a", "b"));
  EXPECT_THAT(next.StartedEventIds, ElementsAre("always", "a", "b"));
  EXPECT_NE(Running()[0].InstanceId(), first[0].InstanceId());
}

TEST_F(EventsTest, ExtraOnesTakeTurns) {
  struct Case {
    std::string last, disabled;
    int places;
    std::vector<std::string> begun;
  };
  schedule.PermanentEventIds.clear();
  for (const Case& one : {Case{"c", "", 2, {"a", "b"}}, Case{"a", "", 2, {"b", "c"}}, Case{"b", "", 1, {"c"}},
                          Case{"b", "c", 1, {"a"}}, Case{"always", "", 3, {"a", "b", "c"}}, Case{"a", "", 0, {}}}) {
    for (Event& event : catalogue.Events) event.Disabled = event.Id == one.disabled;
    schedule.MaxExtraEvents = one.places;
    Open();
    scope->Get<ActivePlayerEventsRepository>()->DeleteAll();
    scope->Get<CompletedPlayerEventsRepository>()->DeleteAll();
    const auto ended = std::make_shared<CompletedPlayerEvent>();
    ended->Id = {one.last, "x"};
    ended->PlayerId = scope->Get<LocalPlayerProvider>()->LocalPlayerId();
    ended->CompletionTime = clock->now;
    scope->Get<CompletedPlayerEventsRepository>()->Create(ended);
    EXPECT_EQ(Refresh().StartedEventIds, one.begun) << one.last << " " << one.places;
  }
}

TEST_F(EventsTest, WhatIsKeptForOneEndsWithIt) {
  Open();
  Refresh();
  const std::string instance = Running()[0].InstanceId();
  FreeCost entry;
  entry.Id = "entry";
  entry.Limits = CostLimits{1, {}};
  const auto limits = scope->Get<CostLimitController>();
  limits->RegisterPurchase(entry, instance);
  limits->RegisterPurchase(entry, "elsewhere");
  EXPECT_TRUE(limits->IsCostLimited(entry, instance));

  Known("always").Disabled = true;  // taken out while it runs: nothing tells that it was completed
  Open();
  EXPECT_THAT(Refresh().EndedEventIds, IsEmpty());
  EXPECT_TRUE(scope->Get<CompletedPlayerEventsRepository>()->GetAll().empty());
  EXPECT_FALSE(scope->Get<CostLimitController>()->IsCostLimited(entry, instance));
  EXPECT_TRUE(scope->Get<CostLimitController>()->IsCostLimited(entry, "elsewhere"));
}

TEST_F(EventsTest, WithoutTimingNeverEnds) {
  Known("always").Timing.reset();
  Open();
  Refresh();
  clock->now += 24h * 1000;
  Refresh();
  const auto running = Running();
  EXPECT_FALSE(running[0].ActivePlayerEvent->StartTime || running[0].ActivePlayerEvent->EndTime);
}

TEST_F(EventsTest, OnesThatNobodyKnowsAreToldOfAndSkipped) {
  schedule.PermanentEventIds = {"nowhere", "always"};
  Open();
  EXPECT_THAT(Refresh().StartedEventIds, ElementsAre("always", "a", "b"));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(EventsTest, AreStartedByThoseWhoKnowTheirKind) {
  Known("a").Configuration = std::make_shared<RoomsOfTomorrow>();
  Open();
  Refresh();
  const auto play = scope->Get<EventPlayHandler>();
  const auto running = Running();
  play->PlayEventAsync(running[0], {}).Result();
  EXPECT_THAT(today->started, ElementsAre("always"));
  EXPECT_FALSE(play->CanPlay(running[1]));  // a kind derived from a known one is another kind
  EXPECT_THROW(play->PlayEventAsync(running[1], {}).Result(), std::logic_error);
  today->hasRooms = false;
  EXPECT_FALSE(play->CanPlay(running[0]));
}

TEST(EventInstanceIds, AreTheSameInAnyCase) {
  EXPECT_EQ((EventInstanceId{"Daily", "AB-1"}), (EventInstanceId{"daily", "ab-1"}));
  EXPECT_NE((EventInstanceId{"daily", "ab-1"}), (EventInstanceId{"daily", "ab-2"}));
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons::Events
