#include "gameplay/Runtime/Towers/room-towers.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_CONTEXTS(RoomTowerContext)

}  // namespace Talvero::Ottrel::Gameplay
