#include "game-commons/Runtime/Runs/run-music.h"

#include "game-commons/Runtime/Worlds/room-list.h"

namespace Talvero::Ottrel::Commons::inline Runs {

void PlayMusicOfRoom(IMusicManager& music, const WorldConfiguration& world, int roomIndex) {
  const auto& room = RoomConfigurationProvider::GetRoomConfigurationForIndex(world, roomIndex);
  if (dynamic_cast<const BossRoomConfiguration*>(room.get()))
    music.PlayMusic(MusicType::Boss);
  else
    music.PlayMusic(MusicType::Game, world.tune);
}

}  // namespace Talvero::Ottrel::Commons::inline Runs
