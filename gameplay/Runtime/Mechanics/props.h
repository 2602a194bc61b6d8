// Small things that make a room livelier.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "engine/physics.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

// Swings a little as the room begins.
class PropSwayOnStart : public Component {
 public:
  float minSwayForce = 1, maxSwayForce = 2;
  Vec2 minSwayDirection{-1, 0}, maxSwayDirection{1, 0};
  void OnStart() override;
  DESCRIBE(PropSwayOnStart, (Component), minSwayForce, maxSwayForce, minSwayDirection, maxSwayDirection)
};

// Heroes, blocks and projectiles pop it. What is in it, comes out.
class Balloon : public Component {
 public:
  bool oneShot = true;
  Ref<SceneObject> childToTurnOff;
  std::string vfxKey;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Balloon, (Component), oneShot, childToTurnOff, vfxKey)

 protected:
  virtual void OnPopped() = 0;

 private:
  bool triggered = false;
};

class BalloonGold : public Balloon {
 public:
  ResourceAmount gold;
  DESCRIBE(BalloonGold, (Balloon), gold)

 protected:
  void OnPopped() override;
};
// For the run; the player gets it when the run ends.
struct ResourceFoundContext {
  ResourceAmount Found;
};

// Everything around it floats for a while.
class BalloonGravity : public Balloon {
 public:
  float effectRadius = 3, gravityScaleDuringEffect = 0.2f;
  float minDurationSeconds = 1, maxDurationSeconds = 2.5f;
  Ref<SceneObject> attachedEffect;  // a template, on everything that floats
  void Update() override;
  void OnDisabled() override;
  DESCRIBE(BalloonGravity, (Balloon), effectRadius, gravityScaleDuringEffect, minDurationSeconds, maxDurationSeconds,
           attachedEffect)

 protected:
  void OnPopped() override;

 private:
  struct Floating {
    Ref<Body> body;
    float gravityScale;  // before
    float seconds;       // left
    Ref<SceneObject> effect;
    void Land() const;
  };
  static bool Floats(const Ref<Body>& body);  // by any balloon
  std::vector<Floating> floating;
};

class BalloonSpawnRandom : public Balloon {
 public:
  std::vector<Ref<SceneObject>> templatesToSpawn;  // one of them, by lot
  DESCRIBE(BalloonSpawnRandom, (Balloon), templatesToSpawn)

 protected:
  void OnPopped() override;
};

enum class HitSource { Characters, Projectiles, Blocks };
BOOST_DESCRIBE_ENUM(HitSource, Characters, Projectiles, Blocks)

// A lamp that goes out when it is hit, and on again.
class TurnOffChildOnHit : public Component {
 public:
  Ref<SceneObject> childToTurnOff;
  float minHitVelocity = 0.1f, hitCooldownSeconds = 0.5f;
  std::vector<HitSource> reactTo{HitSource::Characters, HitSource::Projectiles, HitSource::Blocks};
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(TurnOffChildOnHit, (Component), childToTurnOff, minHitVelocity, hitCooldownSeconds, reactTo)

 private:
  float lastToggle = -INFINITY;
};

// Keeps what was found in the room.
class FoundResources final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

 private:
  Needs<ActiveRun> run;
};

}  // namespace Talvero::Ottrel::Gameplay
