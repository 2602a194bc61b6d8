// Turns a block into another material.
#pragma once

#include "gameplay/Runtime/Blocks/block.h"

namespace Talvero::Ottrel::Gameplay {

struct BlockSwap {
  BlockMaterial fromMaterial, toMaterial;
  bool changeMass = true, checkForMeshReplacement = false;
  std::string typedEffectVfxKey = {};  // empty: that of the new material
};
struct IBlockMaterialSwapper {
  virtual void Swap(Block& block, const BlockSwap& swap) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
