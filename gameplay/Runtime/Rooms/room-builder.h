// From a run's place in its world to what its next room is made of. RunLoader hands all of it to the scope of the
// room's scene.
#pragma once

#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/room-list.h"
#include "gameplay/Runtime/Rooms/room-random.h"

namespace Talvero::Ottrel::Gameplay {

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
