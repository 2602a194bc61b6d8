// Enemies attack by throwing themselves at the launcher, in an arc that hits or just misses.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Enemies/enemy.h"

namespace Talvero::Ottrel::Gameplay {

// An attack, from its decision until it arrives.
struct EnemyKamikazeContext {
  Ref<Gameplay::Enemy> Enemy;
  float Delay = 0;                      // seconds until it takes off
  float Duration = 0, ElapsedTime = 0;  // of the flight
  Vec2 LaunchPosition{0}, LaunchSpeed{0};
  float Damage = 0;
  bool WillMiss = false, LuckyMiss = false;  // lucky: it would have hit without luck
  bool Launched = false;
};
using EnemyKamikazeQueue = ReferenceContextCollectionBase<EnemyKamikazeContext>;

struct IEnemyKamikazeController {
  // Each gives the damage that the attack means to do.
  virtual float Kamikaze(Enemy& enemy) = 0;              // as strong as its kind is in this world
  virtual float Kamikaze(Enemy& enemy, int damage) = 0;  // 0: it misses
};

struct IEnemyKamikazeListener {
  virtual void OnKamikaze(Enemy& enemy) = 0;  // it takes off
};

}  // namespace Talvero::Ottrel::Gameplay
