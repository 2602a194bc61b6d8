#include "game-commons/Runtime/Worlds/room-list.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

namespace {

struct Place {
  const std::shared_ptr<IRoomConfiguration>& entry;
  int visualIndex;
};

Place FindRoom(const WorldConfiguration& world, int roomIndex) {
  int first = 0, visual = 1;  // of the entry
  for (const auto& entry : world.rooms) {
    if (!entry) continue;
    if (roomIndex < first + entry->RoomCount()) return {entry, visual + roomIndex - first};
    first += entry->RoomCount();
    visual += entry->VisualRoomCount();
  }
  throw std::out_of_range(fmt::format("Room index {} is out of range for the given world configuration with {} rooms.",
                                      roomIndex, world.RoomCount()));
}

}  // namespace

const std::shared_ptr<IRoomConfiguration>& RoomConfigurationProvider::GetRoomConfigurationForIndex(
    const WorldConfiguration& world, int roomIndex) {
  return FindRoom(world, roomIndex).entry;
}

int RoomConfigurationProvider::GetRoomVisualIndex(const WorldConfiguration& world, int roomIndex) {
  return roomIndex < 0 ? 0 : FindRoom(world, roomIndex).visualIndex;
}

}  // namespace Talvero::Ottrel::Commons::inline Worlds
