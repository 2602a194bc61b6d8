#include "gameplay/Runtime/Daraz/slow-motion.h"

#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class DarazSlowMotionSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;
  void Dispose() override { time.Set(1); }

 private:
  bool IsAboutToHit(float distance) const;

  Needs<SlowMotionQueue> requests;
  Needs<InFlightCharacterQueue> inFlight;
  Time::Factor time;
};

// A skill that players can pick.
class SlowMotionThrowListener final : public GameplayEventListenerBase {
 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override {
    if (modifiers->TryGetModifier<SlowMotionOnShoot>() && !requests->Any()) requests->Create({});
  }

 private:
  Needs<ModifierCache> modifiers;
  Needs<SlowMotionQueue> requests;
};

void DarazSlowMotionSystem::Update(float deltaTime) {
  if (!requests->Any()) return;
  SlowMotionContext& request = *requests->First();
  request.ElapsedTime += Time::UnscaledDelta();
  if (!inFlight->Any() || request.ElapsedTime >= request.MaxTime) {
    requests->Remove(request);
    return time.Set(1);
  }
  const float target = IsAboutToHit(request.CheckDistance) ? request.TargetTimeScale : 1;
  time.Set(MoveTowards(time.Get(), target, request.Rate * Time::UnscaledDelta()));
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
