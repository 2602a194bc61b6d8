#include "gameplay/Runtime/Ftue/guide-line.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_SERVICES(NoGuideLine)

}  // namespace Talvero::Ottrel::Gameplay
