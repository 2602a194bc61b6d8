// Heroes as bodies: they sit on the launcher, fly, hit things and go back to their pool.
#pragma once

#include "engine/physics/physics.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Pools/scene-object-pool.h"

namespace Talvero::Ottrel::Gameplay {

class Caster;

// A caster has touched something.
struct CollisionContext {
  Ref<Gameplay::Caster> Caster;
  Ref<SceneObject> Other;
  Ref<Collider> OtherCollider;
  Vec2 RelativeVelocity{0};
  Vec2 Position{0};
  bool HideVfx = false;  // the other one has shown the hit already
  int Key = 0;
};

// A hero or a gadget: a body with an ability that it can fire.
class Caster : public Component, public IStringPoolableObject {
 public:
  std::string id;  // of its pool: for heroes, the hero's
  Ref<CircleCollider> circleCollider;
  Ref<Body> characterRigidbody;
  Ref<SceneObject> looks;          // grows with the collider
  LayerMask abilityTriggerLayers;  // triggers that count as contacts

  bool InheritRotationFromVelocity = true;
  bool Collided = false;  // since it was thrown
  bool HasEnteredKillZone = false;

  std::string Id() const override { return id; }
  void OnReset() override;
  virtual float RemovalTime() const = 0;  // seconds from leaving play to being gone
  bool LiesStill() const;
  void RegisterCollision(SceneObject& other, Vec2 relativeVelocity, Vec2 position, bool hideVfx);
  void GrowRelative(Vec2 sizeDelta);  // by a part of its first size

  void OnCreated() override;
  void OnContactBegin(const Contact& contact) override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Caster, (Component), id, circleCollider, characterRigidbody, looks, abilityTriggerLayers)

 private:
  float initialRadius = 0;
  Vec3 initialLooks{1};
};

// The figure of a hero and what it plays.
class CharacterVisuals : public Component, public IStringPoolableObject {
 public:
  std::string id;  // the hero's, for a figure without a body
  Ref<Animator> animator;
  float removalAnimationTime = 0.5f;

  void SetIdle() { Play("Idle"); }
  void SetSpawned() { Play("Spawn"); }
  void SetAiming() { Play("Aiming"); }
  void SetFlying() { Play("Flying"); }
  void SetRemoved() { Play("Removed"); }
  void SetActivated(bool on) { Set("Activated", on); }
  void SetCollided(bool on) { Set("Collided", on); }
  void SetActivationComplete(bool on) { Set("ActivationComplete", on); }
  void SetPostActivation(bool on) { Set("PostActivation", on); }
  std::string Id() const override { return id; }
  void OnReset() override;
  DESCRIBE(CharacterVisuals, (Component), animator, removalAnimationTime)

 private:
  void Play(std::string_view state);
  void Set(std::string_view parameter, bool on);
};

class Character : public Caster {
 public:
  Ref<CharacterVisuals> visuals;
  Ref<Collider> deathCollider;  // takes the place of the circle once its ability is over

  void SetAim(Vec2 activeAim);  // none: (0, 0)
  void OnSpawn() { visuals->SetSpawned(); }
  void OnThrow() { visuals->SetFlying(); }
  void SetActivationComplete(bool completed);
  float GetBoundsHeight() const { return 2 * circleCollider->Radius(); }

  float RemovalTime() const override { return visuals->removalAnimationTime; }
  void OnReset() override;
  void FixedUpdate() override;
  DESCRIBE(Character, (Caster), visuals, deathCollider)

 private:
  void FlipVertical(bool flip);
  bool aiming = false;
};

const Character& BodyOf(const CharacterCollection& characters, const std::string& id);  // a template

struct ICharacterPool : virtual IGamePoolOf<Character> {};

}  // namespace Talvero::Ottrel::Gameplay
