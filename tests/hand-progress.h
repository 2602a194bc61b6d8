// A player in whichever world a test puts him.
#pragma once

#include "game-commons/Runtime/Progress/game-progress.h"

namespace Talvero::Ottrel::Commons {

struct HandProgress final : virtual Service, IGameProgressController {
  int GetRoomInWorld() const override { return 0; }
  int GetCurrentWorldIndex() const override { return world; }
  void FinishCurrentWorld() override { ++world; }
  void StartRoom(int) override {}
  int world = 0;
};

}  // namespace Talvero::Ottrel::Commons
