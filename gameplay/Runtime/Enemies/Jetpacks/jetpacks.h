// Jetpacks with an enemy below them. They fly to and fro between two places, or up and down in their own. Without its
// rider a jetpack goes off on its own, and blows up.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/names.h"
#include "game-commons/Runtime/Effects/effect.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Rooms/slots.h"

namespace Talvero::Ottrel::Gameplay {

struct JetpackPropulsionParameters {
  float Duration = 1.5f, Force = 20;
  Curve ForceOverTime = Curve::Constant(1);  // over its time, from 0 to 1
  EffectName VfxKey;
  float Frequency = 0.25f, MaxAngleDelta = 90;  // how fast it sways, and how far, in degrees
  DESCRIBE(JetpackPropulsionParameters, (), Duration, Force, ForceOverTime, VfxKey, Frequency, MaxAngleDelta)
};

class Jetpack : public Damageable {
 public:
  float maximumSpeed = 35, maximumAngularVelocity = 180;  // a second
  Curve thrustCurve = Curve::Constant(1);                 // of its speed, by the seconds since it took off
  Ref<SceneObject> jointAnchor;                           // where its rider hangs
  float brakingRadius = 2, brakingArc = 15;               // within these it slows down
  Curve xSpeedToTiltCurve;                                // degrees
  Ref<SceneObject> rumbleTransform;                       // what trembles
  float rumbleAmplitude = 0.1f, rumbleFrequency = 25;
  float maxTravelDistance = 8;
  JetpackPropulsionParameters propulsionParameters;
  Ref<SceneObject> propulsionApplyTransform;  // where its flame comes out
  ExplosionParameters explosionParameters;
  Ref<CircleCollider> enemyPlaceholderCollider;  // takes the hits for its rider

  void Carry(Enemy& enemy);  // it is as tough as its rider
  DESCRIBE(Jetpack, (Damageable), maximumSpeed, maximumAngularVelocity, thrustCurve, jointAnchor, brakingRadius,
           brakingArc, xSpeedToTiltCurve, rumbleTransform, rumbleAmplitude, rumbleFrequency, maxTravelDistance,
           propulsionParameters, propulsionApplyTransform, explosionParameters, enemyPlaceholderCollider)

 protected:
  void OnDamageTaken() override {}
  void OnDie(bool outOfBounds) override;

 private:
  bool isDestroyed = false;
};
struct JetpackContext {
  Ref<Gameplay::Jetpack> Jetpack;
  Ref<Enemy> AttachedEnemy;  // none once it has left
  Ref<ISlot> ContainingSlot;
  bool RestrictMovementToSlot = false;

  bool IsMoving = false;
  AnimationCurveTrajectory TargetTrajectory;
  float ThrustDuration = 0;                        // seconds since it took off
  float ElapsedTime = 0, TotalTrajectoryTime = 0;  // on its way from one end to the other
  Vec2 Rumble{0}, Seed{0};                         // each trembles in its own way
  Vec2 TargetPosition() const {
    return Flat(TargetTrajectory.GetValue(TotalTrajectoryTime > 0 ? ElapsedTime / TotalTrajectoryTime : 0));
  }
};

struct RoomJetpackContext {
  std::vector<JetpackContext> ActiveJetpacks;  // with a rider

  // Puts a new one with its rider into a slot.
  void Add(const Jetpack& jetpack, const Enemy& rider, const Ref<ISlot>& slot, bool restricted,
           RoomEnemyContext& enemies);
};

}  // namespace Talvero::Ottrel::Gameplay
