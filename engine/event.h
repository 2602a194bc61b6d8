// Something that others want to hear of: a coin was earned, a popup closed.
//
//   Event<int> coinsEarned;
//   wallet->coinsEarned.Add(*this, [this](int amount) { ShowCoins(amount); });  // ends with *this
//   coinsEarned.Raise(5);
#pragma once

#include <boost/core/demangle.hpp>
#include <functional>
#include <memory>
#include <vector>

#include "engine/log.h"
#include "engine/task.h"

namespace Engine {

template <class... Args>
class Event {
 public:
  using Callback = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  // Called at every raise, in the order of adding, until the owner ends. Also right during a raise, for the next one.
  void Add(const Owner& owner, Callback callback) {
    listeners.push_back(std::make_unique<Listener>(*this, owner, std::move(callback)));
    owner.Own(*listeners.back());
  }

  // The same, in place of all others: for callbacks that have one listener at a time.
  void Set(const Owner& owner, Callback callback) {
    Clear();
    Add(owner, std::move(callback));
  }

  void Remove(const Owner& owner) {
    EndThose([&](Listener& listener) { return listener.owner == &owner; });
  }
  void Clear() {
    EndThose([](auto&) { return true; });
  }

  // What a listener throws is logged, and the next one is called.
  void Raise(const Args&... args) {
    ++busy;
    for (size_t i = 0, count = listeners.size(); i < count; ++i) {
      Listener& listener = *listeners[i];
      if (listener.ended) continue;
      try {
        listener.callback(args...);
      } catch (...) {
        Log::Caught(boost::core::demangle(listener.callback.target_type().name()));  // where it was written
      }
    }
    --busy;
    ForgetEnded();
  }

 private:
  struct Listener final : Owned {
    Listener(Event& event, const Owner& owner, Callback callback)
        : event(event), owner(&owner), callback(std::move(callback)) {}
    void End() override {
      ended = true;
      event.someEnded = true;
      event.ForgetEnded();
    }

    Event& event;
    const Owner* owner;
    Callback callback;
    bool ended = false;
  };

  template <class Condition>
  void EndThose(Condition condition) {
    for (auto& listener : listeners)
      if (condition(*listener)) listener->ended = someEnded = true;
    ForgetEnded();
  }

  void ForgetEnded() {
    if (busy || !someEnded) return;
    ++busy;  // what a callback held may end other listeners as it goes
    while (std::erase_if(listeners, [](auto& listener) { return listener->ended; })) {
    }
    --busy;
    someEnded = false;
  }

  std::vector<std::unique_ptr<Listener>> listeners;
  int busy = 0;  // the list must keep its places
  bool someEnded = false;
};

}  // namespace Engine
