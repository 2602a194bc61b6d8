#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(PlayArea)

ROOM_CONTEXTS(RoomContext)

}  // namespace Talvero::Ottrel::Gameplay
