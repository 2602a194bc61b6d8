// Others are blown up like balloons: at once, or by something that flies to them first.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/scene/scene.h"

namespace Talvero::Ottrel::Gameplay {

// Flies straight to its target, wherever that goes.
struct BasicProjectileContext {
  Ref<SceneObject> Projectile, Target;
  float Speed = 0;
  float ZPosition = 0;
  float HitForce = 0;  // how fast the target spins then, in degrees a second
  std::function<void()> ReachedCallback;
};
using BasicProjectiles = ReferenceContextCollectionBase<BasicProjectileContext>;

}  // namespace Talvero::Ottrel::Gameplay
