// Cannons that stand in a room: one swallows what touches it and fires it along its barrel a moment later.
#pragma once

#include "engine/animation.h"
#include "gameplay/Runtime/Mechanics/held-bodies.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"

namespace Talvero::Ottrel::Gameplay {

class Launcher : public Component {
 public:
  Ref<SceneObject> launchTransform;       // where bodies leave, along its y axis
  Ref<Collider> triggerCollider;          // what gets in there is caught
  float launchForce = 10;                 // metres a second
  int fireCount = 0;                      // shots it has; 0: it never stops
  float fireCooldown = 1, fireDelay = 3;  // seconds
  Ref<Animator> animator;
  std::string vfxKey;  // follows what it has fired
  float vfxDuration = 0;

  void OnLoaded();
  void OnFired();
  void FixedUpdate() override;
  DESCRIBE(Launcher, (Component), launchTransform, triggerCollider, launchForce, fireCount, fireCooldown, fireDelay,
           animator, vfxKey, vfxDuration)

 private:
  float cooldown = 0;
  int fired = 0;
};

// A launcher has got hold of something; nothing has happened to it yet.
struct LauncherCollisionContext {
  Ref<Gameplay::Launcher> Launcher;
  Ref<Engine::Body> Body;
};

struct ActiveLauncherContext {
  Ref<Gameplay::Launcher> Launcher;
  Ref<Engine::Body> Body;
  float TimeToFire = 0;  // seconds
};
using ActiveLauncherQueue = HeldBodies<ActiveLauncherContext>;

class LauncherSystem final : public GameplaySystemBase {
 public:
  static constexpr float Timeout = 0.1f;  // seconds after a shot in which no launcher catches the same body
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  struct LauncherTimeout {
    Ref<Body> body;
    float seconds;
  };
  void Hold(const LauncherCollisionContext& caught);
  void Fire(const ActiveLauncherContext& loaded);

  Needs<ActiveLauncherQueue> held;
  Needs<TrackedVfxQueue> trackedVfx;
  std::vector<LauncherTimeout> timeouts;
};

}  // namespace Talvero::Ottrel::Gameplay
