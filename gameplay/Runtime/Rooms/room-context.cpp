#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(PlayArea)
REGISTER(RenderingStack)

}  // namespace Talvero::Ottrel::Gameplay
