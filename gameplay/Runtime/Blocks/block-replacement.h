// Before a room begins, some of its ordinary blocks become dangerous ones.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "gameplay/Runtime/Blocks/block-materials.h"
#include "gameplay/Runtime/Rooms/room-random.h"

namespace Talvero::Ottrel::Gameplay {

// How many is the same whenever the room is played again; which ones isn't.
class RoomBlockReplacementSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnGameplayStart() override;

 private:
  void Replace(int count, BlockMaterial material);
  bool ReplaceOneOf(const Tower& tower, BlockMaterial material);

  Needs<IRoomConfiguration> room;
  Needs<RoomRngContext> rng;
  Needs<IBlockMaterialSwapper> swapper;
};

}  // namespace Talvero::Ottrel::Gameplay
