// A beaten boss breaks into small ones. They fall through the board below him, and each slot that one reaches pays the
// player.
#pragma once

#include "commons/talvero.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

class Enemy;

class Bosslet : public Component {
 public:
  bool IsLost() const;  // it lies somewhere, and will never reach a slot
  void Update() override;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(Bosslet, (Component))

 private:
  float age = 0, rest = 0;  // seconds
};

// Tells that a boss has been beaten, and what comes out of him.
struct BossletSpawnTriggerContext {
  Ref<CircleCollider> Collider;  // the boss's
  Ref<Bosslet> Template;
  float SpawnSpeed = 0;
};

// Stands in rooms with a boss.
class BossletSpawnTrigger : public Component {
 public:
  Ref<Bosslet> bossletTemplate;
  float spawnSpeed = 8;  // upwards, more or less
  void SpawnBosslets(const Enemy& boss) const;
  DESCRIBE(BossletSpawnTrigger, (Component), bossletTemplate, spawnSpeed)
};

}  // namespace Talvero::Ottrel::Gameplay
