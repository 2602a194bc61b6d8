// A run moves on from room to room until it ends.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

struct RunEnding {
  bool Win = false;
  bool DueToRewardedAd = false;  // all that was earned is paid once more
  EarnedResources Paid = {};     // what of it was paid before
};

// Ends runs, in the scope of the whole game: what a run has earned is paid in the same frame in which it is gone. One
// that was won, but not paid when the game ended, is paid at the next start.
class RunCloser final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;
  void Close(const ActiveRun& run, RunEnding ending);
  const ActiveRun* PaidAtStart() const { return paidAtStart.get(); }  // nullptr: none

 private:
  Needs<IActiveRunRepository> runs;
  Needs<PlayerResourceHandler> resources;
  Needs<IGameProgressController> progress;
  Needs<QuestMessageBus> quests;
  std::shared_ptr<const ActiveRun> paidAtStart;
};

class RunProgressController final : public virtual Service {
 public:
  bool IsLastRoom() const;  // of the world
  void RecordRoomWin(const std::shared_ptr<ActiveRun>& run);

 private:
  Needs<IActiveRunRepository> runs;
  Needs<WorldConfiguration> world;
  Needs<RoomContext> room;
  Needs<ActiveRun> run;
};

}  // namespace Talvero::Ottrel::Gameplay
