#include "gameplay/Runtime/Daraz/aiming.h"

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Enemies/enemy-turn.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

class DarazShootController final : public virtual Service, public IDarazShootController {
 public:
  void Shoot(Vec2 aim) override;

 private:
  Needs<DarazContext> daraz;
  Needs<DarazShootQueue> shots;
  Needs<DarazGameplaySettings> settings;
  Needs<RoomStats> stats;
  Needs<News> news;
};

class AimChecker final : public virtual Service {
 public:
  bool IsAimingAllowed() const;

 private:
  Needs<RoomContext> room;
  Needs<RoomStats> stats;
};

// The player presses anywhere, drags back and lets go; the throw goes the other way. When the pull begins before the
// next hero is there, it aims him as soon as he comes.
class AimController final : public virtual Service {
 public:
  void HandleAimPointerDown(const Pointer& pointer);
  void HandleAimDrag(const Pointer& pointer);
  void HandleAimPointerUp(const Pointer& pointer);
  void HandleAimPointerExit(const Pointer& pointer);
  void Update();

 private:
  Vec2 ToViewport(const Pointer& pointer) const;
  bool Aims(const Pointer& pointer) const { return aimStartPosition && pointer.id == activeAimPointerId; }
  bool IsPull(Vec2 press, Vec2 finger) const;
  Vec2 AimFor(Vec2 press, Vec2 finger) const;
  void HideAim();  // nothing will be thrown

  Needs<ActiveAimContext> aim;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<AimChecker> checker;
  Needs<IDarazShootController> shootController;
  Needs<RoomEnemyContext> enemies;
  Needs<EnemyTurnQueue> enemyTurn;
  Needs<HudVisibilityContext> hud;
  Needs<IGuideLineEvaluator> guide;
  Needs<News> news;
  NeedsRef<RenderingStack> rendering;

  std::optional<Vec2> aimStartPosition;  // in the view, 0..1
  int activeAimPointerId = 0;
  std::optional<Pointer> earlyPull;  // begun while no hero is on the launcher
};

class InputRouterSystem final : public GameplaySystemBase {
 public:
  explicit InputRouterSystem(Ref<InputHandler> input);
  void Update(float deltaTime) override { aimController->Update(); }

 private:
  void Press(const Pointer& pointer);
  bool IsAiming() const { return !inFlight->Any() && !delayedTriggers->Any(); }

  Needs<AimController> aimController;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DelayedAbilityTriggerQueue> delayedTriggers;
  Needs<RoomEnemyContext> enemies;
  NeedsAll<ICharacterAbilityDisabler> disablers;
  Needs<IGuideLineEvaluator> guide;
  Needs<News> news;
};

void DarazShootController::Shoot(Vec2 aim) {
  if (!daraz->LoadedCharacter) return;
  const std::string& hero = daraz->LoadedCharacter->id;
  news->Tell(HeroThrown{hero});
  shots->Create({.ShootVector = aim,
                 .Flags = DarazShootFlags::ThrownByPlayer,
                 .ShootFeedback = settings->ShootFeedback,
                 .CharacterId = hero});
  ++stats->ShotsFired;
}

bool AimChecker::IsAimingAllowed() const {
  return room->Type == RoomType::BossRoom || room->Type == RoomType::RewardRoom ||
         stats->ShotsFired < room->NumberOfAttempts;
}

// --- aiming

Vec2 AimController::ToViewport(const Pointer& pointer) const {
  const Camera& camera = *rendering->GameCamera;
  return camera.WorldToViewport(camera.ScreenToWorld(pointer.position));
}

void AimController::HandleAimPointerDown(const Pointer& pointer) {
  if (!checker->IsAimingAllowed() || !enemies->AnyLeft()) return;
  // The aim belongs to the finger that began it, unless its release went to a hero in flight.
  if (aimStartPosition && pointer.id != activeAimPointerId && Input::IsDown(activeAimPointerId)) return;
  aimStartPosition = ToViewport(pointer);
  activeAimPointerId = pointer.id;
}

void AimController::Update() {
  if (!earlyPull || !daraz->LoadedCharacter) return;
  if (Input::IsDown(earlyPull->id)) HandleAimDrag(*earlyPull);
  earlyPull.reset();
}

void AimController::HandleAimDrag(const Pointer& pointer) {
  if (!Aims(pointer)) return;
  if (!daraz->LoadedCharacter) {
    earlyPull = pointer;
    return;
  }
  const Vec2 finger = ToViewport(pointer);
  if (!IsPull(*aimStartPosition, finger)) {
    if (aim->ActiveAim) news->Tell(AimGivenUp{});
    return HideAim();
  }
  aim->ActiveAim = AimFor(*aimStartPosition, finger);
  hud->RequestedVisibility = false;
}

bool AimController::IsPull(Vec2 press, Vec2 finger) const {
  const Vec2 way = (finger - press) / Vec2(1, rendering->GameCamera->Aspect());  // both in widths of the view
  return way.x <= 0 && glm::length(way) >= settings->ShortestPull;
}

Vec2 AimController::AimFor(Vec2 press, Vec2 finger) const {
  const bool right = press.x > settings->LeftPullThreshold;
  const float longest = right ? settings->MaxPullFactorRight : settings->MaxPullFactorLeft;
  const float vertical = right ? settings->VerticalAimMultiplierRight : settings->VerticalAimMultiplierLeft;
  const float pull = glm::distance(press, finger);
  const float power = settings->PullCurve(Clamp01(pull / longest));
  if (const auto forced = guide->TryGetForcedAim()) return power * *forced;

  const Camera& camera = *rendering->GameCamera;
  const Vec2 end = press + Normalized(finger - press) * std::min(pull, longest);
  const Vec2 way = Normalized(camera.ViewportToWorld(press) - camera.ViewportToWorld(end)) * Vec2(1, vertical);
  const float angle = AngleOf(way);
  return power * Rotated(Vec2(1, 0), settings->AngleRemappingCurve(angle));
}

void AimController::HideAim() {
  aim->ActiveAim.reset();
  hud->RequestedVisibility = true;
}

void AimController::HandleAimPointerUp(const Pointer& pointer) {
  if (!daraz->LoadedCharacter || !checker->IsAimingAllowed()) return;
  if (!enemies->AnyLeft()) return aim->ActiveAim.reset();
  if (!Aims(pointer)) return;
  const float pressX = aimStartPosition->x;
  aimStartPosition.reset();
  if (!aim->ActiveAim) return;
  if (enemyTurn->Any()) return HideAim();
  const auto guided = guide->TryGetGuidedAim(*aim->ActiveAim);
  if (guided && !guided->isCorrect) {
    news->Tell(AimGivenUp{});
    return HideAim();
  }
  shootController->Shoot(guided ? guided->aim : *aim->ActiveAim);
  news->Tell(ThrowPulled{pressX <= settings->LeftPullThreshold});
  aim->ActiveAim.reset();
}

void AimController::HandleAimPointerExit(const Pointer& pointer) {
  if (!enemies->AnyLeft()) return aim->ActiveAim.reset();
  if (!Aims(pointer)) return;
  aimStartPosition.reset();
  if (aim->ActiveAim) news->Tell(AimGivenUp{});
  HideAim();
}

// --- routing

InputRouterSystem::InputRouterSystem(Ref<InputHandler> input) {
  input->PointerDown.Set(*this, [this](const Pointer& pointer) { Press(pointer); });
  input->Drag.Set(*this, [this](const Pointer& pointer) {
    if (IsAiming()) this->aimController->HandleAimDrag(pointer);
  });
  input->PointerUp.Set(*this, [this](const Pointer& pointer) {
    if (IsAiming()) this->aimController->HandleAimPointerUp(pointer);
  });
  input->PointerExit.Set(*this, [this](const Pointer& pointer) {
    if (IsAiming()) this->aimController->HandleAimPointerExit(pointer);
  });
}

void InputRouterSystem::Press(const Pointer& pointer) {
  if (guide->IsGuideActive()) return;
  if (delayedTriggers->Any()) {
    delayedTriggers->FireNow();
    news->Tell(AbilityFired{.ByTap = true});
  }
  if (!enemies->AnyLeft()) return;
  if (!inFlight->Any()) return aimController->HandleAimPointerDown(pointer);
  for (InFlightCharacterContext& flight : inFlight->Values())
    if (!IsAbilityDisabled(disablers, *flight.Character)) flight.SkillActivated = true;
}

REGISTER(InputHandler)

ROOM_SYSTEMS(InputRouterSystem)
ROOM_SERVICES(AimController, AimChecker, DarazShootController)

}  // namespace Talvero::Ottrel::Gameplay
