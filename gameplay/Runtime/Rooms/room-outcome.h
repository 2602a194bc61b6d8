// How a room ends: won when all enemies are beaten or have had their turn, lost when the launcher has no health left.
#pragma once

#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

enum class RoomResult { Win, Lose };

struct RoomFinished {    // news of one that is won
  const ActiveRun& Run;  // with what the room has brought, and still in it
};

struct RoomCompletionContext {
  std::optional<RoomResult> Result;  // none while the room is undecided
  float LossDelay = 1;               // seconds without health before the room is lost
};

// What only a boss room has: small ones that come out of the beaten boss, and what the slots give that they reach.
struct BossRoomContext {
  bool HaveSpawnedBosslets = false;
  std::vector<Ref<SceneObject>> ActiveBosslets;
  std::vector<PlinkoReward> SlotRewards;
};

// Whether the room ends after so many throws.
bool UsesAttempts(const RoomContext& room, const GameplaySettings& settings);

// Whether a room was won without a scratch and with throws to spare: that is worth more.
bool IsStrike(const RoomContext& room, const GameplaySettings& settings, const RoomStats& stats);

// Stores the run as soon as a room is won, as if it had been left already: with the next room to come and the new
// skills still to be picked. A player who closes the game before that goes on from there. An event's run is never
// stored: what it has won is the player's at its last hit.
struct IWonRoomKeeper {
  virtual void KeepWonRoom() = 0;  // again when more has come
};

// Acts when a won room is left, before its result is recorded.
struct IRoomWinHandler {
  virtual void HandleRoomWin() = 0;
};

// Acts at once when a room is lost, before the run ends.
struct IRoomLoseHandler {
  virtual void HandleRoomLoss() = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
