#include "commons/Runtime/Gameplay/gameplay-systems.h"

#include <fmt/core.h>

#include "engine/time.h"

namespace Talvero::Commons::inline Gameplay {

using enum GameplayState;

// What a system throws is logged under its name.
template <class Call>
static void Guarded(GameplaySystemBase& called, Call&& call) {
  try {
    call(called);
  } catch (...) {
    Log::Caught(SimpleNameOf(typeid(called)));
  }
}

GameplayState GameplayStateHandler::TogglePause() {
  switch (state) {
    case RunningDisplayTasks:
    case RunningGameplayStartTasks:
    case Active:
      lastUnpausedState = std::exchange(state, Paused);
      paused.Raise(true);
      break;
    case Paused:
      state = lastUnpausedState;
      paused.Raise(false);
      break;
    default:
      throw std::logic_error(fmt::format("Cannot pause in the current state {}", NameOf(state)));
  }
  return state;
}

GameplaySystemsManager::GameplaySystemsManager() {
  for (const auto& system : systems) updated.push_back(system.get());
  unscaledUpdated = fixedUpdated = lateUpdated = updated;
  stateHandler->OnPaused().Set(*this, [this](bool paused) { All(&GameplaySystemBase::OnPaused, paused); });
}

template <class... Params, class... Args>
void GameplaySystemsManager::All(void (GameplaySystemBase::*hook)(Params...), Args... args) {
  for (const auto& system : systems) Guarded(*system, [&](GameplaySystemBase& called) { (called.*hook)(args...); });
}

template <void (GameplaySystemBase::*hook)(float)>
void GameplaySystemsManager::Turn(Systems& those, float seconds) {
  bool allHaveIt = true;
  for (GameplaySystemBase* system : those) {
    system->hasHook = true;
    Guarded(*system, [=](GameplaySystemBase& called) { (called.*hook)(seconds); });
    allHaveIt &= system->hasHook;
  }
  if (!allHaveIt) std::erase_if(those, [](const GameplaySystemBase* system) { return !system->hasHook; });
}

void GameplaySystemsManager::Initialize() {
  All(&GameplaySystemBase::Initialize);
  stateHandler->SetState(Initialized);
}

static void AddTo(GameplayTasks& tasks, GameplayTaskPtr task) {
  if (task) tasks.push_back(std::move(task));
}

void GameplaySystemsManager::Start() {
  const GameplayState state = stateHandler->State();
  if (state != Initialized) throw std::logic_error(fmt::format("Cannot start in the current state {}", NameOf(state)));
  for (const auto& system : systems)
    Guarded(*system, [&](GameplaySystemBase& called) { AddTo(onDisplayTasks, called.OnDisplay()); });
  if (!systems.empty()) stateHandler->SetState(RunningDisplayTasks);
}

void GameplaySystemsManager::Tick() {
  switch (stateHandler->State()) {
    case RunningDisplayTasks:
      return RunDisplayTasks();
    case RunningGameplayStartTasks:
      return RunStartTasks();
    case Active:
      return Turn<&GameplaySystemBase::Update>(updated, Time::Delta());
    default:
      return Turn<&GameplaySystemBase::UnscaledUpdate>(unscaledUpdated, Time::UnscaledDelta());
  }
}

// One task takes one step in a frame. Whether that was the last one.
static bool RunFirst(GameplayTasks& tasks) {
  ProcessFirst(tasks, Time::Delta());
  return tasks.empty();
}

void GameplaySystemsManager::RunDisplayTasks() {
  // A task may have paused the game, and so may a system: then the phase ends once the game goes on.
  if (!RunFirst(onDisplayTasks) || stateHandler->State() != RunningDisplayTasks) return;
  if (!std::exchange(displayed, true))
    for (const auto& system : systems)
      Guarded(*system, [&](GameplaySystemBase& called) {
        called.OnDisplayed();
        AddTo(onGameplayStartTasks, called.OnGameplayStart());
      });
  if (stateHandler->State() == RunningDisplayTasks) stateHandler->SetState(RunningGameplayStartTasks);
}

void GameplaySystemsManager::RunStartTasks() {
  if (!RunFirst(onGameplayStartTasks) || stateHandler->State() != RunningGameplayStartTasks) return;
  stateHandler->SetState(Active);
  All(&GameplaySystemBase::OnGameplayStarted);
}

void GameplaySystemsManager::FixedTick() {
  if (stateHandler->State() == Active) Turn<&GameplaySystemBase::FixedUpdate>(fixedUpdated, Time::FixedDelta);
}

void GameplaySystemsManager::LateTick() {
  if (stateHandler->State() == Active) Turn<&GameplaySystemBase::LateUpdate>(lateUpdated, Time::Delta());
}

void GameplaySystemsManager::Dispose() {
  All(&GameplaySystemBase::Dispose);
  stateHandler->OnPaused().Remove(*this);
}

void CommonGameplayBindings::Configure(Builder& builder) {
  builder.Register<GameplaySystemsManager>();
  builder.Register<GameplayStateHandler>();
}

}  // namespace Talvero::Commons::inline Gameplay
