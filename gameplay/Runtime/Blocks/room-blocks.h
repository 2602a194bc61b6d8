// The blocks that stand in the room.
#pragma once

#include "gameplay/Runtime/Blocks/block.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomBlockContext {
  std::vector<Ref<Block>> Blocks;
  int MovingBlocks = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
