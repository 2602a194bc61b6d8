// The templates of scene.h: thin covers over functions that know components only as components.
#pragma once

#include "engine/scene/scene.h"

namespace Engine {

// What a search looks for: a class, base or interface. Which component classes are one is found out once per class.
class Wanted {
 public:
  using Cast = void* (*)(Component& component);
  explicit Wanted(Cast cast) : cast(cast) {}
  void* In(Component& component);  // the component seen as what is wanted; nullptr when it is none

  template <class T>
  static Wanted& A() {
    static Wanted wanted([](Component& component) -> void* { return dynamic_cast<T*>(&component); });
    return wanted;
  }

 private:
  Cast cast;
  std::vector<int> offsets;  // by component class: from the component to the wanted part of it
};

// A component seen as another of its classes or interfaces; nullptr when it isn't one.
template <class T>
T* As(Component& component) {
  return static_cast<T*>(Wanted::A<T>().In(component));
}

struct Found {
  void* target = nullptr;
  Id id;

  template <class T>
  Ref<T> As() const {
    return Ref<T>(static_cast<T*>(target), id);
  }
};

namespace Search {

Found On(const SceneObject& object, Wanted& wanted);
Found Below(const SceneObject& object, Wanted& wanted, Inactive inactive);
Found Above(const SceneObject& object, Wanted& wanted);
Found InScene(Wanted& wanted, Inactive inactive);
std::vector<Found> AllOn(const SceneObject& object, Wanted& wanted);
std::vector<Found> AllBelow(const SceneObject& object, Wanted& wanted, Inactive inactive);
std::vector<Found> AllInScene(Wanted& wanted, Inactive inactive);

template <class T>
std::vector<Ref<T>> As(const std::vector<Found>& found) {
  std::vector<Ref<T>> refs;
  refs.reserve(found.size());
  for (const Found& one : found) refs.push_back(one.As<T>());
  return refs;
}

}  // namespace Search

template <class T>
Ref<T> SceneObject::Get() const {
  return Search::On(*this, Wanted::A<T>()).template As<T>();
}
template <class T>
Ref<T> SceneObject::GetInChildren(Inactive inactive) const {
  return Search::Below(*this, Wanted::A<T>(), inactive).template As<T>();
}
template <class T>
Ref<T> SceneObject::GetInParents() const {
  return Search::Above(*this, Wanted::A<T>()).template As<T>();
}
template <class T>
std::vector<Ref<T>> SceneObject::GetAll() const {
  return Search::As<T>(Search::AllOn(*this, Wanted::A<T>()));
}
template <class T>
std::vector<Ref<T>> SceneObject::GetAllInChildren(Inactive inactive) const {
  return Search::As<T>(Search::AllBelow(*this, Wanted::A<T>(), inactive));
}

template <class T>
Ref<T> Find(Inactive inactive) {
  return Search::InScene(Wanted::A<T>(), inactive).template As<T>();
}
template <class T>
std::vector<Ref<T>> FindAll(Inactive inactive) {
  return Search::As<T>(Search::AllInScene(Wanted::A<T>(), inactive));
}

// The component of a copy that stands where the original stands among the original's components.
Component& Counterpart(const Component& original, const SceneObject& copy);

template <class T>
T& Clone(const T& original, SceneObject* parent, Keep keep) {
  const auto& component = dynamic_cast<const Component&>(original);
  return dynamic_cast<T&>(Counterpart(component, Clone(*component.object, parent, keep)));
}
template <class T>
T& Clone(const T& original, Vec3 position, float rotation, SceneObject* parent) {
  const auto& component = dynamic_cast<const Component&>(original);
  return dynamic_cast<T&>(Counterpart(component, Clone(*component.object, position, rotation, parent)));
}

void LogFailure(const Component& component);  // the exception that is being handled, with the component's place

// Calls a hook; what it throws is logged.
template <class T, class... Params, class... Args>
void CallHook(T& component, void (T::*hook)(Params...), Args&&... args) {
  try {
    (component.*hook)(args...);
  } catch (...) {
    LogFailure(component);
  }
}

template <class... Params, class... Args>
void Send(SceneObject& object, void (Component::*hook)(Params...), Args&&... args) {
  for (Component* component : object.Components())
    if (component->IsActive()) CallHook(*component, hook, args...);
}

}  // namespace Engine
