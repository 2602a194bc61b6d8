#include "gameplay/Runtime/Enemies/enemy-attacks.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_QUEUE(EnemyKamikazeQueue, 32)

}  // namespace Talvero::Ottrel::Gameplay
