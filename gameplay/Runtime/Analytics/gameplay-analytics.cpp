#include "gameplay/Runtime/Analytics/gameplay-analytics.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Nobody listens yet.
class SilentGameplayAnalytics final : public virtual Service,
                                      public IGameplayAnalyticsCollector,
                                      public IGameplayAnalyticsService {};

ROOM_SERVICES(SilentGameplayAnalytics)

}  // namespace Talvero::Ottrel::Gameplay
