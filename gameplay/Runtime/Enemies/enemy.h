// Enemies: what the player has come to beat. They sit in towers and on the ground, and those who are still there after
// the last throw hurl themselves at the launcher.
#pragma once

#include "commons/names.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Abilities/ability.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"
#include "game-commons/Runtime/Pools/scene-object-pool.h"
#include "gameplay/Runtime/Enemies/gaze.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

enum class EnemyFiringState { Idle, Charging };

// A tumbler: at rest its weight lies at the bottom of its circle, so it always gets back up.
class Enemy : public Damageable, public IStringPoolableObject {
 public:
  EnemyType type = EnemyType::Small;
  Ref<Gaze> gaze;
  Ref<Animator> animator;              // "ChargeAttack", "CancelAttack", "Attack", and "Hurt"
  Ref<SpriteRenderer> shadowRenderer;  // lies on what is right below it
  float shadowYOffset = 0.1f;
  Ref<SceneObject> stunEffect;
  Ref<SceneObject> wounds;               // more and more of its children are seen the less health is left
  Ref<SceneObject> crown;                // sits more askew with each wound
  float shootVelocityThreshold = 2;      // while it is faster than this, it can't attack
  Ref<SceneObject> chargingScaleTarget;  // what swells while it charges
  Curve chargingScaleCurve;              // from how far it has charged, 0 to 1
  float chargeDeflateSpeed = 1;          // a second
  FeedbackName deathFeedback = "enemy_died";
  EffectName deathVfxKey;
  AssetReference<SceneObject> terrainSplatEffect;  // what it leaves on the ground when it dies: one of the children
  float splatCheckRadius = 5;
  AbilityEffects abilityEffects;  // what happens where it dies

  int StunCounter = 0;  // above 0 it can't attack

  std::string Id() const override { return NameOf(type) + "_Enemy"; }     // of its kind
  void OnReset() override;                                                // as good as new
  void TakeStun() { StunCounter = std::clamp(StunCounter - 1, 0, 100); }  // one turn of it
  EnemyFiringState FiringState() const { return firingState; }
  bool IsSlowEnoughToFire() const;
  const Ref<CircleCollider>& GetCollider() const { return collider; }

  void SetChargingState(EnemyFiringState state);
  void SetChargeFactor(float factor);  // how far it has charged, 0 to 1
  void PlayAttack();
  void DisablePhysics();                            // from now on its attack moves it
  bool HasAttacked() const { return hasAttacked; }  // its death isn't the player's doing then
  void LeaveSplat() const;
  Color Slime() const;  // what it leaves behind has this colour

  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override;
  void Update() override;
  void FixedUpdate() override;
  DESCRIBE(Enemy, (Damageable), type, gaze, animator, shadowRenderer, shadowYOffset, stunEffect, wounds, crown,
           shootVelocityThreshold, chargingScaleTarget, chargingScaleCurve, chargeDeflateSpeed, deathFeedback,
           deathVfxKey, terrainSplatEffect, splatCheckRadius, abilityEffects)

 protected:
  void OnDamageTaken() override;
  void OnDie(bool outOfBounds) override;
  bool IgnoreOutOfBounds() const override;

 private:
  void Balance();
  void PlaceShadow();
  void ShowWounds();

  Ref<CircleCollider> collider;
  EnemyFiringState firingState = EnemyFiringState::Idle;
  bool balanced = false, hasAttacked = false, died = false;
  float lastPain = -1;  // when it cried out
};

// For scenes that use their enemies again. Rooms make each one anew.
using EnemyPool = PoolableTemplatePool<Enemy>;

// The enemies that are left in the room. Code that puts an enemy into the room adds it here; once it has died, it is
// taken out.
struct RoomEnemyContext {
  std::vector<Ref<Enemy>> Enemies;
  int TurnCount = 0;         // turns in which some attacked
  float LastTurnDamage = 0;  // what the last of them meant to do

  void Add(Enemy& enemy) {
    enemy.Initialized = true;
    Enemies.push_back(&enemy);
  }
  bool AnyLeft() const {
    return std::ranges::any_of(Enemies, [](const Ref<Enemy>& enemy) { return bool(enemy); });
  }
};

// What dead enemies tell: their last ability is to be carried out.
struct EnemyAbilitiesContext {
  Ref<Gameplay::Enemy> Enemy;
  const AbilityEffects* Effects = nullptr;
};

// Keeps enemies from attacking: one that has charged throws himself only if all of these agree.
struct IEnemyFireRequirement {
  virtual bool CanFire(const Enemy& enemy) const = 0;
};

// Hears of each death, also of enemies whose fuse still burns.
struct IEnemyDeathListener {
  virtual void OnEnemyDeath(EnemyType type, bool outOfBounds, Vec3 position, Color slime) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
