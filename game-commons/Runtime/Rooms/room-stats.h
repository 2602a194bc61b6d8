#pragma once

#include <map>
#include <string>

#include "game-commons/Runtime/Blocks/block-material.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"

namespace Talvero::Ottrel::Commons::inline Rooms {

// What has happened in the room being played.
struct RoomStats {
  int RoomNumber = 0;  // from 1
  int EnemyCount = 0, EnemiesKilled = 0, TotalBlocksAtStart = 0, ShotsFired = 0;
  std::map<BlockMaterial, int> BlocksDestroyed;
  std::map<EnemyType, int> EnemyHitCount;  // on the launcher
  float TotalDamage = 0;
  int64_t CollectedXp = 0, CollectedScore = 0;

  std::string ToString() const;
};

}  // namespace Talvero::Ottrel::Commons::inline Rooms
