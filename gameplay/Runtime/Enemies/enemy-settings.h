// How enemies behave, whatever room they are in.
#pragma once

#include "commons/Runtime/Engine/ranges.h"
#include "game-commons/Runtime/Effects/effect.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/Runtime/Enemies/enemy.h"

namespace Talvero::Ottrel::Gameplay {

struct EnemySplatterRange {
  EnemyType Type = EnemyType::Small;
  float Radius = 0;
  DESCRIBE(EnemySplatterRange, (), Type, Radius)
};

struct EnemyExplosionFuseSettings {
  Commons::EnemyType EnemyType = Commons::EnemyType::Small;
  Vec3 PositionOffset{0};
  DESCRIBE(EnemyExplosionFuseSettings, (), EnemyType, PositionOffset)
};
struct EnemyExplosionSettings {
  float Delay = 0.5f;  // seconds that the fuse burns
  Ref<SceneObject> FuseTemplate;
  std::vector<EnemyExplosionFuseSettings> FuseSettings;  // where it sits
  DESCRIBE(EnemyExplosionSettings, (), Delay, FuseTemplate, FuseSettings)
};

class EnemySettings : public Settings {
 public:
  std::vector<AssetReference<SceneObject>> Enemies;  // where a world has none of its own
  const std::vector<AssetReference<SceneObject>>& EnemiesOf(const WorldConfiguration& world) const {
    return world.enemies.empty() ? Enemies : world.enemies;
  }

  // Their turn, and how they fly at the launcher.
  float EnemyTurnDelay = 5;         // seconds to charge
  FloatRange AttackDelay;           // seconds until one takes off
  Curve DistanceToThrowSpeedCurve;  // metres a second across, by metres across
  FloatRange ThrowSpeedNoise;       // added to it
  float Gravity = -4.5f;
  FloatRange MissRange;  // metres past the launcher
  ScreenShakeParameters EnemyHitScreenShake;

  // What they throw: its size over its flight, and what is seen where it ends.
  Curve ScaleCurve = Curve::Constant(1);
  EffectName ProjectileDisposeVfx;

  // When they die.
  std::vector<EnemySplatterRange> SplatterRanges;  // how far blocks are stained
  Effects::ExplosionParameters ExplosionParameters;
  EnemyExplosionSettings ExplosionSettings;
  DESCRIBE(EnemySettings, (), Enemies, EnemyTurnDelay, AttackDelay, DistanceToThrowSpeedCurve, ThrowSpeedNoise, Gravity,
           MissRange, EnemyHitScreenShake, ScaleCurve, ProjectileDisposeVfx, SplatterRanges, ExplosionParameters,
           ExplosionSettings)
};

}  // namespace Talvero::Ottrel::Gameplay
