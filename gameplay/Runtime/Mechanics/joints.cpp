#include "gameplay/Runtime/Mechanics/joints.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// A peg: what it holds falls as soon as something hits it.
class DestroyJointCollider : public Component {
 public:
  Ref<Joint> trackedJoint;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(DestroyJointCollider, (Component), trackedJoint)
};

void KillAllJoints(const Body& body) {
  for (const Ref<Joint>& joint : FindAll<Joint>())
    if (joint->connected.TryGet() == &body || joint->object->GetInParents<Body>().TryGet() == &body) Destroy(*joint);
}

void AnchoredJointBreakTracker::OnStart() {
  if (!trackedJoint) Destroy(*this);
}

void AnchoredJointBreakTracker::FixedUpdate() {
  if (trackedJoint && trackedJoint->IsActive()) {
    joined = trackedJoint->object->World().Point(trackedJoint->anchor);
    return;
  }
  MessageBus<JointBreakContext>::SendMessage({Vec3(joined, object->Position().z), breakVfxKey});
  destroyObjectOnBreak ? Destroy(*object) : Destroy(*this);
}

class AnchoredJointBreakListener final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<JointBreakContext>::RegisterListener(
        *this, [this](const JointBreakContext& broken) { vfxPools->Show(broken.BreakVfxKey, broken.Position); });
  }

 private:
  Needs<VfxPoolManager> vfxPools;
};

void DestroyJointCollider::OnContactBegin(const Contact& contact) {
  if (!trackedJoint) return;
  Destroy(*trackedJoint);
  Destroy(*object);
}

REGISTER(AnchoredJointBreakTracker)
REGISTER(DestroyJointCollider)

ROOM_SYSTEMS(AnchoredJointBreakListener)

}  // namespace Talvero::Ottrel::Gameplay
