#include "game-commons/Runtime/Rooms/room-configuration.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Rooms {

template <class T>
static const T& Usual() {
  static const T usual;
  return usual;
}

const RoomBuildingConfiguration& IRoomConfiguration::BuildingConfiguration() const {
  return Usual<RoomBuildingConfiguration>();
}
const StatModifiers& IRoomConfiguration::StatModifiers() const { return Usual<Commons::StatModifiers>(); }
const RoomScoreConfiguration& IRoomConfiguration::ScoreConfiguration() const { return Usual<RoomScoreConfiguration>(); }
const RoomDamageConfiguration& IRoomConfiguration::DamageConfiguration() const {
  return Usual<RoomDamageConfiguration>();
}

const PlinkoReward& BossRoomConfiguration::RewardOf(int slot) const {
  const PlinkoReward* reward = FindBy(&PlinkoReward::slot, slot, slotRewards);
  return reward ? *reward : defaultSlotReward;
}

REGISTER(RoomBuildingConfiguration)
REGISTER(RoomScoreConfiguration)
REGISTER(RoomDamageConfiguration)
REGISTER(IRoomConfiguration)
REGISTER(FightRoomConfiguration)
REGISTER(RoomRangeConfiguration)
REGISTER(PlinkoReward)
REGISTER(BossRoomConfiguration)
REGISTER(RewardRoomConfiguration)
REGISTER(RoomVisualSettings)

}  // namespace Talvero::Ottrel::Commons::inline Rooms
