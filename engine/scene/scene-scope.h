// The scope of a scene, or of an object in it, with which it ends.
//
//   class RoomScope : public SceneScope {
//    public:
//     Ref<PlayArea> playArea;
//     void Configure(Builder& builder) override {
//       builder.RegisterInstance(playArea);
//       RoomBindings().Configure(builder);
//     }
//     DESCRIBE(RoomScope, (SceneScope), playArea)
//   };
//
// Once the scene is loaded, Find<RoomScope>()->Build(root) builds it.
#pragma once

#include "engine/container.h"
#include "engine/scene/scene.h"

namespace Engine {

class SceneScope : public Component {
 public:
  // The extra installer comes after the scope's own ones, for what only the caller knows.
  Scope& Build(std::shared_ptr<Scope> parent, const std::function<void(Builder&)>& extra = nullptr);

  const std::shared_ptr<Scope>& GetScope() const { return scope; }  // nullptr until it is built

  void OnDestroyed() override;

  DESCRIBE(SceneScope, (Component))

 protected:
  virtual void Configure(Builder& builder) = 0;

 private:
  std::shared_ptr<Scope> scope;
};

// The scope that a component lives in: of its scene, or else of the game.
std::shared_ptr<Scope> ScopeOf(const Component& component);

// A service for a component, which has no members that a scope could fill.
template <class I>
std::shared_ptr<I> Ask(const Component& component) {
  return ScopeOf(component)->template Get<I>();
}

}  // namespace Engine
