// A run moves on from room to room until it ends.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

struct RunEnding {
  bool Win = false;
  bool DueToRewardedAd = false;  // all that was earned is paid once more
};

// Ends runs, in the scope of the whole game: what a run has earned is paid in the same frame in which it is gone.
class RunCloser final : public virtual Service {
 public:
  void Close(const ActiveRun& run, RunEnding ending);

 private:
  Needs<IActiveRunRepository> runs;
  Needs<PlayerResourceHandler> resources;
  Needs<IGameProgressController> progress;
};

class RunProgressController final : public virtual Service {
 public:
  bool RecordRoomWin(const std::shared_ptr<ActiveRun>& run);  // whether that was the world's last one

 private:
  Needs<IActiveRunRepository> runs;
  Needs<WorldConfiguration> world;
  Needs<RoomContext> room;
};

}  // namespace Talvero::Ottrel::Gameplay
