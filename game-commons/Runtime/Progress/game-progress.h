// How far the player has come: the world, and the furthest room begun in it.
#pragma once

#include "commons/Runtime/Players/player.h"
#include "game-commons/Runtime/Worlds/world-provider.h"
#include "metagame/Runtime/Commons/Progress/meta-progress.h"

namespace Talvero::Ottrel::Commons::inline Progress {

class GameProgress : public StringIdEntityBase {
 public:
  int CurrentWorldIndex = 0;
  int RoomInWorld = -1;  // -1: none yet
  int CurrentWorldAttempts = 0;
  DESCRIBE(GameProgress, (StringIdEntityBase), CurrentWorldIndex, RoomInWorld, CurrentWorldAttempts)
};
using GameProgressRepository = JsonFileRepository<std::string, GameProgress>;

struct IGameProgressController {
  virtual int GetRoomInWorld() const = 0;  // -1: none begun yet
  virtual int GetCurrentWorldIndex() const = 0;
  virtual void FinishCurrentWorld() = 0;
  // For each room that is loaded in a run that is stored. Rooms of the last world aren't noted.
  virtual void StartRoom(int room) = 0;
};

struct RootProgressBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Progress
