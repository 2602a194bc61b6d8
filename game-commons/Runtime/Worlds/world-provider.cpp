#include "game-commons/Runtime/Worlds/world-provider.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

const WorldConfigurationReference& WorldProvider::GetWorld(int index) const {
  for (const WorldOverrides& world : overrides->worldOverrides) {
    if (world.WorldIndex != index) continue;
    for (auto candidate = world.Overrides.rbegin(); candidate != world.Overrides.rend(); ++candidate)
      if (features->HasSeenFtue(candidate->RequiredFlag)) return candidate->Override;
    break;
  }
  return worlds->worlds.at(index);
}

REGISTER(WorldCollection)
REGISTER(WorldOverride)
REGISTER(WorldOverrides)
REGISTER(WorldOverrideCollection)

}  // namespace Talvero::Ottrel::Commons::inline Worlds
