// Puts enemies into a room: into the slots of its towers, one tower after the other, and those on the ground.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-tasks.h"
#include "engine/container.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomTowerContext;

struct IEnemySpawner {
  virtual GameplayTaskPtr SpawnEnemies(const RoomTowerContext& towers) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
