#include "gameplay/Runtime/Rooms/room-start.h"

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel::Gameplay {

class RoomStatsRecordingSystem final : public GameplaySystemBase {
 public:
  void OnDisplayed() override {
    stats->EnemyCount = static_cast<int>(enemies->Enemies.size());
    stats->TotalBlocksAtStart = static_cast<int>(blocks->Blocks.size());
  }
  void OnGameplayStarted() override { news->Tell(RoomStarted{*run}); }

 private:
  Needs<News> news;
  Needs<ActiveRun> run;
  Needs<RoomStats> stats;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomBlockContext> blocks;
};

class RoomStartedNotificationSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnGameplayStart() override {
    for (const auto& listener : listeners)
      Log::Guarded("a listener to the room's start", [&] { listener->OnGameplayEvent(GameplayEvent::RoomStart, ""); });
    stats->RoomNumber = run->CurrentRoomIndex + 1;
    if (!features->HasSeenFtue("gameplay_ftue_completed")) reports->SendStep(FtueDispatchReason::LevelStarted);
    return nullptr;
  }

 private:
  NeedsAll<IGameplayEventListener> listeners;
  Needs<RoomStats> stats;
  Needs<ActiveRun> run;
  Needs<FeatureAccessTracker> features;
  Needs<IFtueAnalyticsHandler> reports;
};

class RoomStartModifiersSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override {
    for (const auto& applier : appliers) applier->Apply();
  }

 private:
  NeedsAll<IRoomStartModifierApplier> appliers;
};

ROOM_SYSTEMS(RoomStatsRecordingSystem, RoomStartedNotificationSystem, RoomStartModifiersSystem)

}  // namespace Talvero::Ottrel::Gameplay
