// What hangs in a room: how bodies are cut free, and how others notice.
#pragma once

#include "commons/Runtime/Vfx/vfx.h"
#include "engine/physics.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

// Destroys every joint that holds a body, whichever side it belongs to.
void KillAllJoints(const Body& body);

// Shows where a joint gave way.
class AnchoredJointBreakTracker : public Component {
 public:
  Ref<Joint> trackedJoint;
  std::string breakVfxKey;
  bool destroyObjectOnBreak = true;

  void OnStart() override;
  void FixedUpdate() override;
  DESCRIBE(AnchoredJointBreakTracker, (Component), trackedJoint, breakVfxKey, destroyObjectOnBreak)

 private:
  Vec2 joined{0};  // where it last was
};

// A peg: what it holds falls as soon as something hits it.
class DestroyJointCollider : public Component {
 public:
  Ref<Joint> trackedJoint;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(DestroyJointCollider, (Component), trackedJoint)
};

}  // namespace Talvero::Ottrel::Gameplay
