#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_SERVICES(MechanicConfigurationProvider)

}  // namespace Talvero::Ottrel::Gameplay
