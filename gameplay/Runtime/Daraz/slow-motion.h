// For a moment, time runs slower while a hero is about to hit something.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"

namespace Talvero::Ottrel::Gameplay {

struct SlowMotionContext {
  float Rate = 10;  // how much the pace of time may change in a second
  float TargetTimeScale = 0.35f;
  float MaxTime = 2;        // real seconds
  float CheckDistance = 4;  // from the hero to what is in its way
  float ElapsedTime = 0;
};
using SlowMotionQueue = ReferenceContextCollectionBase<SlowMotionContext>;

}  // namespace Talvero::Ottrel::Gameplay
