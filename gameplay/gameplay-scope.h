// The scope of a room's scene: everything that plays it.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/lists.h"
#include "engine/scene/scene-scope.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// The systems of one kind of scene, each by its name, in the order in which they act. It stands outside of functions:
// every system that is announced must be in one of these lists.
//
//   static const SystemList plinkoSystems{"MessageQueueConsumptionSystem", "PneumaticTubeSystem"};
struct SystemList {
  SystemList(std::initializer_list<const char*> names);
  bool Has(std::string_view name) const { return IsIn(name, names); }

  const std::vector<const char*> names;
};

// What a scene needs that is played in:
//
//   GameplayBindings::Systems(builder, plinkoSystems);
//   GameplayBindings::Services(builder);
//   ContextQueueBinder::Bind(builder);
struct GameplayBindings {
  static void Systems(Builder& builder, const SystemList& inOrder);
  static void Listeners(Builder& builder);  // what several services of a run hear of, in their order
  static void Services(Builder& builder);   // all else that systems share, and the screen around them
};

// What the systems hand to each other: a scene has those queues that its systems need. In a run each room gets those of
// the room before, emptied and as large as they have grown; everywhere else they are new.
struct ContextQueueBinder {
  using Queues = std::vector<std::shared_ptr<IContextCollection>>;
  static void Bind(Builder& builder, const Queues& before = {});
};

// RunLoader adds the run with its queues and the world when it loads the scene.
class GameplayLifetimeScope : public SceneScope {
 public:
  std::vector<std::shared_ptr<Settings>> settings;
  Ref<PlayArea> playArea;
  Ref<RenderingStack> renderingStack;
  Ref<InputHandler> inputHandler;

  void Configure(Builder& builder) override;
  DESCRIBE(GameplayLifetimeScope, (SceneScope), settings, playArea, renderingStack, inputHandler)
};

}  // namespace Talvero::Ottrel::Gameplay
