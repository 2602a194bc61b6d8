// Lets the pieces of a room, which know no services, show effects.
#pragma once

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/math.h"
#include "engine/ref.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

struct MechanicVfxContext {
  std::string_view VfxKey;
  Vec3 Position{0};
};

inline void ShowVfx(std::string_view vfxKey, Vec3 position) {  // empty: nothing
  if (!vfxKey.empty()) MessageBus<MechanicVfxContext>::SendMessage({vfxKey, position});
}

}  // namespace Talvero::Ottrel::Gameplay
