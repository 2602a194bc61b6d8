// The pieces that blocks break into: bodies from pools, one pool for each shape of a piece.
#pragma once

#include <map>

#include "gameplay/Runtime/Blocks/block.h"

namespace Talvero::Ottrel::Gameplay {

// The blocks that stand in the room.
struct RoomBlockContext {
  std::vector<Ref<Block>> Blocks;
  int MovingBlocks = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
