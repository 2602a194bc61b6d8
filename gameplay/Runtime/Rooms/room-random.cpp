#include "gameplay/Runtime/Rooms/room-random.h"

namespace Talvero::Ottrel::Gameplay {

IRandom& RoomRngContext::GetRng(SeedType type) const {
  const auto seeded = SeededRngs.find(type);
  return seeded == SeededRngs.end() ? *UnseededRng : *seeded->second;
}

}  // namespace Talvero::Ottrel::Gameplay
