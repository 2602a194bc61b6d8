#include "game-commons/Runtime/Blocks/block-settings.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Blocks {

REGISTER(DensitySettings)
REGISTER(MaterialDensitySettings)
REGISTER(MaterialPhysicsSettings)
REGISTER(MaterialVisualSettings)
REGISTER(BlockMeshReplacement)
REGISTER(ExplosionFuseSettings)
REGISTER(ExplosiveBlockSettings)
REGISTER(FireworkBlockParameters)
REGISTER(BlockSkillAttractionSettings)
REGISTER(HollowBlockSettings)
REGISTER(FireworkBlockReplacements)
REGISTER(BlockMaterialMultipliers)
REGISTER(BlockSettings)

}  // namespace Talvero::Ottrel::Commons::inline Blocks
