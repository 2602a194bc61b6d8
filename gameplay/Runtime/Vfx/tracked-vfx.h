// Visual effects that follow something for a while.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"

namespace Talvero::Ottrel::Gameplay {

struct TrackedVfx {
  std::string VfxKey;
  Ref<SceneObject> TrackedObject;
  float Lifetime = 0;  // seconds
  bool Initialized = false;
  Ref<PoolableVfx> VfxInstance = {};
};
using TrackedVfxQueue = ReferenceContextCollectionBase<TrackedVfx>;

}  // namespace Talvero::Ottrel::Gameplay
