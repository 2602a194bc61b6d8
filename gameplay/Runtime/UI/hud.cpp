#include "gameplay/Runtime/UI/hud.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_CONTEXTS(HudVisibilityContext)

}  // namespace Talvero::Ottrel::Gameplay
