#include "game-commons/Runtime/Towers/towers.h"

#include "engine/data/describe.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Commons::inline Towers {

void Tower::OnCreated() { blocks = object->GetAllInChildren<IBlock>(); }

void Tower::ToggleRenderers(bool enable) {
  for (const Ref<Renderer>& part : object->GetAllInChildren<Renderer>()) part->SetEnabled(enable);
}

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
