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
  DarazShootController(std::shared_ptr<DarazContext> daraz, std::shared_ptr<DarazShootQueue> shots,
                       std::shared_ptr<DarazGameplaySettings> settings, std::shared_ptr<RoomStats> stats,
                       std::shared_ptr<IGameplayAnalyticsCollector> analytics)
      : daraz(std::move(daraz)),
        shots(std::move(shots)),
        settings(std::move(settings)),
        stats(std::move(stats)),
        analytics(std::move(analytics)) {}
  void Shoot(Vec2 aim) override;

 private:
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<DarazShootQueue> shots;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<RoomStats> stats;
  const std::shared_ptr<IGameplayAnalyticsCollector> analytics;
};

struct IAimChecker {
  virtual bool IsAimingAllowed() const = 0;
};
class AimChecker final : public virtual Service, public IAimChecker {
 public:
  AimChecker(std::shared_ptr<RoomContext> room, std::shared_ptr<RoomStats> stats)
      : room(std::move(room)), stats(std::move(stats)) {}
  bool IsAimingAllowed() const override;

 private:
  const std::shared_ptr<RoomContext> room;
  const std::shared_ptr<RoomStats> stats;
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
  AimController(std::shared_ptr<ActiveAimContext> aim, std::shared_ptr<DarazContext> daraz,
                std::shared_ptr<DarazGameplaySettings> settings, std::shared_ptr<IAimChecker> checker,
                std::shared_ptr<IDarazShootController> shootController, std::shared_ptr<RoomEnemyContext> enemies,
                std::shared_ptr<EnemyTurnQueue> enemyTurn, std::shared_ptr<HudVisibilityContext> hud,
                std::shared_ptr<IGuideLineEvaluator> guide, std::shared_ptr<IGameplayAnalyticsCollector> analytics,
                Ref<RenderingStack> rendering);
  void HandleAimPointerDown(const Pointer& pointer) override;
  void HandleAimDrag(const Pointer& pointer) override;
  void HandleAimPointerUp(const Pointer& pointer) override;
  void HandleAimPointerExit() override;

 private:
  Vec2 ToViewport(const Pointer& pointer) const;
  Vec2 AimFor(Vec2 press, Vec2 finger) const;
  void HideAim();  // nothing will be thrown

  const std::shared_ptr<ActiveAimContext> aim;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<IAimChecker> checker;
  const std::shared_ptr<IDarazShootController> shootController;
  const std::shared_ptr<RoomEnemyContext> enemies;
  const std::shared_ptr<EnemyTurnQueue> enemyTurn;
  const std::shared_ptr<HudVisibilityContext> hud;
  const std::shared_ptr<IGuideLineEvaluator> guide;
  const std::shared_ptr<IGameplayAnalyticsCollector> analytics;
  const Ref<RenderingStack> rendering;

  std::optional<Vec2> aimStartPosition;  // in the view, 0..1
  int activeAimPointerId = 0;
};

class InputRoutingSystem final : public GameplaySystemBase {
 public:
  InputRoutingSystem(Ref<InputHandler> input, std::shared_ptr<IAimController> aimController,
                     std::shared_ptr<InFlightCharacterQueue> inFlight,
                     std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers,
                     std::shared_ptr<RoomEnemyContext> enemies,
                     std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers,
                     std::shared_ptr<IGuideLineEvaluator> guide,
                     std::shared_ptr<IGameplayAnalyticsCollector> analytics);

 private:
  void Press(const Pointer& pointer);
  bool IsAiming() const { return !inFlight->Any() && !delayedTriggers->Any(); }

  const std::shared_ptr<IAimController> aimController;
  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers;
  const std::shared_ptr<RoomEnemyContext> enemies;
  const std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers;
  const std::shared_ptr<IGuideLineEvaluator> guide;
  const std::shared_ptr<IGameplayAnalyticsCollector> analytics;
};

}  // namespace Talvero::Ottrel::Gameplay
