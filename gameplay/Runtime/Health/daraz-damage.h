// What enemies do to the launcher. Each point of its shield takes a whole hit; the rest costs health. A skill gives
// each room a point of its own (RoomIgnoresFirstAttack), which is used first.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/task.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"

namespace Talvero::Ottrel::Gameplay {

struct DarazDamageContext {
  float Damage = 0;
  EnemyType Source = EnemyType::Small;
};
using DarazDamageQueue = ReferenceContextCollectionBase<DarazDamageContext>;

// News of hits.
struct DarazHurt {
  int Damage = 0;
  EnemyType Source = EnemyType::Small;
};
struct AttackBlocked {};

struct RoomGuardContext {
  bool IsUsed = false;
};

// Once in a run, a hit that would end it leaves a little.
struct SecondWindContext {
  bool IsActive = false;
  int SecondWindHp = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
