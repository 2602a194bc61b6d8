#include "gameplay/Runtime/Health/slow-motion.h"

#include "game-commons/layer-constants.h"

namespace Talvero::Ottrel::Gameplay {

void DarazSlowMotionSystem::Update(float deltaTime) {
  if (!requests->Any()) return;
  SlowMotionContext& request = *requests->First();
  request.ElapsedTime += Time::UnscaledDelta();
  if (!inFlight->Any() || request.ElapsedTime >= request.MaxTime) {
    requests->Remove(request);
    return Time::SetScale(1);
  }
  const float target = IsNearSomething(request.CheckRadius) ? request.TargetTimeScale : 1;
  Time::SetScale(MoveTowards(Time::Scale(), target, request.Rate * Time::UnscaledDelta()));
}

bool DarazSlowMotionSystem::IsNearSomething(float radius) const {
  if (radius == 0) return true;
  std::array<Ref<Collider>, 1> any;
  const Vec2 hero = Flat(inFlight->First()->Character->object->Position());
  return !Physics::OverlapCircle(hero, radius, {LayerConstants::SlowMoColliderMask()}, any).empty();
}

}  // namespace Talvero::Ottrel::Gameplay
