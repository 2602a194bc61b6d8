// How a room ends: won when all enemies are beaten or have had their turn, lost when the launcher has no health left.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

enum class RoomResult { Win, Lose };

struct RoomFinished {    // news of one that is won
  const ActiveRun& Run;  // with what the room has brought, and still in it
};

struct RoomCompletionContext {
  std::optional<RoomResult> Result;  // none while the room is undecided
  float LossDelay = 0.6f;            // seconds without health before the room is lost
};

// What only a boss room has: small ones that come out of the beaten boss, and what the slots give that they reach.
struct BossRoomContext {
  bool HaveSpawnedBosslets = false;
  std::vector<Ref<SceneObject>> ActiveBosslets;
  std::vector<PlinkoReward> SlotRewards;
};

// Whether the room ends after so many throws.
bool UsesAttempts(const RoomContext& room, const GameplaySettings& settings);

// Acts at once when a room is lost, before the run ends.
struct IRoomLoseHandler {
  virtual void HandleRoomLoss() = 0;
};

class ReviveDeals;

// The player may buy another life before the room is lost.
class ReviveOffer final : public virtual Service {
 public:
  bool IsOpen() const { return open; }
  bool HoldsLoss();  // opens it when the player may have one; true until the player has decided
  void Close() { open = decided = false; }
  void CloseIfDecided() {  // something else has healed the launcher; what was bought is kept
    if (decided) Close();
  }

 private:
  Task<> Ask();

  Needs<ActiveRun> run;
  Needs<ReviveDeals> deals;
  Needs<UiFactory> ui;
  Needs<IMusicManager> music;
  bool open = false, decided = false;
};

}  // namespace Talvero::Ottrel::Gameplay
