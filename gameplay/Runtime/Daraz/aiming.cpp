#include "gameplay/Runtime/Daraz/aiming.h"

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

AimController::AimController(std::shared_ptr<ActiveAimContext> aim, std::shared_ptr<DarazContext> daraz,
                             std::shared_ptr<DarazGameplaySettings> settings, std::shared_ptr<IAimChecker> checker,
                             std::shared_ptr<IDarazShootController> shootController,
                             std::shared_ptr<RoomEnemyContext> enemies, std::shared_ptr<EnemyTurnQueue> enemyTurn,
                             std::shared_ptr<HudVisibilityContext> hud, std::shared_ptr<IGuideLineEvaluator> guide,
                             std::shared_ptr<IGameplayAnalyticsCollector> analytics, Ref<RenderingStack> rendering)
    : aim(std::move(aim)),
      daraz(std::move(daraz)),
      settings(std::move(settings)),
      checker(std::move(checker)),
      shootController(std::move(shootController)),
      enemies(std::move(enemies)),
      enemyTurn(std::move(enemyTurn)),
      hud(std::move(hud)),
      guide(std::move(guide)),
      analytics(std::move(analytics)),
      rendering(rendering) {}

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

InputRoutingSystem::InputRoutingSystem(Ref<InputHandler> input, std::shared_ptr<IAimController> aimController,
                                       std::shared_ptr<InFlightCharacterQueue> inFlight,
                                       std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers,
                                       std::shared_ptr<RoomEnemyContext> enemies,
                                       std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers,
                                       std::shared_ptr<IGuideLineEvaluator> guide,
                                       std::shared_ptr<IGameplayAnalyticsCollector> analytics)
    : aimController(std::move(aimController)),
      inFlight(std::move(inFlight)),
      delayedTriggers(std::move(delayedTriggers)),
      enemies(std::move(enemies)),
      disablers(std::move(disablers)),
      guide(std::move(guide)),
      analytics(std::move(analytics)) {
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

void InputRoutingSystem::Press(const Pointer& pointer) {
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

}  // namespace Talvero::Ottrel::Gameplay
