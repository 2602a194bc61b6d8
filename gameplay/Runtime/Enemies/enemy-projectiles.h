// What enemies throw at the launcher. None of them throws anything but itself so far.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/scene/scene.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"

namespace Talvero::Ottrel::Gameplay {

struct EnemyProjectileContext {
  Ref<SceneObject> Projectile;
  EnemyType ParentType = EnemyType::Small;  // who has thrown it
  float Damage = 0;
  bool WillMiss = false;
  float Delay = 0;                      // seconds until it takes off
  float Duration = 0, ElapsedTime = 0;  // of the flight
  Vec2 LaunchPosition{0}, LaunchSpeed{0};
};
using EnemyProjectileQueue = ReferenceContextCollectionBase<EnemyProjectileContext>;

}  // namespace Talvero::Ottrel::Gameplay
