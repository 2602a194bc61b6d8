#include "gameplay/Runtime/Physics/damageable.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "game-commons/layer-constants.h"

namespace Talvero::Ottrel::Gameplay {

// --- the play area

static bool IsVisibleArea(const Collider& collider) {
  return collider.object->Layer() == LayerConstants::LevelVisibleBoundsLayer();
}

void BoundedBody::OnTriggerExit(Collider& other) {
  if (IsVisibleArea(other)) outOfBounds = true;
}

void BoundedBody::OnTriggerEnter(Collider& other) {
  if (IsVisibleArea(other)) ResetOutOfBounds();
}

void BoundedBody::ResetOutOfBounds() {
  outOfBounds = signaledOutOfBounds = false;
  outOfBoundsTimer = 0;
}

void BoundedBody::Update() {
  if (!outOfBounds || signaledOutOfBounds || IgnoreOutOfBounds()) return;
  outOfBoundsTimer += Time::Delta();
  if (outOfBoundsTimer < outOfBoundsThreshold) return;
  signaledOutOfBounds = true;
  MessageBus<OutOfBoundsContext>::SendMessage({.Subject = this, .Rigidbody = object->Get<Body>()});
}

// --- damage

void Damageable::OnCreated() {
  currentHp = hp;
  body = object->Get<Body>();
  if (HurtsWhileTouching() && !object->Get<LastingContacts>()) object->Add<LastingContacts>();
}

void LastingContacts::OnContactStay(const Contact& contact) { object->Get<Damageable>()->DamageFromCollision(contact); }

void Damageable::Update() {
  BoundedBody::Update();
  if (Initialized && body && body->Simulated() && (!meshRenderer || meshRenderer->enabled))
    damageGracePeriodTimer += Time::Delta();
}

void Damageable::FixedUpdate() {
  if (!body) return;
  const Vec2 velocity = body->Velocity();
  if (glm::dot(velocity, velocity) > maxVelocity * maxVelocity) body->SetVelocity(Normalized(velocity) * maxVelocity);
}

void Damageable::DamageFromCollision(const Contact& contact) {
  if (InGracePeriod() || invulnerable || contact.pointCount == 0) return;
  const bool hitByMoving = contact.otherBody && contact.otherBody->Type() == BodyType::Dynamic;
  const Body* heavy = hitByMoving ? contact.otherBody : body.TryGet();
  const float damage = heavy ? glm::length(contact.relativeVelocity) * heavy->Mass() : 0;
  if (damage >= minDamageThreshold && !contact.otherObject->Get<DamageAbsorber>())
    MessageBus<DamageContext>::SendMessage({.Target = this, .Collision = &contact, .BaseDamage = damage});
}

void Damageable::TakeDamage(float damage) {
  if (IsDead()) return;
  if (cumulativeDamage) {
    currentHp -= damage;
    OnDamageTaken();
  } else if (damage >= hp) {
    currentHp = 0;
  }
  if (IsDead()) OnDie(false);
}

void Damageable::InstaKill() {
  if (IsDead()) return;
  currentHp = 0;
  OnDie(false);
}

// --- things of the room

void Breakable::OnCreated() {
  for (const Ref<Collider>& collider : object->GetAllInChildren<Collider>()) isStatic |= collider->IsTrigger();
  Damageable::OnCreated();
}

// The visible area follows the camera, which must not knock anything down.
void Breakable::OnTriggerEnter(Collider& other) {
  Damageable::OnTriggerEnter(other);
  if (isStatic && !InGracePeriod() && !IsVisibleArea(other)) OnDie(false);
}

void Breakable::OnDamageTaken() {
  if (meshRenderer) meshRenderer->OwnMaterial().SetFloat("_DamageValue", (1 - std::max(currentHp, 0.0f) / hp) * 0.9f);
}

void Breakable::ResetDamage() {
  Damageable::ResetDamage();
  if (meshRenderer) meshRenderer->OwnMaterial().SetFloat("_DamageValue", 0);
}

void Breakable::OnDie(bool outOfBounds) { Destroy(*object); }

void Breakable::AddSplatter(Color slime) {
  const float step = (MaxSplatter - BaseSplatterAmount) / static_cast<float>(splatterSteps);
  SetSplatter(splatterAmount + Random::ForShow().Range(0.95f, 1.05f) * step, slime);
}

void Breakable::SetSplatter(float amount, Color slime) {
  splatterAmount = std::clamp(amount, BaseSplatterAmount, MaxSplatter);
  splatterColor = slime;
  if (!meshRenderer) return;
  Material& look = meshRenderer->OwnMaterial();
  look.SetFloat("_BloodTransition", (splatterAmount - BaseSplatterAmount) / (MaxSplatter - BaseSplatterAmount));
  look.SetColor("_BloodColor", slime);
}

REGISTER(BoundedBody)
REGISTER(Damageable)
REGISTER(LastingContacts)
REGISTER(Breakable)
REGISTER(DamageAbsorber)

}  // namespace Talvero::Ottrel::Gameplay
