// The children or components of a scene object. A view of them stays as it is until the end of the frame, so that a
// loop over it may destroy, add and move what it likes.
#pragma once

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

namespace Engine {

template <class T>
class Members {
 public:
  std::span<T* const> View() const {
    viewed = !items.empty();
    return items;
  }
  void Insert(size_t at, T* item) {
    Detach();
    items.insert(items.begin() + at, item);
  }
  void Remove(T* item) {
    Detach();
    items.erase(std::ranges::find(items, item));
  }

 private:
  friend class SceneObject;
  friend class Stage;
  void Detach() {  // from the views that are still being looped over
    if (viewed) outdated.push_back(std::exchange(items, std::vector<T*>(items)));
    viewed = false;
  }
  std::vector<T*> items;
  mutable bool viewed = false;
  static inline std::vector<std::vector<T*>> outdated;  // until the end of the frame
};

}  // namespace Engine
