// A run moves on from room to room until it ends, and what it has earned becomes the player's.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

// Ends runs, in the scope of the whole game. Paying takes several steps, each stored by itself; so the run first notes
// that it is over. When the game is killed in between, its next start goes on there, and nothing is paid twice.
class RunCloser final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;  // goes on with what was interrupted
  void Close(const std::shared_ptr<ActiveRun>& run, RunEnding ending);

 private:
  void Finish(const ActiveRun& run);

  Needs<IActiveRunRepository> runs;
  Needs<IPlayerResourceHandler> resources;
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

class RunRewardHandler final : public virtual Service {
 public:
  void PrepareRunRewards(bool win);  // adds what the end of the run brings; once
  void GiveRunRewards(bool win, bool dueToRewardedAd);

 private:
  Needs<ActiveRun> run;
  Needs<ResourceAccumulator> accumulator;
  Needs<RunCloser> closer;
  NeedsAll<IRunTypeRewardHandler> handlers;
  NeedsAll<IRunRewardsListener> listeners;
  bool prepared = false;
};

}  // namespace Talvero::Ottrel::Gameplay
