// A finger on the room: it aims while a hero waits, and fires abilities while one flies.
#pragma once

#include "engine/ui.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// The area of the screen that belongs to the room. Each event has one listener.
class InputHandler : public Component {
 public:
  Event<const Pointer&> PointerDown, PointerUp, Drag;
  Event<> PointerExit;

  void OnPointerDown(const Pointer& pointer) override { PointerDown.Raise(pointer); }
  void OnPointerUp(const Pointer& pointer) override { PointerUp.Raise(pointer); }
  void OnPointerDrag(const Pointer& pointer) override { Drag.Raise(pointer); }
  void OnPointerExit(const Pointer& pointer) override { PointerExit.Raise(); }
  DESCRIBE(InputHandler, (Component))
};

struct IDarazShootController {
  virtual void Shoot(Vec2 aim) = 0;
};
class DarazShootController final : public virtual Service, public IDarazShootController {
 public:
  void Shoot(Vec2 aim) override;

 private:
  Needs<DarazContext> daraz;
  Needs<DarazShootQueue> shots;
  Needs<DarazGameplaySettings> settings;
  Needs<RoomStats> stats;
  Needs<IGameplayAnalyticsCollector> analytics;
};

struct IAimChecker {
  virtual bool IsAimingAllowed() const = 0;
};
class AimChecker final : public virtual Service, public IAimChecker {
 public:
  bool IsAimingAllowed() const override;

 private:
  Needs<RoomContext> room;
  Needs<RoomStats> stats;
};

struct IAimController {
  virtual void HandleAimPointerDown(const Pointer& pointer) = 0;
  virtual void HandleAimDrag(const Pointer& pointer) = 0;
  virtual void HandleAimPointerUp(const Pointer& pointer) = 0;
  virtual void HandleAimPointerExit() = 0;
};

// The player presses anywhere, drags back and lets go; the throw goes the other way.
class AimController final : public virtual Service, public IAimController {
 public:
  void HandleAimPointerDown(const Pointer& pointer) override;
  void HandleAimDrag(const Pointer& pointer) override;
  void HandleAimPointerUp(const Pointer& pointer) override;
  void HandleAimPointerExit() override;

 private:
  Vec2 ToViewport(const Pointer& pointer) const;
  Vec2 AimFor(Vec2 press, Vec2 finger) const;
  void HideAim();  // nothing will be thrown

  Needs<ActiveAimContext> aim;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<IAimChecker> checker;
  Needs<IDarazShootController> shootController;
  Needs<RoomEnemyContext> enemies;
  Needs<EnemyTurnQueue> enemyTurn;
  Needs<HudVisibilityContext> hud;
  Needs<IGuideLineEvaluator> guide;
  Needs<IGameplayAnalyticsCollector> analytics;
  NeedsRef<RenderingStack> rendering;

  std::optional<Vec2> aimStartPosition;  // in the view, 0..1
  int activeAimPointerId = 0;
};

class InputRouterSystem final : public GameplaySystemBase {
 public:
  explicit InputRouterSystem(Ref<InputHandler> input);

 private:
  void Press(const Pointer& pointer);
  bool IsAiming() const { return !inFlight->Any() && !delayedTriggers->Any(); }

  Needs<IAimController> aimController;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DelayedAbilityTriggerQueue> delayedTriggers;
  Needs<RoomEnemyContext> enemies;
  NeedsAll<ICharacterAbilityDisabler> disablers;
  Needs<IGuideLineEvaluator> guide;
  Needs<IGameplayAnalyticsCollector> analytics;
};

}  // namespace Talvero::Ottrel::Gameplay
