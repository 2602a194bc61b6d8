// Flows: functions that wait, written as coroutines that return a Task.
//
//   Task<bool> DailyGift::Offer(std::string hero) {
//     bool taken = co_await popups->Show("DailyGiftPopup");  // another flow
//     co_await Seconds(0.5f);
//     co_return taken;
//   }
//
// A called flow runs at once up to its first wait, and goes on inside the call that completes what it waits for.
// Calling one without awaiting it is fine: what it throws is logged.
//
// - A flow of a service keeps that service alive until it is over, even when its scope is gone.
// - A flow of a component ends with the component, wherever it waits.
// - A flow that waits for something that can no longer come is dropped, and so are those that wait for it. The main
//   loop unwinds them at the end of the frame; nothing that was dropped ever goes on.
// - Arguments are kept while a flow waits. So they are values: a Ref to a scene object, a shared pointer to a service.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <stdexcept>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine {

class Service;

// A place in a list, or the list itself. It leaves the list when it is destroyed.
class Link {
 public:
  Link() = default;
  Link(const Link&) = delete;
  Link& operator=(const Link&) = delete;
  ~Link() { Leave(); }

  bool IsAlone() const { return next == this; }
  Link& First() { return *next; }
  Link& Last() { return *previous; }
  void Add(Link& last);       // takes it out of the list it was in
  void TakeAll(Link& other);  // leaves the other list empty
  void Leave();

 private:
  Link* previous = this;
  Link* next = this;
};

// What ends with its owner: a subscription, a source, a component's flow.
class Owned : public Link {
 public:
  virtual void End() = 0;

 protected:
  ~Owned() = default;
};

// The base of all that can own something: services and components.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;

  bool Ended() const { return ended; }
  void Own(Owned& thing) const { owned.Add(thing); }

 protected:
  ~Owner() { EndOwned(); }
  void EndOwned();  // when a service is disposed or a component destroyed, which is earlier than freed

 private:
  mutable Link owned;
  bool ended = false;
};

class Flow;

// How far a task is.
class TaskState : public Owned {
 public:
  enum Status : uint8_t { Running, Done, Failed, Dropped };

  ~TaskState();  // logs an error that no caller has got
  void End() override;
  void Drop();      // flows that wait for it are dropped as well
  void Complete();  // flows that wait for it go on, inside this call
  void Await(Flow& flow);
  void CheckResult();  // fails when there is none

  Status status = Running;
  bool seen = false;  // a caller has got the error
  std::exception_ptr error;
  std::source_location place;
  Flow* flow = nullptr;  // none when it is completed by hand
  Link waiting;
};

template <class T>
class ResultState final : public TaskState {
 public:
  const T& Result() { return CheckResult(), *value; }
  std::optional<T> value;
};
template <>
class ResultState<void> final : public TaskState {
 public:
  void Result() { CheckResult(); }
};

// A view of something under way that ends with a result. Copies show the same thing; any number may await it.
template <class T = void>
class Task {
 public:
  Task() = default;
  explicit Task(std::shared_ptr<ResultState<T>> state) : state(std::move(state)) {}

  bool IsDone() const { return !state || state->status != TaskState::Running; }  // with a result or without
  bool Failed() const { return state && state->status == TaskState::Failed; }
  bool Dropped() const { return state && state->status == TaskState::Dropped; }
  decltype(auto) Result() const { return Get().Result(); }  // throws what the flow threw

  // Ends the flow where it waits, or at its next wait. Those that wait for it end too; what it waits for goes on.
  void Stop() const {
    if (state) state->End();
  }

  struct Awaiter {
    std::shared_ptr<ResultState<T>> state;
    bool await_ready() const { return state->status == TaskState::Done || state->status == TaskState::Failed; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) {
      state->Await(frame.promise());
    }
    T await_resume() { return state->Result(); }
  };
  Awaiter operator co_await() const { return Get(), Awaiter{state}; }

 protected:
  ResultState<T>& Get() const {
    if (!state) throw std::logic_error("there is no task here yet");
    return *state;
  }

  std::shared_ptr<ResultState<T>> state;
};

std::shared_ptr<void> EndWithLastCopy(std::shared_ptr<TaskState> state);

// A task that code completes by hand, once: the answer of a popup, the end of an animation.
//
//   Source<bool> answer{*popup};
//   popup->OnAnswer([answer](bool yes) { answer.Complete(yes); });
//   if (co_await answer) ...
//
// It names its owner, who is to complete it, and is dropped when that ends; also when its last copy is gone.
template <class T = void>
class Source : public Task<T> {
 public:
  Source() : Task<T>(std::make_shared<ResultState<T>>()), hold(EndWithLastCopy(this->state)) {}
  explicit Source(const Owner& owner) : Source() { owner.Own(*this->state); }

  // False when it was completed or dropped before: only the first result counts.
  template <class... Value>
  bool Complete(Value&&... value) const {
    auto state = this->state;
    if (state->status != TaskState::Running) return false;
    if constexpr (!std::is_void_v<T>) state->value.emplace(std::forward<Value>(value)...);
    state->Complete();
    return true;
  }

  auto operator co_await() const {
    if (!this->IsDone() && this->state->IsAlone())
      throw std::logic_error("a flow would wait forever for a Source without an owner: name who is to complete it");
    return Task<T>::operator co_await();
  }

 private:
  std::shared_ptr<void> hold;  // shared by the copies
};

// --- waits, for co_await at once

class Pause {
 public:
  Pause(Link& list, std::function<bool()> isOver = nullptr) : list(list), isOver(std::move(isOver)) {}

  bool IsOver();  // also when asking failed: the waiting flow then gets the error

  bool await_ready() const { return ready; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    Start(frame.promise());
  }
  void await_resume() const {
    if (error) std::rethrow_exception(error);
  }

 private:
  friend Pause Until(std::function<bool()> condition);
  void Start(Flow& flow);

  Link& list;
  std::function<bool()> isOver;
  std::exception_ptr error;
  bool ready = false;
};

Pause NextFrame();
Pause EndOfFrame();                            // after everything was drawn
Pause Seconds(float seconds);                  // of game time; until the next frame at least
Pause RealSeconds(double seconds);             // whatever the time scale; until the next frame at least
Pause Until(std::function<bool()> condition);  // asked at once, then every frame

// Done when all of them are, with their results in the same order.
template <class T>
Task<std::vector<T>> All(std::vector<Task<T>> tasks) {
  std::vector<T> results;
  for (auto& task : tasks) results.push_back(co_await task);
  co_return results;
}
Task<> All(std::vector<Task<>> tasks);

// --- for the main loop

namespace Flows {

void Frame();     // those that waited for the next frame, for a time or for a condition go on
void EndFrame();  // those that waited for the end of the frame go on

// Unwinds what was dropped and frees what only they kept. Last in a frame, but before destroyed components are freed.
void Sweep();

void FreeInSweep(std::shared_ptr<const void> thing);  // for what may be in the middle of a call
void EndAll();                                        // drops every flow there is and sweeps: the game ends

}  // namespace Flows

// --- what the compiler asks for when a function returns a Task

// The frame of a running flow. It waits in one list at a time.
class Flow : public Link {
 public:
  explicit Flow(std::shared_ptr<TaskState> state);
  ~Flow();

  void WaitIn(Link& list);
  void GoOn();
  void Drop();    // it never goes on; the next sweep destroys it
  void Finish();  // destroys it and wakes those that wait for it
  bool IsDropped() const { return dropped; }

  struct Final {
    Flow& flow;
    bool await_ready() noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) noexcept { flow.Finish(); }
    void await_resume() noexcept {}
  };
  std::suspend_never initial_suspend() noexcept { return {}; }
  Final final_suspend() noexcept { return {*this}; }
  void unhandled_exception();

  std::coroutine_handle<> frame;
  Pause* pause = nullptr;

 protected:
  void Keep(std::shared_ptr<const void> service);
  void EndWith(const Owner& component);

  std::shared_ptr<TaskState> state;
  std::shared_ptr<const void> service;
  bool dropped = false;
};

template <class T>
class FlowWithResult : public Flow {
 public:
  using Flow::Flow;
  template <class Value>
  void return_value(Value&& value) {
    static_cast<ResultState<T>&>(*state).value.emplace(std::forward<Value>(value));
    state->status = TaskState::Done;
  }
};
template <>
class FlowWithResult<void> : public Flow {
 public:
  using Flow::Flow;
  void return_void() { state->status = TaskState::Done; }
};

// Which classes may have flows: services, components and lambdas without captures. Plain functions may, too.
template <class Self>
constexpr bool CanHaveFlows = std::is_base_of_v<Owner, Self> || std::is_empty_v<Self> || std::is_void_v<Self>;

// Whether an argument can be kept while its flow waits.
template <class Argument>
constexpr bool CanBeKept =
    !std::is_reference_v<Argument> && !std::is_same_v<std::remove_cv_t<Argument>, std::string_view> &&
    !(std::is_pointer_v<Argument> && std::is_class_v<std::remove_pointer_t<Argument>>);

template <class... Arguments>
struct FlowArguments {
  static_assert((CanBeKept<Arguments> && ...),
                "A flow takes its arguments by value (Ref, shared_ptr, string): others may be gone when it goes on.");
};

template <class T, class Self>
class FlowPromise : public FlowWithResult<T> {
 public:
  FlowPromise() : FlowWithResult<T>(std::make_shared<ResultState<T>>()) {
    static_assert(CanHaveFlows<Self>,
                  "A class with flows derives from Service or Component; a lambda with captures is never a flow.");
  }

  template <class First, class... Rest>
  explicit FlowPromise(First& first, Rest&...) : FlowPromise() {
    if constexpr (std::is_base_of_v<Service, First>)
      this->Keep(first.weak_from_this().lock());
    else if constexpr (std::is_base_of_v<Owner, First>)
      this->EndWith(first);
  }

  Task<T> get_return_object(std::source_location place = std::source_location::current()) {
    this->frame = std::coroutine_handle<FlowPromise>::from_promise(*this);
    this->state->place = place;
    return Task<T>(std::static_pointer_cast<ResultState<T>>(this->state));
  }
};

}  // namespace Engine

template <class T, class... Arguments>
struct std::coroutine_traits<Engine::Task<T>, Arguments...> : Engine::FlowArguments<Arguments...> {
  using promise_type = Engine::FlowPromise<T, void>;
};
template <class T, class Self, class... Arguments>
struct std::coroutine_traits<Engine::Task<T>, Self&, Arguments...> : Engine::FlowArguments<Arguments...> {
  using promise_type = Engine::FlowPromise<T, Self>;
};
