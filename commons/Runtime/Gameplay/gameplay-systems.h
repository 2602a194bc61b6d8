// A room is played by its systems. Each does one thing, in the order in which the room registers them; they know
// nothing of each other and meet in contexts (commons/Runtime/Utilities/Contexts).
//
//   class WindSystem final : public GameplaySystemBase {
//     void FixedUpdate(float fixedDeltaTime) override;
//     Needs<RoomWinds> winds;
//   };
//
//   BindGameplaySystem<WindSystem>(builder);
//
// First every system may show something (OnDisplay), then each may keep the player busy before the start
// (OnGameplayStart), one task after the other; then all are updated.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-tasks.h"
#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Commons::inline Gameplay {

// A room is completed once it is decided.
BOOST_DEFINE_ENUM_CLASS(GameplayState, Uninitialized, Initialized, RunningDisplayTasks, RunningGameplayStartTasks,
                        Paused, Active, Completed)

class GameplaySystemBase : public virtual Service {
 public:
  virtual void Initialize() {}
  virtual GameplayTaskPtr OnDisplay() { return nullptr; }
  virtual GameplayTaskPtr OnGameplayStart() { return nullptr; }
  virtual void Dispose() {}
  virtual void OnGameplayStarted() {}
  virtual void OnDisplayed() {}
  virtual void OnPaused(bool paused) {}

 private:
  friend class GameplaySystemsManager;

  // The hooks of each frame. The manager calls all four once; those that a system doesn't override say so by clearing
  // the flag, and aren't called for it again.
  virtual void Update(float deltaTime) { hasHook = false; }
  virtual void UnscaledUpdate(float deltaTime) { hasHook = false; }  // while paused, before the start, after the end
  virtual void FixedUpdate(float fixedDeltaTime) { hasHook = false; }
  virtual void LateUpdate(float deltaTime) { hasHook = false; }
  bool hasHook = true;  // the system overrides the hook that the manager called last
};

template <class TSystem>
Registration& BindGameplaySystem(Builder& builder) {
  return builder.Register<TSystem>().template AlsoAs<GameplaySystemBase>();
}

class GameplayStateHandler final : public virtual Service {
 public:
  GameplayState State() const { return state; }
  void SetState(GameplayState wanted) { state = wanted; }
  GameplayState TogglePause();                // fails before the start and after the end
  Event<bool>& OnPaused() { return paused; }  // with one listener: Set it

 private:
  GameplayState lastUnpausedState = GameplayState::Uninitialized;
  GameplayState state = GameplayState::Uninitialized;
  Event<bool> paused;
};

// Turns all systems of a scene. What one throws is logged, and the next one goes on.
class GameplaySystemsManager final : public virtual Service,
                                     public IInitializable,
                                     public IStartable,
                                     public ITickable,
                                     public IFixedTickable,
                                     public ILateTickable,
                                     public IDisposable {
 public:
  GameplaySystemsManager();
  void Initialize() override;
  void Start() override;
  void Tick() override;
  void FixedTick() override;
  void LateTick() override;
  void Dispose() override;

 private:
  using Systems = std::vector<GameplaySystemBase*>;

  template <class... Params, class... Args>
  void All(void (GameplaySystemBase::*hook)(Params...), Args... args);
  template <void (GameplaySystemBase::*hook)(float)>
  static void Turn(Systems& those, float seconds);
  void RunDisplayTasks();
  void RunStartTasks();

  NeedsAll<GameplaySystemBase> systems;
  Needs<GameplayStateHandler> stateHandler;
  Systems updated, unscaledUpdated, fixedUpdated, lateUpdated;  // those that have the hook, in the same order
  GameplayTasks onDisplayTasks, onGameplayStartTasks;
  bool displayed = false;
};

// Lets one part of the game switch off what a system does. The system asks it.
template <class TSystem>
class GameplaySystemBlocker : public virtual Service {
 public:
  bool Blocked = false;
};

struct CommonGameplayBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Gameplay
