// How modifiers come into a room. Most hold until its end; some do one thing and are gone.
#pragma once

#include "engine/task.h"
#include "game-commons/Runtime/Modifiers/modifier.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

struct IModifierConsumer {
  virtual void ConsumeModifier(std::shared_ptr<const IModifier> modifier) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
