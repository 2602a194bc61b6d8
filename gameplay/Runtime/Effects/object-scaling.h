// Objects on their way to another size.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/data/curve.h"
#include "engine/scene/scene.h"

namespace Talvero::Ottrel::Gameplay {

struct SceneObjectScaleContext {
  Ref<Engine::SceneObject> SceneObject;
  Vec3 StartingScale{1}, TargetScale{1};
  float Duration = 0, ElapsedTime = 0;  // seconds
  Curve AnimationCurve;                 // from 1, where it starts, to 0, where it ends
};
using SceneObjectScaling = ReferenceContextCollectionBase<SceneObjectScaleContext>;

}  // namespace Talvero::Ottrel::Gameplay
