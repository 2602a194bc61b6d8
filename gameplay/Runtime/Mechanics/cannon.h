// Cannons that stand in a room: one swallows what touches it and fires it along its barrel a moment later.
#pragma once

#include "commons/names.h"
#include "gameplay/Runtime/Mechanics/held-bodies.h"

namespace Talvero::Ottrel::Gameplay {

class Cannon : public Component {
 public:
  Ref<SceneObject> launchTransform;       // where bodies leave, along its y axis
  Ref<Collider> triggerCollider;          // what gets in there is caught
  float LaunchForce = 10;                 // metres a second
  int FireCount = -1;                     // shots it has; 0 or less: it never stops
  float FireCooldown = 1, FireDelay = 3;  // seconds
  Ref<Animator> animator;
  EffectName vfxKey;  // follows what it has fired
  float vfxDuration = 0;

  void OnLoaded();
  void OnFired();
  void FixedUpdate() override;
  DESCRIBE(Cannon, (Component), launchTransform, triggerCollider, LaunchForce, FireCount, FireCooldown, FireDelay,
           animator, vfxKey, vfxDuration)

 private:
  float cooldown = 0;
  int fired = 0;
};

struct ActiveCannonContext {
  Ref<Gameplay::Cannon> Cannon;
  Ref<Engine::Body> Body;
  float TimeToFire = 0;  // seconds
};
using ActiveCannonQueue = HeldBodies<ActiveCannonContext>;

}  // namespace Talvero::Ottrel::Gameplay
