// From a run's place in its world to what its next room is made of. Whoever loads the room's scene hands all of it to
// the scene's scope.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/room-list.h"

namespace Talvero::Ottrel::Gameplay {

// Chance in a room. What shapes the room draws from the generator of its kind, in the order in which the systems act:
// the same seeds make the same room.
struct RoomRngContext {
  std::shared_ptr<IRandom> UnseededRng;  // for what may differ when the room is played again
  std::map<SeedType, std::shared_ptr<IRandom>> SeededRngs;

  IRandom& GetRng(SeedType type) const;  // the unseeded one when the run has none of this kind
};

struct RoomBuildContext {
  std::shared_ptr<Gameplay::RoomRngContext> RoomRngContext;
  std::shared_ptr<IRoomConfiguration> RoomConfiguration;  // with its building configuration
};

class RoomBuilder final : public virtual Service {
 public:
  RoomBuildContext Build(const WorldConfiguration& world, const ActiveRun& run);

 private:
  Needs<RandomFactory> randomFactory;
};

}  // namespace Talvero::Ottrel::Gameplay
