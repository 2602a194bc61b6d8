#include "game-commons/Runtime/Towers/towers.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Towers {

void Tower::OnCreated() { blocks = object->GetAllInChildren<IBlock>(); }

std::vector<const TowerMetadata*> TowerCollection::GetTowersForType(TowerType type) const {
  std::vector<const TowerMetadata*> fitting;
  for (const TowerMetadata& tower : towers)
    if (tower.Type == type) fitting.push_back(&tower);
  return fitting;
}

REGISTER(Tower)
REGISTER(TowerMetadata)
REGISTER(TowerCollection)
REGISTER(TowerSlotConfiguration)
REGISTER(TowerSlotsConfiguration)

}  // namespace Talvero::Ottrel::Commons::inline Towers
