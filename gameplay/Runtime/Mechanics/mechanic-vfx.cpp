#include "gameplay/Runtime/Mechanics/mechanic-vfx.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_SERVICES(MechanicVfxListener)

}  // namespace Talvero::Ottrel::Gameplay
