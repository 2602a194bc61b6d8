#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void DarazShootController::Shoot(Vec2 aim) {
  if (!daraz->LoadedCharacter) return;
  const std::string& hero = daraz->LoadedCharacter->id;
  analytics->TrackShot(hero);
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
  if (!daraz->LoadedCharacter || !checker->IsAimingAllowed() || !enemies->AnyLeft()) return;
  // The aim belongs to the finger that began it, unless its release went to a hero in flight.
  if (aimStartPosition && pointer.id != activeAimPointerId && Input::IsDown(activeAimPointerId)) return;
  aimStartPosition = ToViewport(pointer);
  activeAimPointerId = pointer.id;
}

void AimController::HandleAimDrag(const Pointer& pointer) {
  if (!daraz->LoadedCharacter || !aimStartPosition) return;
  const Vec2 finger = ToViewport(pointer);
  if (finger.x > aimStartPosition->x) {
    if (aim->ActiveAim) analytics->TrackAttempt();
    return HideAim();
  }
  aim->ActiveAim = AimFor(*aimStartPosition, finger);
  hud->RequestedVisibility = false;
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
  const float angle = std::atan2(way.y, way.x) * ToDegrees;
  return power * Rotated(Vec2(1, 0), settings->AngleRemappingCurve(angle));
}

void AimController::HideAim() {
  aim->ActiveAim.reset();
  hud->RequestedVisibility = true;
}

void AimController::HandleAimPointerUp(const Pointer& pointer) {
  if (!daraz->LoadedCharacter || !checker->IsAimingAllowed()) return;
  if (!enemies->AnyLeft()) return aim->ActiveAim.reset();
  const float pressX = aimStartPosition ? aimStartPosition->x : 0;
  aimStartPosition.reset();
  if (!aim->ActiveAim) return;
  if (enemyTurn->Any()) return HideAim();
  const auto guided = guide->TryGetGuidedAim(*aim->ActiveAim);
  if (guided && !guided->isCorrect) {
    analytics->TrackAttempt();
    return HideAim();
  }
  shootController->Shoot(guided ? guided->aim : *aim->ActiveAim);
  analytics->TrackShotPull(pressX <= settings->LeftPullThreshold);
  aim->ActiveAim.reset();
}

void AimController::HandleAimPointerExit() {
  if (!enemies->AnyLeft()) return aim->ActiveAim.reset();
  aimStartPosition.reset();
  if (aim->ActiveAim) analytics->TrackAttempt();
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
  input->PointerExit.Set(*this, [this] {
    if (IsAiming()) this->aimController->HandleAimPointerExit();
  });
}

void InputRouterSystem::Press(const Pointer& pointer) {
  if (guide->IsGuideActive()) return;
  if (delayedTriggers->Any()) {
    for (DelayedSkillTriggerContext& trigger : delayedTriggers->Values())
      trigger.ElapsedTime = std::numeric_limits<float>::max();
    analytics->TrackActivation(true);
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
