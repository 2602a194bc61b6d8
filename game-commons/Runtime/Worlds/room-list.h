// Where a room, counted from 0 through the whole world, stands in the world's list.
#pragma once

#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

// Both fail beyond the world's end.
struct RoomConfigurationProvider {
  static const std::shared_ptr<IRoomConfiguration>& GetRoomConfigurationForIndex(const WorldConfiguration& world,
                                                                                 int roomIndex);
  // The number that players see. Rooms that only give something have none of their own.
  static int GetRoomVisualIndex(const WorldConfiguration& world, int roomIndex);
};

}  // namespace Talvero::Ottrel::Commons::inline Worlds
