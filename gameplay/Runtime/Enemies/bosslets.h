// A beaten boss breaks into small ones. They fall down the room's board, and each slot that one reaches pays the
// player.
#pragma once

#include "engine/physics.h"
#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {

class Enemy;

class Bosslet : public Component {
 public:
  float age = 0;  // seconds
  DESCRIBE(Bosslet, (Component))
};

// Stands in rooms with a boss.
class BossletSpawnTrigger : public Component {
 public:
  Ref<Bosslet> bossletTemplate;
  float spawnSpeed = 8;  // upwards, more or less
  DESCRIBE(BossletSpawnTrigger, (Component), bossletTemplate, spawnSpeed)
};

struct IBossletSpawner {
  virtual void SpawnBosslets(const Enemy& boss) = 0;
};

// Something has reached a slot of a board.
struct PlinkoSlotTriggerContext {
  Ref<Engine::Collider> Collider;
  int SlotIndex = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
