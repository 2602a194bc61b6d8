#include "game-commons/Runtime/Worlds/room-mechanics.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

REGISTER(ReplacementMechanicConfiguration)
REGISTER(RoomMechanicConfiguration<ReplacementMechanicConfiguration>)
REGISTER(WorldMechanicConfiguration<ReplacementMechanicConfiguration>)
REGISTER(ReplacementMechanicsConfigurationCollection)
REGISTER(ShieldConfiguration)
REGISTER(RoomMechanicConfiguration<ShieldConfiguration>)
REGISTER(WorldMechanicConfiguration<ShieldConfiguration>)
REGISTER(ShieldConfigurationCollection)

}  // namespace Talvero::Ottrel::Commons::inline Worlds
