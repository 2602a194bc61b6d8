/*
 * Drives the timed queues by hand with Update and a chosen step, so that no test waits for real
 * time. Actions and messages append to a list, whose content and order are then compared. An
 * action that throws is reported by the system instead of ending the update, and TakeErrors
 * fetches the count so that the test can expect it. The later tests check when a turn counts as
 * active, which handler a gameplay event reaches and how depth is set.
 */
#include <gmock/gmock.h>

#include "gameplay/Runtime/Messages/message-queue.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/Turns/turn-evaluator.h"
#include "gameplay/sorting.h"
#include "tests/errors.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::ElementsAre;

struct Hand final : IRigidbodyCaptor {
  // Actions without a body pass an empty reference, which equals an empty held. The system must
  // not take that for a captured body, or they would wait as well.
  bool IsRigidbodyCaptured(const Ref<Body>& body) const override { return body == held; }
  Ref<Body> held;
};

struct DelayedExecutionTest : testing::Test {
  void Delay(float seconds, std::string what, Ref<Body> body = {}) {
    queue->Create({seconds, [=, this] { done.push_back(what); }, body});
  }
  std::vector<std::string> Update(float seconds) {
    // Emptied first, so the result holds what this step ran and no earlier names.
    done.clear();
    system->Update(seconds);
    return done;
  }

  // Members are built in the order written: queue and hand have to come before the system that
  // receives them.
  std::shared_ptr<DelayedExecutionQueue> queue = std::make_shared<DelayedExecutionQueue>(2);
  std::shared_ptr<Hand> hand = std::make_shared<Hand>();
  std::shared_ptr<DelayedExecutionSystem> system = Make<DelayedExecutionSystem>(queue, hand);
  std::vector<std::string> done;
};

TEST_F(DelayedExecutionTest, RunsEachActionOnceItsTimeHasCome) {
  Delay(0.5f, "late");
  Delay(0, "at once");
  // Asks for another action during the update. That one still runs in the same update, as its 0.1
  // lies within the step of 0.2.
  queue->Create({0, [this] { Delay(0.1f, "asked for by another"); }});
  EXPECT_THAT(Update(0.2f), ElementsAre("at once", "asked for by another"));
  EXPECT_THAT(Update(0.2f), ElementsAre());
  // Three steps make 0.6, past the 0.5; after two it was 0.4. Waiting at the head of the queue, it
  // didn't hold up those behind it.
  EXPECT_THAT(Update(0.2f), ElementsAre("late"));
  EXPECT_FALSE(queue->Any());
}

TEST_F(DelayedExecutionTest, WaitsWhileTheBodyIsHeld) {
  SceneObject& object = CreateObject("bomb");
  hand->held = &object.Add<Body>();
  Delay(0.1f, "explodes", hand->held);
  Delay(0.1f, "goes on");
  EXPECT_THAT(Update(1), ElementsAre("goes on"));
  // The hand keeps its reference to the body, so the system itself has to notice that the body is
  // gone.
  Destroy(object);
  EXPECT_THAT(Update(1), ElementsAre("explodes")) << "nobody holds what is gone";
  Scenes::Close();
}

TEST_F(DelayedExecutionTest, AFailedActionDoesNotComeAgain) {
  queue->Create({0, [] { throw std::runtime_error("an action that fails"); }});
  Delay(0, "next");
  EXPECT_THAT(Update(1), ElementsAre("next"));
  EXPECT_THAT(Update(1), ElementsAre());
  // A second try in the second update would raise the count to 2.
  EXPECT_EQ(TakeErrors(), 1);
}

TEST(MessageQueue, DeliversInTheNextFrame) {
  std::vector<int> told;
  const auto dispatcher = std::make_shared<MessageBusDispatcher>();
  MessageBusDispatcher& queue = *dispatcher;
  const auto system = Make<MessageQueueConsumptionSystem>(dispatcher);
  queue.Enqueue([&] {
    told.push_back(1);
    // Delivered on the spot, this would give 1, 3, 2. The throw that follows must lose neither
    // this message nor the second one.
    queue.Enqueue([&] { told.push_back(3); });
    throw std::runtime_error("a listener that fails");
  });
  queue.Enqueue([&] { told.push_back(2); });
  EXPECT_THAT(told, ElementsAre());
  system->Update(0);
  system->Update(0);
  EXPECT_THAT(told, ElementsAre(1, 2, 3));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST(TurnEvaluator, ATurnLastsUntilNothingFlies) {
  const auto shots = std::make_shared<DarazShootQueue>();
  const auto copies = std::make_shared<MultishotQueue>();
  const auto heroes = std::make_shared<InFlightCharacterQueue>();
  const auto turn = Make<TurnEvaluator>(shots, copies, heroes);
  // One queue at a time is filled, so each has to keep the turn going by itself, and Clear gives
  // the next round an idle turn to start from. Create is called on the concrete queues, hence the
  // comparisons of addresses.
  for (IContextCollection* queue :
       std::initializer_list<IContextCollection*>{shots.get(), copies.get(), heroes.get()}) {
    EXPECT_FALSE(turn->IsTurnActive());
    if (queue == shots.get()) shots->Create({});
    if (queue == copies.get()) copies->Create({});
    if (queue == heroes.get()) heroes->Create({});
    EXPECT_TRUE(turn->IsTurnActive());
    queue->Clear();
  }
}

TEST(GameplayEvents, ReachTheirHandler) {
  struct Listener : GameplayEventListenerBase {
    void OnRoomStartInternal() override { heard.push_back("room"); }
    void OnCharacterThrowInternal(const std::string& hero) override { heard.push_back(hero); }
    std::vector<std::string> heard;
  } listener;
  listener.OnGameplayEvent(GameplayEvent::RoomStart, "");
  // Has no override in Listener, so it passes without a trace in heard.
  listener.OnGameplayEvent(GameplayEvent::CardDraw, "");
  listener.OnGameplayEvent(GameplayEvent::Throw, "carrot");
  EXPECT_THAT(listener.heard, ElementsAre("room", "carrot"));
  EXPECT_THROW(listener.OnGameplayEvent(GameplayEvent(7), ""), std::out_of_range);
}

TEST(Sorting, WhatStandsHigherIsNearer) {
  SceneObject& object = CreateObject("block");
  object.SetPosition(Vec3(2, 3, 5));
  // The call returns the same depth that it writes into the object, where it replaces the 5.
  EXPECT_FLOAT_EQ(SortingExtensions::SetZBasedOnTransform(object), -0.32f);
  EXPECT_FLOAT_EQ(object.Position().z, -0.32f);
  Scenes::Close();
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
