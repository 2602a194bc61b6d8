// For a moment, time runs slower while a hero is about to hit something.
#pragma once

#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"

namespace Talvero::Ottrel::Gameplay {

struct SlowMotionContext {
  float Rate = 10;  // how much the pace of time may change in a second
  float TargetTimeScale = 0.35f;
  float MaxTime = 2;        // real seconds
  float CheckDistance = 4;  // from the hero to what is in its way
  float ElapsedTime = 0;
};
using SlowMotionQueue = ReferenceContextCollectionBase<SlowMotionContext>;

class DarazSlowMotionSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  bool IsAboutToHit(float distance) const;

  Needs<SlowMotionQueue> requests;
  Needs<InFlightCharacterQueue> inFlight;
};

// A skill that players can pick.
class SlowMotionThrowListener final : public GameplayEventListenerBase {
 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override {
    if (modifiers->TryGetModifier<SlowMotionOnShoot>() && !requests->Any()) requests->Create({});
  }

 private:
  Needs<IModifierProvider> modifiers;
  Needs<SlowMotionQueue> requests;
};

}  // namespace Talvero::Ottrel::Gameplay
