// The towers of a room, and the places that are taken.
#pragma once

#include "gameplay/Runtime/Rooms/slots.h"

namespace Talvero::Ottrel::Gameplay {

struct TowerContext {
  Ref<Commons::Tower> Tower;
  Ref<TowerSlot> Slot;
};

struct RoomTowerContext {
  std::vector<TowerContext> Towers;
  std::vector<Ref<TowerSlot>> OccupiedSlots;  // by a tower, or by what stands there in its place

  bool IsOccupied(const Ref<TowerSlot>& slot) const {
    return std::find(OccupiedSlots.begin(), OccupiedSlots.end(), slot) != OccupiedSlots.end();
  }
};

}  // namespace Talvero::Ottrel::Gameplay
