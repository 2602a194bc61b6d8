// Rockets: each finds a target of its own and flies to it in a bow.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

// Tells that a rocket is to go up; it waits for that in the queue below.
struct GuidedProjectileTriggerContext {
  Ref<SceneObject> ProjectileTemplate;
  float Delay = 0;  // seconds
  Vec3 SpawnPosition{0};
  RandomQuadraticBezierParameters TrajectoryParameters;
  float TravelSpeed = 0;
  Commons::ExplosionParameters ExplosionParameters;  // at its end
  bool RandomTargeting = false;                      // otherwise the farthest one
};
using GuidedProjectileSpawns = ReferenceContextCollectionBase<GuidedProjectileTriggerContext>;

// A volley from one place, one rocket after the other.
void SpawnRockets(const FireworkBlockParameters& fireworks, Vec3 position);

struct GuidedProjectileContext {
  Ref<SceneObject> ProjectileObject;
  Ref<Damageable> Target;
  QuadraticBezierTrajectory Trajectory;
  float ElapsedTime = 0, TravelTime = 0;  // seconds
  ExplosionParameters EndExplosion;
};
using GuidedProjectiles = ReferenceContextCollectionBase<GuidedProjectileContext>;

}  // namespace Talvero::Ottrel::Gameplay
