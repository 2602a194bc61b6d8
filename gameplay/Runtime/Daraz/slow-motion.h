// For a moment, time runs slower while a hero is near something.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"

namespace Talvero::Ottrel::Gameplay {

struct SlowMotionContext {
  float Rate = 1;  // how much the pace of time may change in a second
  float TargetTimeScale = 0.5f;
  float ElapsedTime = 0, MaxTime = 2;  // real seconds
  float CheckRadius = 5;               // around the hero; 0: wherever he is
};
using SlowMotionQueue = ReferenceContextCollectionBase<SlowMotionContext>;

}  // namespace Talvero::Ottrel::Gameplay
