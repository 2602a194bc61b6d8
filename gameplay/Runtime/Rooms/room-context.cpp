#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(PlayArea)

ROOM_CONTEXTS(RoomContext, RoomEnemyContext)
ROOM_QUEUE(EnemyTurnQueue, 4)

}  // namespace Talvero::Ottrel::Gameplay
