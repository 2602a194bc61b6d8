// Runs that are over soon, and still come to everything that a run has.
#pragma once

#include <algorithm>

#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Gameplay {

// As long as this is there, the first world has one room of each kind: its first, a rest and the boss.
class ShortWorld {
 public:
  ShortWorld() {
    const auto rest = std::find_if(all.begin(), all.end(), [](const auto& room) {
      return dynamic_cast<const RewardRoomConfiguration*>(room.get()) != nullptr;
    });
    world->rooms = {all.front(), *rest, all.back()};
    boss.requiredScore = 500;
  }
  ~ShortWorld() {
    world->rooms = all;
    boss.requiredScore = score;
  }

 private:
  const std::shared_ptr<WorldConfiguration> world = Assets::Load<WorldConfiguration>("green-hills");
  const std::vector<std::shared_ptr<IRoomConfiguration>> all = world->rooms;
  BossRoomConfiguration& boss = dynamic_cast<BossRoomConfiguration&>(*all.back());
  const int64_t score = boss.requiredScore;
};

}  // namespace Talvero::Ottrel::Gameplay
