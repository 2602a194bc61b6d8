// The blocks that stand in the room.
#pragma once

#include "gameplay/Runtime/Blocks/block.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomBlockContext {
  std::vector<Ref<Block>> Blocks;
  bool AnyMoves = false;
};

}  // namespace Talvero::Ottrel::Gameplay
