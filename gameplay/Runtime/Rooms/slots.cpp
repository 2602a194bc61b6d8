#include "gameplay/Runtime/Rooms/slots.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Gameplay {

const TowerSlotConfiguration& TowerSlot::SelectedConfiguration() const {
  const auto* found = FindBy(&TowerSlotConfiguration::Type, towerType, slotsConfiguration->towerSlots);
  if (!found) throw std::out_of_range("Nothing tells how large a tower may be: " + NameOf(towerType));
  return *found;
}

float EnemySlot::GetEnemySize(EnemyType type) {
  static constexpr std::array<float, 5> sizes = {0.5f, 1, 1.5f, 4, 2};  // in the order of the types
  return sizes[static_cast<size_t>(type)];
}

REGISTER(TowerSlot)
REGISTER(EnemySlot)
REGISTER(PickupSlot)

}  // namespace Talvero::Ottrel::Gameplay
