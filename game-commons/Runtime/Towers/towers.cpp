#include "game-commons/Runtime/Towers/towers.h"

#include "engine/describe.h"

namespace Talvero::Ottrel::Commons::inline Towers {

void Tower::OnCreated() { blocks = object->GetAllInChildren<IBlock>(); }

void Tower::ToggleRenderers(bool on) {
  for (const Ref<IBlock>& block : blocks)
    if (block) block->EnableRenderers(on);
}

TowerMetadataCache::TowerMetadataCache() {
  for (const TowerMetadata& tower : this->towerCollection->towers) towers[tower.Type].push_back(&tower);
}

const std::vector<const TowerMetadata*>& TowerMetadataCache::GetTowersForType(TowerType type) const {
  static const std::vector<const TowerMetadata*> none;
  const auto found = towers.find(type);
  return found == towers.end() ? none : found->second;
}

REGISTER(Tower)
REGISTER(TowerMetadata)
REGISTER(TowerCollection)
REGISTER(TowerSlotConfiguration)
REGISTER(TowerSlotsConfiguration)

}  // namespace Talvero::Ottrel::Commons::inline Towers
