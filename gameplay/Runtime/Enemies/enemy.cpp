#include "gameplay/Runtime/Enemies/enemy.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Physics/kill-zones.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

constexpr float CrownTilt = -8;  // degrees for each wound

void Enemy::OnCreated() {
  Damageable::OnCreated();
  collider = object->Get<CircleCollider>();
}

void Enemy::OnReset() {
  ResetDamage();
  died = hasAttacked = false;
  StunCounter = 0;
  ShowWounds();
  SetChargingState(EnemyFiringState::Idle);
  GetBody()->SetSimulated(true);
  collider->SetEnabled(true);
}

void Enemy::OnTriggerEnter(Collider& other) {
  Damageable::OnTriggerEnter(other);
  if (other.object->Get<KillZoneCollider>()) OnDie(true);
}

void Enemy::Update() {
  Damageable::Update();
  if (stunEffect) stunEffect->SetActive(StunCounter > 0);
  if (!chargingScaleTarget || firingState != EnemyFiringState::Idle) return;
  const float scale = chargingScaleTarget->LocalScale().x;
  if (scale > 1) chargingScaleTarget->SetLocalScale(std::max(scale - chargeDeflateSpeed * Time::Delta(), 1.0f));
}

void Enemy::FixedUpdate() {
  Damageable::FixedUpdate();
  Balance();
  if (shadowRenderer && Initialized && !GetBody()->Asleep()) PlaceShadow();
}

// An enemy that something rests on is hurt in every step, but shows it only now and then.
void Enemy::OnDamageTaken() {
  constexpr float OnePain = 0.2f;  // seconds
  if (Time::Now() >= lastPain + OnePain) {
    lastPain = Time::Now();
    animator->Play("Hurt");
  }
  ShowWounds();
}

// They open one after another as its health goes. The last one comes early enough to be seen before the final blow.
void Enemy::ShowWounds() {
  constexpr float LostWhenAllAreOpen = 0.6f;  // a part of its health
  if (!wounds) return;
  const auto& all = wounds->Children();
  const float lost = std::min((1 - currentHp / hp) / LostWhenAllAreOpen, 1.0f);
  const int open = static_cast<int>(lost * static_cast<float>(all.size()));
  for (size_t i = 0; i < all.size(); ++i) all[i]->SetActive(static_cast<int>(i) < open);
  if (crown) crown->SetLocalRotation(CrownTilt * static_cast<float>(open));
}

// In flight it turns about its middle.
void Enemy::Balance() {
  const Vec2 velocity = GetBody()->Velocity();
  const bool slow = glm::dot(velocity, velocity) <= 1;
  if (slow == balanced) return;
  balanced = slow;
  GetBody()->SetCenterOfMass(slow ? collider->Offset() - Vec2(0, collider->Radius()) : Vec2(0));
}

void Enemy::PlaceShadow() {
  static const LayerMask layers = LayerConstants::EnemyShadowCastingMask();
  const Vec2 middle = Flat(object->Position()) + collider->Offset();
  const std::optional<Vec2> ground = Physics::GroundBelow(middle, collider->Radius() + 0.1f, layers);
  shadowRenderer->SetEnabled(ground.has_value());
  if (!ground) return;
  shadowRenderer->object->SetPosition(*ground + Vec2(0, shadowYOffset));
  shadowRenderer->object->SetRotation(0);
}

bool Enemy::IgnoreOutOfBounds() const {
  return !GetBody()->Simulated() || Damageable::IgnoreOutOfBounds() || invulnerable;
}

// --- attacking

bool Enemy::IsSlowEnoughToFire() const {
  const Vec2 velocity = GetBody()->Velocity();
  return glm::dot(velocity, velocity) < shootVelocityThreshold * shootVelocityThreshold;
}

void Enemy::SetChargingState(EnemyFiringState state) {
  if (std::exchange(firingState, state) == state) return;
  const bool charging = state == EnemyFiringState::Charging;
  animator->Play(charging ? "ChargeAttack" : "CancelAttack");
  animator->SetBool("Charging", charging);  // and goes on like that
}

void Enemy::SetChargeFactor(float factor) {
  if (chargingScaleTarget) chargingScaleTarget->SetLocalScale(chargingScaleCurve(factor));
}

void Enemy::PlayAttack() {
  firingState = EnemyFiringState::Idle;
  animator->Play("Attack");
}

void Enemy::DisablePhysics() {
  hasAttacked = true;
  GetBody()->SetSimulated(false);
  collider->SetEnabled(false);
}

// --- dying

void Enemy::OnDie(bool outOfBounds) {
  if (std::exchange(died, true)) return;
  MessageBus<ObjectDestroyedContext>::SendMessage({.Subject = object, .OutOfBounds = outOfBounds});
  MessageBus<EnemyAbilitiesContext>::SendMessage({.Enemy = this, .Effects = &abilityEffects});
  currentHp = 0;
}

void Enemy::LeaveSplat() const {
  std::array<Ref<Collider>, 1> ground;
  const Vec2 place = Flat(object->Position());
  const QueryFilter filter{.layers = LayerConstants::TerrainMask(), .forShow = true};
  if (!terrainSplatEffect || Physics::OverlapCircle(place, splatCheckRadius, filter, ground).empty()) return;
  // On the ground's edge, where it lies.
  const Vec2 edge = ground[0]->ClosestPoint(place) - Vec2(0, 0.1f);
  SceneObject& splat = Clone(terrainSplatEffect.Get(), Vec3(edge, 1), Random::ForShow().Range(-360.0f, 360.0f));
  splat.SetLocalScale(Random::ForShow().Range(1.0f, 2.0f));
  splat.Children()[Random::ForShow().Range(0, 3)]->SetActive(true);
}

Color Enemy::Slime() const {
  return terrainSplatEffect ? terrainSplatEffect.Get().Children()[0]->Get<SpriteRenderer>()->color : Color();
}

REGISTER(Enemy)

ROOM_CONTEXTS(RoomEnemyContext)

}  // namespace Talvero::Ottrel::Gameplay
