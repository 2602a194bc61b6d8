// Searches above an object that leave out the object itself; SceneObject::GetInParents begins with it.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/scene.h"

namespace Talvero::Commons {

// The nearest one; none when there is none, or when the filter says true of all.
template <class T>
Ref<T> GetComponentInAncestor(const SceneObject& object, const std::function<bool(T&)>& filter = nullptr) {
  for (const SceneObject* above = object.Parent(); above; above = above->Parent())
    for (const Ref<T>& component : above->GetAll<T>())
      if (!filter || !filter(*component)) return component;
  return nullptr;
}

}  // namespace Talvero::Commons
