// Rockets: each finds a target of its own and flies to it in a bow.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

// One that waits to be let off.
struct GuidedProjectileSpawn {
  Ref<SceneObject> ProjectileTemplate;
  float Delay = 0;  // seconds
  Vec3 SpawnPosition{0};
  RandomQuadraticBezierParameters TrajectoryParameters;
  float TravelSpeed = 0;
  Commons::ExplosionParameters ExplosionParameters;  // at its end
  bool RandomTargeting = false;                      // otherwise the farthest one
};
using GuidedProjectileSpawns = ReferenceContextCollectionBase<GuidedProjectileSpawn>;

struct GuidedProjectileContext {
  Ref<SceneObject> ProjectileObject;
  Ref<Damageable> Target;
  QuadraticBezierTrajectory Trajectory;
  float ElapsedTime = 0, TravelTime = 0;  // seconds
  ExplosionParameters EndExplosion;
};
using GuidedProjectiles = ReferenceContextCollectionBase<GuidedProjectileContext>;

class GuidedProjectilesSystem final : public GameplaySystemBase {
 public:
  static constexpr float Damage = 9999;
  void Update(float deltaTime) override;

 private:
  void Launch(const GuidedProjectileSpawn& spawn);
  template <class T>
  Ref<Damageable> ChooseTarget(const std::vector<Ref<T>>& candidates, const GuidedProjectileSpawn& spawn) const;
  void Arrive(const GuidedProjectileContext& rocket);

  Needs<GuidedProjectileSpawns> spawns;
  Needs<GuidedProjectiles> flying;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomBlockContext> blocks;
  Needs<IExplosionExecutor> explosions;
  NeedsRef<PlayArea> playArea;
};

}  // namespace Talvero::Ottrel::Gameplay
