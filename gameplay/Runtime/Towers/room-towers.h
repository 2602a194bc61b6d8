// The towers of a room, how they are put up, and the places that are taken.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Gameplay/gameplay-tasks.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "gameplay/Runtime/Rooms/slots.h"

namespace Talvero::Ottrel::Gameplay {

struct TowerContext {
  Ref<Commons::Tower> Tower;
  Ref<TowerSlot> Slot;
};

struct RoomTowerContext {
  std::vector<TowerContext> Towers;
  std::vector<Ref<TowerSlot>> OccupiedSlots;  // by a tower, or by what stands there in its place

  bool IsOccupied(const Ref<TowerSlot>& slot) const { return IsIn(slot, OccupiedSlots); }
  std::vector<Ref<TowerSlot>> FreeSlots() const;  // from left to right
};

class TowerBuildingConfiguration : public Settings {
 public:
  float buildTimePerTower = 1;  // seconds
  DESCRIBE(TowerBuildingConfiguration, (), buildTimePerTower)
};

// Shows towers piece after piece, from below. Nothing falls before all of it is there, and nothing can be hurt yet.
class TowerBuilder final : public virtual Service {
 public:
  GameplayTaskPtr Build(Tower& tower);  // hidden until the task runs

 private:
  friend class TowerBuildingTask;
  Needs<TowerBuildingConfiguration> configuration;
  Needs<BlockSettings> blockSettings;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

}  // namespace Talvero::Ottrel::Gameplay
