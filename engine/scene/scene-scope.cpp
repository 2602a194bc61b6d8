/*
 * Builds a scope from a component's own bindings, disposes of it with the component, and finds the
 * scope that serves another.
 */
#include "engine/scene/scene-scope.h"

namespace Engine {

Scope& SceneScope::Build(std::shared_ptr<Scope> parent, const std::function<void(Builder&)>& extra) {
  scope = Scope::Build(std::move(parent), [&](Builder& builder) {
    Configure(builder);
    if (extra) extra(builder);
  });
  return *scope;
}

void SceneScope::OnDestroyed() {
  if (scope) scope->Dispose();
}

std::shared_ptr<Scope> ScopeOf(const Component& component) {
  auto scene = component.object->GetInParents<SceneScope>();
  // Asked only when nothing above holds one; a scope found but not yet built gives way to the
  // root.
  if (!scene) scene = Find<SceneScope>();
  return scene && scene->GetScope() ? scene->GetScope() : Scopes::Root();
}

}  // namespace Engine
