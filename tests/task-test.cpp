/*
 * Runs coroutine flows by hand and checks when they go on, end, fail and let go of what they keep.
 * Flows wait for sources, other tasks, frames or time; a source completes them from outside, and
 * their owner can end them. Frames drives the global clock and flow queues, while Local objects
 * inside the coroutines record the order in which their frames are destroyed. That record is
 * shared by the tests, so the fixture clears it first and ends leftover flows afterwards.
 */
#include "engine/task.h"

#include <gmock/gmock.h>

#include "engine/container.h"
#include "engine/time.h"
#include "tests/errors.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

// Tells when a flow's frame is unwound.
std::vector<std::string> unwound;
struct Local {
  std::string name;
  ~Local() { unwound.push_back(name); }
};

struct Popup : Owner {
  // Bound to the popup: once the popup is gone, no answer can come and the waiters are dropped.
  Source<int> answer{*this};
  using Owner::EndOwned;

  // The first count happens inside the call, before any wait, so two frames later it stands at 3.
  // The counter must outlive the flow.
  Task<> Blink(int* blinks) {
    Local local{"blink"};
    for (;; co_await NextFrame()) ++*blinks;
  }
  Task<int> Ask() {
    Local local{"ask"};
    co_return co_await answer;
  }
};

struct Presenter : virtual Service {
  Source<int> own{*this};
  using Owner::EndOwned;

  Task<int> Inner(Task<int> answer) {
    Local local{"inner"};
    co_return co_await answer;
  }
  Task<int> Outer(Task<int> answer) {
    Local local{"outer"};
    co_return 1 + co_await Inner(answer);
  }
  // Waits one frame per level, so a depth of 3 throws in the fourth frame.
  Task<int> FailDeep(int depth) {
    co_await NextFrame();
    if (depth == 0) throw std::runtime_error("deep");
    co_return co_await FailDeep(depth - 1);
  }
};

// A free function has no owner, so this flow ends just with the task it waits for.
Task<int> PassOn(Task<int> task) {
  Local local{"pass on"};
  co_return co_await task;
}

void Frames(int count) {
  for (int i = 0; i < count; ++i) {
    // The clock moves first, so that flows waiting for time see the new frame. Sweep comes last
    // and unwinds what was dropped meanwhile.
    Time::BeginFrame(0.1);
    Flows::Frame();
    Flows::EndFrame();
    Flows::Sweep();
  }
}

struct TaskTest : testing::Test {
  TaskTest() { unwound.clear(); }
  ~TaskTest() override { Flows::EndAll(); }

  std::shared_ptr<Presenter> presenter = std::make_shared<Presenter>();
  // Must stay below presenter, from which it is made. It shows whether a flow still keeps the
  // service alive.
  std::weak_ptr<Presenter> watched = presenter;
};

TEST_F(TaskTest, GoesOnInsideTheCompletingCallAndKeepsItsService) {
  Popup popup;
  auto task = presenter->Outer(popup.answer);
  // From here on the waiting flows alone hold the service.
  presenter.reset();
  EXPECT_FALSE(watched.expired());
  EXPECT_FALSE(task.IsDone());

  // Complete resumes the waiters before it returns: Inner passes on 5, Outer adds 1, and no frame
  // is needed.
  EXPECT_TRUE(popup.answer.Complete(5));
  EXPECT_EQ(task.Result(), 6);
  EXPECT_FALSE(popup.answer.Complete(7));
  EXPECT_EQ(popup.answer.Result(), 5);
  EXPECT_THAT(unwound, ElementsAre("inner", "outer"));
  Flows::Sweep();
  EXPECT_TRUE(watched.expired());
}

TEST_F(TaskTest, WhatCanNoLongerComeUnwindsAllWaitersInnermostFirst) {
  auto popup = std::make_unique<Popup>();
  auto task = presenter->Outer(popup->answer);
  auto other = PassOn(task);
  presenter.reset();
  popup.reset();
  EXPECT_THAT(unwound, ElementsAre());  // never in a destructor

  Flows::Sweep();
  EXPECT_THAT(unwound, ElementsAre("inner", "outer", "pass on"));
  EXPECT_TRUE(task.Dropped() && other.Dropped());
  EXPECT_TRUE(watched.expired());

  // Waiting for a task that was dropped earlier drops the new flow too, instead of leaving it
  // waiting for good.
  auto late = PassOn(other);
  Flows::Sweep();
  EXPECT_TRUE(late.Dropped());
}

TEST_F(TaskTest, FlowsEndWithTheirComponentWhereverTheyWait) {
  int blinks = 0;
  auto popup = std::make_unique<Popup>();
  // The returned Task is thrown away, yet the flow runs on until its owner ends it.
  popup->Blink(&blinks);
  auto outer = PassOn(popup->Ask());
  Frames(2);
  EXPECT_EQ(blinks, 3);

  popup->EndOwned();
  popup->answer.Complete(1);  // still heard by others, no longer by its own flows
  Flows::Frame();
  EXPECT_EQ(blinks, 3);
  Flows::Sweep();
  // PassOn has no owner, but falls with the Ask it waits for.
  EXPECT_THAT(unwound, ElementsAre("ask", "pass on", "blink"));

  popup->Blink(&blinks);  // started too late: runs to its first wait
  Frames(2);
  EXPECT_EQ(blinks, 4);
}

TEST_F(TaskTest, AnAnswerGivenWhileItsPopupIsDestroyedStillCounts) {
  Popup popup;
  auto task = PassOn(popup.answer);
  popup.EndOwned();
  EXPECT_TRUE(popup.answer.Complete(3));
  Flows::Sweep();
  EXPECT_EQ(task.Result(), 3);
}

TEST_F(TaskTest, ADisposedServiceWaitingForItselfIsFreed) {
  auto task = presenter->Inner(presenter->own);
  // The flow keeps the service and the service holds the source the flow waits for. Ending the
  // owned flows breaks this circle.
  presenter->EndOwned();
  presenter.reset();
  Flows::Sweep();
  EXPECT_TRUE(task.Dropped());
  EXPECT_TRUE(watched.expired());
}

TEST_F(TaskTest, ASourceEndsWithItsLastCopy) {
  std::function<void(int)> callback;
  auto ask = [&] {
    Source<int> answer;
    // After the lambda returns, the callback holds the last copy of the source. Calling it
    // completes the flow; clearing it leaves nobody who could.
    callback = [answer](int value) { answer.Complete(value); };
    return PassOn(answer);
  };
  auto answered = ask();
  callback(4);
  EXPECT_EQ(answered.Result(), 4);

  auto forgotten = ask();
  callback = nullptr;
  Flows::Sweep();
  EXPECT_TRUE(forgotten.Dropped());
}

TEST_F(TaskTest, AFlowCannotWaitForASourceThatOnlyItKeeps) {
  auto task = []() -> Task<> {
    Source<> nobodys;
    co_await nobodys;
  }();
  EXPECT_THROW(task.Result(), std::logic_error);
}

TEST_F(TaskTest, ErrorsTravelAndAreLoggedOnceWhenNobodyLooks) {
  auto seen = presenter->FailDeep(3);
  Frames(5);
  EXPECT_TRUE(seen.Failed());
  EXPECT_THROW(seen.Result(), std::runtime_error);
  seen = {};

  // Nobody holds this task, so its error goes to the log, once, although it travels through four
  // flows.
  presenter->FailDeep(3);
  Frames(5);
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(TaskTest, StopEndsARoutineAlsoFromInside) {
  int blinks = 0;
  Popup popup;
  auto blinking = popup.Blink(&blinks);
  blinking.Stop();
  Frames(2);
  EXPECT_EQ(blinks, 1);
  EXPECT_TRUE(blinking.Dropped());

  // Static, because a lambda without captures can reach them. Captures would live in the temporary
  // closure, which is gone before the coroutine resumes.
  static Task<> self;
  static int steps;
  self = []() -> Task<> {
    for (steps = 0;; ++steps) {
      co_await NextFrame();
      // Stop doesn't cut the running code short: the loop still raises steps to 2 and the flow
      // ends at its next wait.
      if (steps == 1) self.Stop();
    }
  }();
  Frames(4);
  EXPECT_EQ(steps, 2);
  self = {};
}

TEST_F(TaskTest, WaitsForTimeFramesAndConditions) {
  static std::vector<std::string> log;
  static bool open;
  log.clear();
  open = false;
  auto note = [](int kind) -> Task<> {
    if (kind == 0) co_await Seconds(0.22f);
    if (kind == 1) co_await RealSeconds(0.25);
    if (kind == 2) co_await Until([] { return open; });
    if (kind == 3) co_await EndOfFrame();
    log.push_back(std::to_string(kind));
  };
  // At half speed a frame of 0.1 s is 0.05 s of game time: 0.22 s pass in the fifth frame, while
  // 0.25 real seconds pass in the third.
  Time::Factor slow(0.5f);
  std::vector<Task<>> tasks;
  for (int kind : {0, 1, 2, 3}) tasks.push_back(note(kind));
  auto all = All(tasks);
  for (int frame = 1; frame <= 6; ++frame) {
    log.push_back("|");
    open = frame >= 2;
    Frames(1);
  }
  slow.Set(1);
  EXPECT_THAT(log, ElementsAre("|", "3", "|", "2", "|", "1", "|", "|", "0", "|"));
  EXPECT_TRUE(all.IsDone());
  note(2);
  EXPECT_EQ(log.back(), "2");  // open already: no wait
}

TEST_F(TaskTest, AFailingConditionFailsTheFlow) {
  // The condition is tried at once, and its exception lands in the task, not in the caller.
  auto task = []() -> Task<> { co_await Until([]() -> bool { throw std::runtime_error("no door"); }); }();
  EXPECT_TRUE(task.Failed());
  EXPECT_THROW(task.Result(), std::runtime_error);
}

TEST_F(TaskTest, AllGivesResultsInOrder) {
  Source<int> first, second;
  auto all = All(std::vector<Task<int>>{first, second});
  second.Complete(2);
  EXPECT_FALSE(all.IsDone());
  first.Complete(1);
  EXPECT_THAT(all.Result(), ElementsAre(1, 2));
}

TEST_F(TaskTest, ReadyTasksNeedNoStack) {
  auto sum = []() -> Task<int> {
    int sum = 0;
    // Each inner task is done before it is awaited. If every such wait nested another call, this
    // many would exhaust the stack.
    for (int i = 0; i < 100'000; ++i) sum += co_await []() -> Task<int> { co_return 1; }();
    co_return sum;
  }();
  EXPECT_EQ(sum.Result(), 100'000);
}

TEST_F(TaskTest, AServiceStartsNoFlowInItsConstructor) {
  struct TooEarly : Presenter {
    // No shared_ptr owns the object while its constructor runs, so a flow couldn't keep its
    // service alive.
    TooEarly() { Inner(own); }
  };
  EXPECT_THROW(std::make_shared<TooEarly>(), std::logic_error);
}

struct Stranger {
  virtual ~Stranger() = default;
};
static_assert(CanHaveFlows<Presenter> && CanHaveFlows<const Popup> && !CanHaveFlows<Stranger>);
static_assert(CanBeKept<std::string> && CanBeKept<std::shared_ptr<Stranger>> && CanBeKept<int*>);
// A reference, a view or a plain pointer to such an object may dangle by the time a flow resumes.
static_assert(!CanBeKept<const std::string&> && !CanBeKept<std::string_view> && !CanBeKept<Stranger*>);

}  // namespace
