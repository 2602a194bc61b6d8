#include "game-commons/Runtime/Towers/towers.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Towers {

void Tower::OnCreated() { blocks = object->GetAllInChildren<IBlock>(); }

REGISTER(Tower)
REGISTER(TowerMetadata)
REGISTER(TowerCollection)
REGISTER(TowerSlotConfiguration)
REGISTER(TowerSlotsConfiguration)

}  // namespace Talvero::Ottrel::Commons::inline Towers
