#include "game-commons/Runtime/Worlds/world-configuration.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

int WorldConfiguration::RoomCount() const {
  int count = 0;
  for (const auto& room : rooms) count += room ? room->RoomCount() : 0;
  return count;
}

int WorldConfiguration::VisualRoomCount() const {
  int count = 0;
  for (const auto& room : rooms) count += room ? room->VisualRoomCount() : 0;
  return count;
}

const WorldRewardConfiguration& WorldRewardConfigurations::GetRewards(int worldIndex) const {
  const auto found = overrideConfigurations.find(worldIndex);
  return found == overrideConfigurations.end() ? defaultConfiguration : found->second;
}

REGISTER(RoomFtueFlags)
REGISTER(CuratedSkillDraw)
REGISTER(CuratedWorldSkills)
REGISTER(StatAdjustmentCurve)
REGISTER(SkillRarityWeight)
REGISTER(SkillPoolRarityWeights)
REGISTER(WorldPoolWeights)
REGISTER(WorldConfiguration)
REGISTER(WorldRewardConfiguration)
REGISTER(WorldRewardConfigurations)

}  // namespace Talvero::Ottrel::Commons::inline Worlds
