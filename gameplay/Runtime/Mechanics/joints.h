// What hangs in a room: how bodies are cut free, and how others notice.
#pragma once

#include "commons/names.h"
#include "engine/data/assets.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

// Destroys every joint that holds a body, whichever side it belongs to.
void KillAllJoints(const Body& body);

// Tells that a joint has given way.
struct JointBreakContext {
  Vec3 Position{0};
  EffectName BreakVfxKey;  // shown there
};

// On what a joint holds: tells when the joint has given way, and ends with it.
class AnchoredJointBreakTracker : public Component {
 public:
  Ref<Joint> trackedJoint;
  EffectName breakVfxKey;
  bool destroyObjectOnBreak = true;

  void OnStart() override;
  void FixedUpdate() override;
  DESCRIBE(AnchoredJointBreakTracker, (Component), trackedJoint, breakVfxKey, destroyObjectOnBreak)

 private:
  Vec2 joined{0};  // where it last was
};

}  // namespace Talvero::Ottrel::Gameplay
