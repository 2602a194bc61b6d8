// What was broken and beaten in the room is worth points.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "game-commons/Runtime/Blocks/block-material.h"

namespace Talvero::Ottrel::Gameplay {

struct ObjectScored {  // news
  int64_t Score = 0;
  std::optional<BlockMaterial> Block;  // it was one
  bool IsEnemy = false;
};

struct RoomScoreContext {
  int RecommendedAttackPower = 0;  // of the whole run
  int64_t CollectedScore = 0, CollectedXpScore = 0;
  bool CanGenerateScore = true;     // until it is added up
  float BossProgressCollected = 0;  // a part of what the boss room asks for
};

}  // namespace Talvero::Ottrel::Gameplay
