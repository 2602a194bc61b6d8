// The enemies' turn. It begins with the room's last throw: once no hero is in play, those who can attack charge for a
// while, and then they do.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

// News of attacks.
struct AttackMissed {};
struct LastWindGranted {};  // what would just have ended the run doesn't

// While there is one, no hero is aimed.
struct EnemyTurnContext {
  float Duration = 0, ElapsedTime = 0;  // seconds of charging
  bool Initialized = false;             // the throw before it has landed
};
using EnemyTurnQueue = ReferenceContextCollectionBase<EnemyTurnContext>;

// As long as one lasts, the turn stands still.
struct EnemyTurnDelay {
  float Delay = 0;               // seconds
  Ref<Gameplay::Caster> Caster;  // whom the enemies stare at; once he has left the room, it's over
};
using EnemyTurnDelayQueue = ReferenceContextCollectionBase<EnemyTurnDelay>;

}  // namespace Talvero::Ottrel::Gameplay
