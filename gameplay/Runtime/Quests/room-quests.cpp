#include "gameplay/Runtime/Quests/room-quests.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void RoomQuests::Count() {
  for (const auto& [type, progress] : std::exchange(collected, {})) quests->SendProgress(type, progress);
  quests->Settled.Raise();
}

// A run that was given up is never played again.
void RoomQuests::Dispose() {
  if (!collected.empty() && (!run->IsRecordable() || !runs->Get())) Count();
}

ROOM_SERVICES(RoomQuests)

}  // namespace Talvero::Ottrel::Gameplay
