// Which mechanics the room being played has, and how they are set up there.
#pragma once

#include "engine/lists.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "game-commons/Runtime/Worlds/room-mechanics.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

// The configuration for a room of a world, both counted from 1; nullptr: the room goes without.
template <class T>
const T* FindConfiguration(const MechanicConfigurationCollection<T>& collection, int world, int room, RoomType type) {
  for (const WorldMechanicConfiguration<T>& entry : collection.configurations) {
    if (!IsIn(world, entry.WorldNumbers)) continue;
    for (const RoomMechanicConfiguration<T>& candidate : entry.Rooms) {
      if (!candidate.RoomRange.Contains(room)) continue;
      return candidate.AllowedInBossSubRooms || type != RoomType::BossSubRoom ? &candidate.Configuration : nullptr;
    }
  }
  return nullptr;
}

// An event brings its own mechanics along. Those of the game's worlds don't count there.
struct IGameplayEventRunConfiguration : IInjectedRunObject {
  virtual const std::vector<std::shared_ptr<IMechanicConfigurationCollection>>& MechanicCollections() const = 0;
};

// Asks the event's collections or those of the scope, the first one for each kind of mechanic.
class MechanicConfigurationProvider final : public virtual Service {
 public:
  template <class T>
  const T* Get() const {
    for (const auto& one : events.empty() ? collections : events.front()->MechanicCollections())
      if (one->ConfigurationType() == typeid(T))
        return FindConfiguration(static_cast<const MechanicConfigurationCollection<T>&>(*one), run->WorldIndex + 1,
                                 run->CurrentRoomIndex + 1, room->Type);
    return nullptr;
  }

 private:
  Needs<ActiveRun> run;
  Needs<RoomContext> room;
  NeedsAll<IMechanicConfigurationCollection> collections;
  NeedsAll<IGameplayEventRunConfiguration> events;  // the one that is played, or none
};

}  // namespace Talvero::Ottrel::Gameplay
