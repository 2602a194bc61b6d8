#include "gameplay/Runtime/Shields/tower-shields.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/random-choice.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/lists.h"
#include "engine/scene/animation.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"
#include "gameplay/Runtime/Physics/damage.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class TowerPhysicalShield : public TowerShield {
 public:
  DESCRIBE(TowerPhysicalShield, (TowerShield))

 protected:
  void EnableCollider(bool on) override;
};

// What stands in it when it appears is what it protects, and may come and go.
class TowerBubbleShield : public TowerShield {
 public:
  float minBounceVelocity = 0;
  float repulsionForce = 20, repulsionThreshold = -0.5f;  // pushes out what has got in deeper than that

  void OnCreated() override;
  void FixedUpdate() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  DESCRIBE(TowerBubbleShield, (TowerShield), minBounceVelocity, repulsionForce, repulsionThreshold)

 protected:
  void EnableCollider(bool on) override;

 private:
  struct Captured {
    Ref<Body> body;
    Ref<Collider> collider;
  };
  void Bounce(Body& body, const Separation& touch);
  void PushOut(const Captured& captured);

  Ref<Collider> triggerCollider;
  std::vector<Ref<Body>> sheltered;
  std::vector<Captured> captured;
};

class BubbleShieldSettings : public Settings {
 public:
  float spawnAnimationDelay = 0.2f, spawnTargetDuration = 0.3f;  // seconds
  float shieldZPosition = -5, shieldYOffset = -0.1f;
  DESCRIBE(BubbleShieldSettings, (), spawnAnimationDelay, spawnTargetDuration, shieldZPosition, shieldYOffset)
};

// --- what they tell

struct ShieldImpactContext {
  Ref<TowerShield> Shield;
  Ref<Body> CollidingBody;
  float ImpactDamage = 0;
  Vec2 ImpactPoint{0};
  std::string VfxKey;
};
struct ShieldDestroyedContext {
  Ref<TowerShield> Shield;
};

// --- both kinds

void TowerShield::OnCreated() {
  meshRenderer = object->Get<Renderer>();
  Damageable::OnCreated();
}

Task<> TowerShield::Grow(float delay, float duration) {
  EnableCollider(false);
  object->SetLocalScale(0);
  co_await Seconds(delay);
  co_await Animate(*this, duration, Ease::OutElastic, [this](float scale) { object->SetLocalScale(scale); });
  EnableCollider(true);
  Initialized = true;
}

void TowerShield::Update() {
  Damageable::Update();
  if (currentHpFactor == targetHpFactor) return;
  currentHpFactor = MoveTowards(currentHpFactor, targetHpFactor, damageAnimationRate * Time::Delta());
  meshRenderer->color.a = currentHpFactor;
}

void TowerShield::OnContactBegin(const Contact& contact) {
  Damageable::OnContactBegin(contact);
  if (contact.otherBody && contact.pointCount > 0)
    SendImpactEvent(*contact.otherBody, glm::length(contact.relativeVelocity) * contact.otherBody->Mass(),
                    contact.points[0]);
}

void TowerShield::SendImpactEvent(Body& body, float damage, Vec2 position) {
  MessageBus<ShieldImpactContext>::SendMessage({.Shield = this,
                                                .CollidingBody = &body,
                                                .ImpactDamage = damage,
                                                .ImpactPoint = position,
                                                .VfxKey = impactVfxKey});
}

void TowerShield::OnDamageTaken() { targetHpFactor = hpToTransparencyCurve(currentHp / hp); }
void TowerShield::OnDie(bool outOfBounds) { MessageBus<ShieldDestroyedContext>::SendMessage({.Shield = this}); }

void TowerPhysicalShield::EnableCollider(bool on) { object->Get<Collider>()->SetEnabled(on); }

// --- bubbles

void TowerBubbleShield::OnCreated() {
  TowerShield::OnCreated();
  triggerCollider = object->Get<Collider>();
}

void TowerBubbleShield::EnableCollider(bool on) {
  triggerCollider->SetEnabled(on);
  if (!on) return;
  std::array<Ref<Collider>, 200> buffer;
  for (const Ref<Collider>& inside : Physics::Overlap(*triggerCollider, {}, buffer))
    if (const Ref<Body> body = inside->GetBody()) sheltered.push_back(body);
}

void TowerBubbleShield::OnTriggerEnter(Collider& other) {
  TowerShield::OnTriggerEnter(other);
  const Ref<Body> body = other.object->Get<Body>();
  if (!Initialized || !body || IsIn(body, sheltered)) return;
  const float damage = glm::length(body->Velocity()) * body->Mass();
  TakeDamage(damage);
  if (IsDead()) return;
  const Separation touch = Physics::Separate(*triggerCollider, other);
  if (std::ranges::none_of(captured, [&](const Captured& known) { return known.body == body; }))
    captured.push_back({body, &other});
  Bounce(*body, touch);
  SendImpactEvent(*body, damage, touch.pointA);
}

void TowerBubbleShield::OnTriggerExit(Collider& other) {
  TowerShield::OnTriggerExit(other);
  const Ref<Body> body = other.GetBody();
  std::erase(sheltered, body);
  std::erase_if(captured, [&](const Captured& known) { return known.body == body; });
}

void TowerBubbleShield::Bounce(Body& body, const Separation& touch) {
  const Vec2 velocity = body.Velocity();
  const float speed = std::max(minBounceVelocity, glm::length(velocity));
  const float bounciness = std::max(triggerCollider->Bounciness(), body.Material() ? body.Material()->bounciness : 0);
  body.SetVelocity(Normalized(glm::reflect(velocity, touch.normal)) * speed * bounciness);
}

void TowerBubbleShield::FixedUpdate() {
  TowerShield::FixedUpdate();
  for (const Captured& one : captured)
    if (one.body && one.collider) PushOut(one);
}

void TowerBubbleShield::PushOut(const Captured& captured) {
  const Separation touch = Physics::Separate(*triggerCollider, *captured.collider);
  if (!touch.valid || touch.distance > repulsionThreshold) return;
  const Vec2 center = Flat(object->Position()), nearest = captured.collider->ClosestPoint(center);
  captured.body->PushAt(Normalized(nearest - center) * repulsionForce, nearest);
}

// --- in the room

namespace {

Ref<TowerShield> CreateTowerShield(TowerShieldType shieldType, TowerType towerType) {
  for (const SceneObject* each : Assets::Templates("tower_shields")) {
    const TowerShield& shield = Assets::Component<TowerShield>(each->name);
    const bool bubble = dynamic_cast<const TowerBubbleShield*>(&shield);
    if (shield.towerType == towerType && bubble == (shieldType == TowerShieldType::Bubble)) return &Clone(shield);
  }
  return nullptr;
}

// At least one tower of a room with shields gets one.
class TowerBubbleShieldInitializationSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override {
    const ShieldConfiguration* wanted = mechanics->Get<ShieldConfiguration>();
    if (!wanted || wanted->AllowedShieldTypes.empty()) return;
    IRandom& random = rng->GetRng(SeedType::Room);
    const int count = std::max(random.Next(wanted->SpawnRange.Min, wanted->SpawnRange.Max + 1), 1);
    std::vector<TowerContext> eligible;
    for (const TowerContext& tower : towers->Towers)
      if (IsIn(tower.Tower->TowerType, wanted->AllowedTowerTypes)) eligible.push_back(tower);
    Shuffle(eligible, random);

    for (auto tower = eligible.begin(); tower != eligible.end() && std::ssize(room->Shields) < count; ++tower)
      if (const Ref<TowerShield> shield =
              CreateTowerShield(Random(wanted->AllowedShieldTypes, random), tower->Tower->TowerType))
        Place(*shield, *tower->Slot);
  }

 private:
  void Place(TowerShield& shield, const TowerSlot& slot) {
    const Vec2 place = slot.GetBottom() + Vec2(0, shield.Size().y / 2 + settings->shieldYOffset);
    shield.object->SetPosition(Vec3(place, settings->shieldZPosition));
    shield.Grow(settings->spawnAnimationDelay, settings->spawnTargetDuration);
    room->Shields.push_back(&shield);
  }

  Needs<MechanicConfigurationProvider> mechanics;
  Needs<RoomRngContext> rng;
  Needs<RoomTowerContext> towers;
  Needs<BubbleShieldSettings> settings;
  Needs<RoomShieldContext> room;
};

// For a hero, hitting a shield counts as hitting something. Anything else that hits one is hurt. Broken shields go.
class TowerShieldEventConsumer final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<ShieldImpactContext>::RegisterListener(*this,
                                                      [this](const ShieldImpactContext& impact) { OnImpact(impact); });
    MessageBus<ShieldDestroyedContext>::RegisterListener(*this, [this](const ShieldDestroyedContext& destroyed) {
      std::erase(room->Shields, destroyed.Shield);
      Destroy(*destroyed.Shield->object);
    });
  }

 private:
  void OnImpact(const ShieldImpactContext& impact) {
    const bool showsHit = !impact.VfxKey.empty();
    if (showsHit) vfxPools->Show(impact.VfxKey, Vec3(impact.ImpactPoint, 0));
    const SceneObject& object = *impact.CollidingBody->object;
    if (const Ref<Caster> caster = object.Get<Caster>())
      caster->RegisterCollision(*impact.Shield->object, impact.CollidingBody->Velocity(), impact.ImpactPoint, showsHit);
    if (const Ref<Damageable> damageable = object.Get<Damageable>())
      damage->DealDamage(*damageable, impact.ImpactDamage);
  }

  Needs<RoomShieldContext> room;
  Needs<VfxPoolManager> vfxPools;
  Needs<DamageApplier> damage;
};

}  // namespace

REGISTER(TowerPhysicalShield)
REGISTER(TowerBubbleShield)
REGISTER(BubbleShieldSettings)

ROOM_SYSTEMS(TowerBubbleShieldInitializationSystem)
ROOM_SYSTEMS(TowerShieldEventConsumer)
ROOM_CONTEXTS(RoomShieldContext)

}  // namespace Talvero::Ottrel::Gameplay
