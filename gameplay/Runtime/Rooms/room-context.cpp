#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(PlayArea)

}  // namespace Talvero::Ottrel::Gameplay
