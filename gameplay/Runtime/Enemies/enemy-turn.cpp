#include "gameplay/Runtime/Enemies/enemy-turn.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class EnemyTurnDelaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    for (EnemyTurnDelay& delay : delays->Values())
      if ((delay.Delay -= deltaTime) <= 0) delays->SafeRemove(delay);
  }

 private:
  Needs<EnemyTurnDelayQueue> delays;
};

ROOM_SYSTEMS(EnemyTurnDelaySystem)
ROOM_QUEUE(EnemyTurnQueue, 4)
ROOM_QUEUE(EnemyTurnDelayQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
