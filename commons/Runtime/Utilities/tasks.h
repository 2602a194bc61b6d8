// Small helpers around flows and services that end.
#pragma once

#include <map>

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons::inline Utilities {

// The task's result, or an empty one when it failed or was stopped. The error is dropped.
template <class T>
Task<T> IgnoreErrors(Task<T> task) {
  co_await Until([task] { return task.IsDone(); });  // to await one that is stopped would end this flow, too
  try {
    co_return task.Result();
  } catch (...) {
  }
  co_return T{};
}

// Disposes several things as one, in their order.
struct DisposableCollection final : IDisposable {
  explicit DisposableCollection(std::vector<std::shared_ptr<IDisposable>> disposables)
      : disposables(std::move(disposables)) {}
  void Dispose() override {
    for (auto& disposable : disposables) disposable->Dispose();
  }

  const std::vector<std::shared_ptr<IDisposable>> disposables;
};

// How often something was done since the game started.
class ActionTracker final : public virtual Service {
 public:
  void Track(const std::string& action) { ++history[action]; }
  int Count(const std::string& action) const {
    const auto found = history.find(action);
    return found == history.end() ? 0 : found->second;
  }

 private:
  std::map<std::string, int> history;
};

}  // namespace Talvero::Commons::inline Utilities
