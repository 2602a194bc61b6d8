// What happens when something in the room is destroyed, and blocks that do more than break.
#pragma once

#include "commons/talvero.h"
#include "game-commons/Runtime/Blocks/block-material.h"

namespace Talvero::Ottrel::Gameplay {

struct BlockDestroyed {  // news
  BlockMaterial Material;
};

}  // namespace Talvero::Ottrel::Gameplay
