#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"

#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Asks the scope's collections, the first one for each kind of mechanic.
class MechanicConfigurationProvider final : public virtual Service {
 public:
  template <class T>
  const T* Get() const {
    for (const auto& one : collections)
      if (const auto* collection = dynamic_cast<const MechanicConfigurationCollection<T>*>(one.get()))
        return FindConfiguration(*collection, run->WorldIndex + 1, run->CurrentRoomIndex + 1, room->Type);
    return nullptr;
  }

 private:
  Needs<ActiveRun> run;
  Needs<RoomContext> room;
  NeedsAll<IMechanicConfigurationCollection> collections;
};

ROOM_SERVICES(MechanicConfigurationProvider)

}  // namespace Talvero::Ottrel::Gameplay
