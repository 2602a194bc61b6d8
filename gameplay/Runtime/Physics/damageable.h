// Bodies that can be hurt. What hits them hurts by its speed and weight; when they have had enough, they die.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

// Notices when it has been out of sight for too long.
class BoundedBody : public Component {
 public:
  float outOfBoundsThreshold = 2;  // seconds

  virtual void OnOutOfBounds() = 0;  // it has left the play area for good
  void ResetOutOfBounds();

  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  void Update() override;
  DESCRIBE(BoundedBody, (Component), outOfBoundsThreshold)

 protected:
  virtual bool IgnoreOutOfBounds() const { return false; }

 private:
  bool outOfBounds = false, signaledOutOfBounds = false;
  float outOfBoundsTimer = 0;
};

class Damageable : public BoundedBody {
 public:
  float hp = 1;
  bool cumulativeDamage = true;  // false: only a single hit of all its hit points counts
  float damageGracePeriod = 1;   // seconds after it was placed in which nothing it touches hurts it
  float minDamageThreshold = 0.5f;
  float maxVelocity = 13;
  bool invulnerable = false;   // to what it touches
  Ref<Renderer> meshRenderer;  // shows the damage
  bool Initialized = false;    // set when it has its place in the room

  void TakeDamage(float damage);
  void InstaKill();
  bool IsDead() const { return currentHp <= 0; }
  float Hp() const { return currentHp; }  // left
  virtual void ResetDamage() { currentHp = hp; }
  Ref<Body> GetBody() const { return body; }

  void OnOutOfBounds() override { OnDie(true); }
  void OnCreated() override;
  void Update() override;
  void FixedUpdate() override;
  void OnContactBegin(const Contact& contact) override { DamageFromCollision(contact); }
  DESCRIBE(Damageable, (BoundedBody), hp, cumulativeDamage, damageGracePeriod, minDamageThreshold, maxVelocity,
           invulnerable, meshRenderer, Initialized)

 protected:
  virtual void OnDamageTaken() = 0;  // and it lives on, or dies next
  virtual void OnDie(bool outOfBounds) = 0;
  bool IgnoreOutOfBounds() const override { return !Initialized; }
  virtual bool HurtsWhileTouching() const { return true; }  // also after the first moment
  void DamageFromCollision(const Contact& contact);
  bool InGracePeriod() const { return damageGracePeriodTimer < damageGracePeriod; }
  void SetHp(float newHp) { hp = currentHp = newHp; }

  float currentHp = 0;

 private:
  friend class LastingContacts;
  Ref<Body> body;
  float damageGracePeriodTimer = 0;
};

// On a Damageable that is hurt for as long as something touches it. Most are only hurt by the first touch, and go
// without: being told of each step costs time.
class LastingContacts : public Component {
 public:
  void OnContactStay(const Contact& contact) override;
  DESCRIBE(LastingContacts, (Component))
};

// A thing of the room: it shows cracks and splatter. One that hangs on trigger colliders is static: it falls apart as
// soon as something gets in there.
class Breakable : public Damageable {
 public:
  static constexpr float MaxSplatter = 0.7f, BaseSplatterAmount = 0.39f;
  int splatterSteps = 2;  // from the first drops to the most there can be

  bool IsStatic() const { return isStatic; }
  void AddSplatter(Color slime);
  void SetSplatter(float amount, Color slime);
  void ResetDamage() override;

  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Breakable, (Damageable), splatterSteps)

 protected:
  void OnDamageTaken() override;
  void OnDie(bool outOfBounds) override;
  bool HurtsWhileTouching() const override { return isStatic; }
  float splatterAmount = BaseSplatterAmount;
  Color splatterColor;

 private:
  bool isStatic = false;
};

// What bumps into an object with this isn't hurt.
class DamageAbsorber : public Component {
 public:
  DESCRIBE(DamageAbsorber, (Component))
};

// --- what they tell

struct DamageContext {
  Ref<Damageable> Target;
  const Contact* Collision = nullptr;  // while the message is delivered
  float BaseDamage = 0;
};
struct OutOfBoundsContext {
  Ref<BoundedBody> Subject;
  Ref<Body> Rigidbody;
};
struct ObjectDestroyedContext {
  Ref<SceneObject> Subject;  // a block or an enemy, still whole to all systems that hear of it
  bool OutOfBounds = false;  // it left the play area instead of being broken
};

// Says what a destroyed thing is worth.
struct IDestructionEvaluator {
  virtual void Evaluate(const ObjectDestroyedContext& destruction) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
