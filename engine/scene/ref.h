// Checked handles. Scene objects and components come and go; code that remembers one keeps a Ref, never a pointer.
//
// Destroying takes effect at the end of the frame. Until then a Ref to the destroyed thing tests as none, but what it
// points to can still be read, so that a message of the same frame can name it. Afterwards reading it is an error.
#pragma once

#include <cstdint>
#include <functional>
#include <type_traits>
#include <typeinfo>

#include "engine/data/types.h"

namespace Engine {

struct Id {
  uint32_t slot = 0, generation = 0;  // slot 0 stays empty
  bool operator==(const Id&) const = default;
};

// Which object or component each slot holds now. It is asked thousands of times in each frame.
struct Slot {
  uint32_t generation = 0;
  bool alive = false;
};
extern constinit Slot* slots;

// What a Ref can refer to: scene objects and components.
class Tracked : public Object {
 public:
  Tracked();
  ~Tracked() override;
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

  Id GetId() const { return id; }
  int32_t InstanceId() const { return instance; }      // counts up, never reused
  bool Alive() const { return slots[id.slot].alive; }  // false as soon as it is destroyed

 protected:
  void MarkDestroyed();  // from now on every Ref to it tests as none

 private:
  Id id;
  int32_t instance;
};

namespace Refs {
inline bool Readable(Id id) { return slots[id.slot].generation == id.generation; }  // perhaps destroyed in this frame
inline bool Alive(Id id) { return Readable(id) && slots[id.slot].alive; }
[[noreturn]] void FailGone(Id id, const std::type_info& type);
}  // namespace Refs

// A handle to a T, which may also be an interface that a component implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target(target) {
    if (!target) return;
    if constexpr (std::is_convertible_v<T*, const Tracked*>)
      id = static_cast<const Tracked*>(target)->GetId();
    else
      id = dynamic_cast<const Tracked&>(*target).GetId();
  }
  Ref(T* target, Id id) : target(target), id(id) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : target(other.TryGet()), id(other.GetId()) {}

  explicit operator bool() const { return Refs::Alive(id); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!Refs::Readable(id)) Refs::FailGone(id, typeid(T));
    return *target;
  }
  T* TryGet() const { return Refs::Readable(id) ? target : nullptr; }  // for use at once, not to keep
  Id GetId() const { return id; }

  bool operator==(const Ref& other) const { return id == other.id; }
  bool operator==(std::nullptr_t) const { return !*this; }

 private:
  T* target = nullptr;
  Id id;
};

// The same thing seen as another of its classes or interfaces; none when it isn't one.
template <class T, class U>
Ref<T> As(const Ref<U>& ref) {
  return Ref<T>(dynamic_cast<T*>(ref.TryGet()));
}

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
  size_t operator()(const Engine::Ref<T>& ref) const { return ref.GetId().slot; }
};
