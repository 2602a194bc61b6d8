// Before a room begins, some of its ordinary blocks become dangerous ones.
#pragma once

#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Blocks/block-destruction.h"

namespace Talvero::Ottrel::Gameplay {

// How many is the same whenever the room is played again; which ones isn't.
class RoomBlockReplacementSystem final : public GameplaySystemBase {
 public:
  RoomBlockReplacementSystem(std::shared_ptr<IRoomConfiguration> room, std::shared_ptr<ActiveRun> run,
                             std::shared_ptr<IRandomFactory> randomFactory,
                             std::shared_ptr<IBlockMaterialSwapper> swapper)
      : room(std::move(room)),
        run(std::move(run)),
        randomFactory(std::move(randomFactory)),
        swapper(std::move(swapper)) {}
  GameplayTaskPtr OnGameplayStart() override;

 private:
  void Replace(int count, BlockMaterial material);
  bool ReplaceOneOf(const Tower& tower, BlockMaterial material);

  const std::shared_ptr<IRoomConfiguration> room;
  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<IRandomFactory> randomFactory;
  const std::shared_ptr<IBlockMaterialSwapper> swapper;
};

}  // namespace Talvero::Ottrel::Gameplay
