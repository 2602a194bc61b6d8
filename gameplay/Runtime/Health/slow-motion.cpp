#include "gameplay/Runtime/Health/slow-motion.h"

#include "game-commons/layer-constants.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void DarazSlowMotionSystem::Update(float deltaTime) {
  if (!requests->Any()) return;
  SlowMotionContext& request = *requests->First();
  request.ElapsedTime += Time::UnscaledDelta();
  if (!inFlight->Any() || request.ElapsedTime >= request.MaxTime) {
    requests->Remove(request);
    return Time::SetScale(1);
  }
  const float target = IsAboutToHit(request.CheckDistance) ? request.TargetTimeScale : 1;
  Time::SetScale(MoveTowards(Time::Scale(), target, request.Rate * Time::UnscaledDelta()));
}

bool DarazSlowMotionSystem::IsAboutToHit(float distance) const {
  const Character& hero = *inFlight->First()->Character;
  std::array<Hit, 1> first;
  return !Physics::Cast(*hero.circleCollider, Normalized(hero.characterRigidbody->Velocity()), distance,
                        {LayerConstants::SlowMoColliderMask()}, first)
              .empty();
}

ROOM_SYSTEMS(DarazSlowMotionSystem)
ROOM_SERVICES(SlowMotionThrowListener)
ROOM_QUEUE(SlowMotionQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
