// Things that are used again instead of being made anew.
//
//   Pool<Ref<Splash>> splashes({.create = [this] { return Ref(&Clone(*splash)); },
//                               .take = [](auto& splash) { splash->object->SetActive(true); },
//                               .release = [](auto& splash) { splash->object->SetActive(false); }});
#pragma once

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <vector>

#include "engine/lists.h"
#include "engine/scene/ref.h"

namespace Engine {

template <class T>
class Pool {
 public:
  struct Actions {
    std::function<T()> create;
    std::function<void(T&)> take = nullptr, release = nullptr;  // when it is handed out, and before it is kept
    std::function<void(T&)> destroy = nullptr;                  // when there are too many to keep it
  };

  explicit Pool(Actions actions, size_t most = 10000) : actions(std::move(actions)), most(most) {}

  T Take() {
    T thing = TakeKept();
    if (actions.take) actions.take(thing);
    return thing;
  }

  // Fails for one that is already here.
  void Release(T thing) {
    if (IsIn(thing, kept)) throw std::logic_error("Released to its pool a second time: " + SimpleNameOf<T>());
    if (actions.release) actions.release(thing);
    if (kept.size() < most)
      kept.push_back(std::move(thing));
    else if (actions.destroy)
      actions.destroy(thing);
  }

  // Makes some in advance, so that this many can be taken at no cost.
  void Warm(size_t count) {
    while (kept.size() < std::min(count, most)) Release(actions.create());
  }

  size_t Kept() const { return kept.size(); }

 private:
  // Scene objects may have been destroyed while they were here.
  template <class U>
  static bool IsGone(const U&) {
    return false;
  }
  template <class U>
  static bool IsGone(const Ref<U>& ref) {
    return !ref;
  }

  T TakeKept() {
    while (!kept.empty()) {
      T thing = std::move(kept.back());
      kept.pop_back();
      if (!IsGone(thing)) return thing;
    }
    return actions.create();
  }

  Actions actions;
  size_t most;
  std::vector<T> kept;
};

}  // namespace Engine
