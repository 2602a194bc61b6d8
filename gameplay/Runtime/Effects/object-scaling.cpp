/*
 * Moves scene objects from one scale to another, a step in each late update, and drops an entry
 * once its time is up or its object is gone.
 */
#include "gameplay/Runtime/Effects/object-scaling.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class SceneObjectScalingSystem final : public GameplaySystemBase {
 public:
  void LateUpdate(float deltaTime) override;

 private:
  Needs<SceneObjectScaling> scaling;
};

void SceneObjectScalingSystem::LateUpdate(float deltaTime) {
  for (SceneObjectScaleContext& change : scaling->Values()) {
    // A Duration of zero ends here on the first pass, before the division below.
    if (!change.SceneObject || change.ElapsedTime >= change.Duration) {
      if (change.SceneObject) change.SceneObject->SetLocalScale(change.TargetScale);
      scaling->SafeRemove(change);
      continue;
    }
    // The curve gives the share still to go: from 1 to 2, a value of 0.25 gives 2 + (1 - 2) * 0.25
    // = 1.75.
    const float left = change.AnimationCurve(change.ElapsedTime / change.Duration);
    change.SceneObject->SetLocalScale(change.TargetScale + (change.StartingScale - change.TargetScale) * left);
    change.ElapsedTime += deltaTime;
  }
}

ROOM_SYSTEMS(SceneObjectScalingSystem)
ROOM_QUEUE(SceneObjectScaling, 2)

}  // namespace Talvero::Ottrel::Gameplay
