#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void PlayArea::OnEnabled() {
  gravityOutside = Physics::Gravity();
  Physics::SetGravity({0, -gravity});
}

void PlayArea::OnDisabled() { Physics::SetGravity(gravityOutside); }

REGISTER(PlayArea)

ROOM_CONTEXTS(RoomContext)

}  // namespace Talvero::Ottrel::Gameplay
