#include "gameplay/Runtime/Blocks/block-replacement.h"

#include "engine/random.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

GameplayTaskPtr RoomBlockReplacementSystem::OnGameplayStart() {
  const RoomBuildingConfiguration& wanted = room->BuildingConfiguration();
  IRandom& random = rng->GetRng(SeedType::Room);
  const auto draw = [&](IntRange range) { return range.Max > 0 ? random.Next(range.Min, range.Max + 1) : 0; };
  const int explosive = draw(wanted.ExplosiveBlockRange), fireworks = draw(wanted.FireworkBlockRange);
  Replace(explosive, BlockMaterial::Explosive);
  Replace(fireworks, BlockMaterial::Fireworks);
  return nullptr;
}

// One in each tower, and once more around, as long as there are any.
void RoomBlockReplacementSystem::Replace(int count, BlockMaterial material) {
  const std::vector<Ref<Tower>> towers = FindAll<Tower>();
  for (bool replaced = true; replaced && count > 0;) {
    replaced = false;
    for (size_t i = 0; i < towers.size() && count > 0; ++i) {
      if (!ReplaceOneOf(*towers[i], material)) continue;
      replaced = true;
      --count;
    }
  }
}

bool RoomBlockReplacementSystem::ReplaceOneOf(const Tower& tower, BlockMaterial material) {
  std::vector<Ref<Block>> candidates;
  for (const Ref<IBlock>& each : tower.Blocks())
    if (const Ref<Block> block = As<Block>(each);
        block && IsOrdinary(block->blockMaterial) && block->canBeMadeExplosive)
      candidates.push_back(block);
  if (candidates.empty()) {
    Log::Warning("No blocks found in tower {} for replacement with {}", tower.object->name, NameOf(material));
    return false;
  }
  Block& chosen = *candidates[Random::Range(0, static_cast<int>(candidates.size()))];
  swapper->Swap(chosen,
                {.fromMaterial = chosen.blockMaterial, .toMaterial = material, .checkForMeshReplacement = true});
  return true;
}

ROOM_SYSTEMS(RoomBlockReplacementSystem)

}  // namespace Talvero::Ottrel::Gameplay
