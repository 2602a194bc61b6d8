#include "gameplay/Runtime/Daraz/slow-motion.h"

#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class DarazSlowMotionSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;
  void Dispose() override { time.Set(1); }

 private:
  bool IsNearSomething(float radius) const;

  Needs<SlowMotionQueue> requests;
  Needs<InFlightCharacterQueue> inFlight;
  Time::Factor time;
};

void DarazSlowMotionSystem::Update(float deltaTime) {
  if (!requests->Any()) return;
  if (!inFlight->Any()) {
    requests->Clear();
    return time.Set(1);
  }
  for (SlowMotionContext& request : requests->Values()) {
    request.ElapsedTime += Time::UnscaledDelta();
    if (request.ElapsedTime >= request.MaxTime) {
      requests->SafeRemove(request);
      time.Set(1);
    } else {
      const float target = IsNearSomething(request.CheckRadius) ? request.TargetTimeScale : 1;
      time.Set(MoveTowards(time.Get(), target, request.Rate * Time::UnscaledDelta()));
    }
  }
}

bool DarazSlowMotionSystem::IsNearSomething(float radius) const {
  if (radius == 0) return true;
  std::array<Ref<Collider>, 1> first;
  return !Physics::OverlapCircle(Flat(inFlight->First()->Character->object->Position()), radius,
                                 {.layers = LayerConstants::SlowMoColliderMask()}, first)
              .empty();
}

ROOM_SYSTEMS(DarazSlowMotionSystem)
ROOM_QUEUE(SlowMotionQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
