// What is asked of an object's family less often than engine/scene/scene.h answers.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/scene.h"

namespace Talvero::Commons {

// The nearest one above the object, which itself doesn't count; none when there is none, or when the filter says true
// of all.
template <class T>
Ref<T> GetComponentInAncestor(const SceneObject& object, const std::function<bool(T&)>& filter = nullptr) {
  for (const SceneObject* above = object.Parent(); above; above = above->Parent())
    for (const Ref<T>& component : above->GetAll<T>())
      if (!filter || !filter(*component)) return component;
  return nullptr;
}
template <class T>
bool HasAncestor(const SceneObject& object) {
  return bool(GetComponentInAncestor<T>(object));
}

// From the last to the first, without those that the filter wants to keep.
template <class Keeps>
void DestroyAllChildren(SceneObject& object, Keeps&& keeps) {
  const auto children = object.Children();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (!keeps(**child)) Destroy(**child);
}

}  // namespace Talvero::Commons
