#include "game-commons/Runtime/Gameplay/gameplay-settings.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons {

REGISTER(GameplaySettings)
REGISTER(ReviveConfiguration)

}  // namespace Talvero::Ottrel::Commons
