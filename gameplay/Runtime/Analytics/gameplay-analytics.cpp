#include "gameplay/Runtime/Analytics/gameplay-analytics.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Nobody listens yet.
class SilentGameplayAnalytics final : public virtual Service,
                                      public IGameplayAnalyticsCollector,
                                      public IGameplayAnalyticsService {};

// Acts after all others, so that it tells of a room as it is.
class GameplayAnalyticsSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override { analytics->SendRoomStarted(); }

 private:
  Needs<IGameplayAnalyticsService> analytics;
};

ROOM_SYSTEMS(GameplayAnalyticsSystem)
ROOM_SERVICES(SilentGameplayAnalytics)

}  // namespace Talvero::Ottrel::Gameplay
