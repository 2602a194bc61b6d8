#include "gameplay/Runtime/Analytics/gameplay-analytics.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_SERVICES(SilentGameplayAnalytics)

}  // namespace Talvero::Ottrel::Gameplay
