// Balloons: heroes, blocks and projectiles pop them, and what is in them comes out.
#pragma once

#include "commons/names.h"
#include "engine/physics/physics.h"
#include "gameplay/Runtime/Physics/gravity-scales.h"

namespace Talvero::Ottrel::Gameplay {

class Balloon : public Component {
 public:
  bool oneShot = true;
  Ref<SceneObject> childToTurnOff;
  EffectName vfxKey;
  void Pop();
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Balloon, (Component), oneShot, childToTurnOff, vfxKey)

 protected:
  virtual bool IsPoppedBy(const Body& body) const;
  virtual void OnPopped() = 0;

 private:
  bool triggered = false;
};

// Anything that moves pops it.
class BalloonGold : public Balloon {
 public:
  int goldAmount = 1;
  DESCRIBE(BalloonGold, (Balloon), goldAmount)

 protected:
  bool IsPoppedBy(const Body& body) const override { return body.Type() != BodyType::Static; }
  void OnPopped() override;
};

// Everything around it floats for a while, and longer when it floats already.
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
    int serial;     // of what it does to its gravity
    float seconds;  // left
    Ref<SceneObject> effect;
  };
  static Floating* Find(const Ref<Body>& body);  // made by any balloon; nullptr: it doesn't float
  void Land(const Floating& each);
  std::vector<Floating> floating;
  std::shared_ptr<GravityScaleContexts> gravity;  // of the room, once it has popped
};

}  // namespace Talvero::Ottrel::Gameplay
