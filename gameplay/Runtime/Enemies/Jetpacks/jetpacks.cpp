#include "gameplay/Runtime/Enemies/Jetpacks/jetpacks.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/geometry.h"
#include "engine/random.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Propulsion/propulsion.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct JetpackDestroyedContext {
  Ref<Gameplay::Jetpack> Jetpack;
};

// A place in the air that a jetpack begins with.
class JetpackSpawnSlot : public Component, public ISlot {
 public:
  AssetReference<Gameplay::Jetpack> jetpack;
  AssetReference<Gameplay::Enemy> enemy;
  bool restrictMovementToSlot = true;
  float size = 4;
  Vec2 GetBottom() const override { return Flat(object->Position()) - Vec2(0, size / 2); }
  float GetHeight() const override { return size; }
  DESCRIBE(JetpackSpawnSlot, (Component), jetpack, enemy, restrictMovementToSlot, size)
};

void Jetpack::Carry(Enemy& enemy) {
  enemy.GetBody()->SetSimulated(false);
  enemy.object->SetLocalPosition(Vec2(0));
  SetHp(enemy.hp);
  Initialized = true;
  enemyPlaceholderCollider->SetEnabled(true);
}

void Jetpack::OnDie(bool outOfBounds) {
  if (!std::exchange(isDestroyed, true)) MessageBus<JetpackDestroyedContext>::SendMessage({.Jetpack = this});
}

void RoomJetpackContext::Add(const Jetpack& plan, const Enemy& rider, const Ref<ISlot>& slot, bool restricted,
                             RoomEnemyContext& enemies) {
  Jetpack& jetpack = Clone(plan, dynamic_cast<Component&>(*slot).object);
  jetpack.object->SetPosition(Vec3(slot->GetCenter(), 0));
  Enemy& enemy = Clone(rider, jetpack.jointAnchor.TryGet());
  enemies.Add(enemy);
  jetpack.Carry(enemy);
  ActiveJetpacks.push_back({.Jetpack = &jetpack,
                            .AttachedEnemy = &enemy,
                            .ContainingSlot = slot,
                            .RestrictMovementToSlot = restricted,
                            .Seed = Random::InCircle()});
}

namespace {

class JetpackSystem final : public GameplaySystemBase {
 public:
  void Initialize() override {
    for (const Ref<JetpackSpawnSlot>& slot : FindAll<JetpackSpawnSlot>())
      room->Add(slot->jetpack.Get(), slot->enemy.Get(), slot, slot->restrictMovementToSlot, *enemies);
    for (const JetpackContext& flight : room->ActiveJetpacks) flight.Jetpack->GetBody()->SetSimulated(false);
    MessageBus<JetpackDestroyedContext>::RegisterListener(
        *this, [this](const JetpackDestroyedContext& destroyed) { KillRider(*destroyed.Jetpack); });
  }

  void OnGameplayStarted() override {
    for (JetpackContext& flight : room->ActiveJetpacks) {
      const Ref<TowerSlot> target = FindTarget(flight);
      const bool travels = target && !flight.RestrictMovementToSlot;
      const ISlot& own = *flight.ContainingSlot;
      AnimationCurveTrajectory& way = flight.TargetTrajectory;
      way.Start = Vec3(travels ? own.GetCenter() : own.GetTop(), 0);
      way.End = Vec3(travels ? target->GetCenter() : own.GetBottom(), 0);
      way.PingPong = true;
      flight.TotalTrajectoryTime = glm::distance(way.Start, way.End) / flight.Jetpack->maximumSpeed;
      flight.Jetpack->GetBody()->SetSimulated(true);
    }
  }

  void FixedUpdate(float fixedDeltaTime) override {
    std::erase_if(room->ActiveJetpacks, [this](const JetpackContext& flight) {
      if (!flight.Jetpack) return true;
      if (flight.AttachedEnemy && !flight.AttachedEnemy->IsDead()) return false;
      if (flight.AttachedEnemy) Drop(*flight.AttachedEnemy);
      FlyAway(*flight.Jetpack);
      return true;
    });
    for (JetpackContext& flight : room->ActiveJetpacks) {
      Orient(*flight.Jetpack, fixedDeltaTime);
      Rumble(flight);
      Patrol(flight, fixedDeltaTime);
    }
  }

 private:
  // --- where to

  // The nearest free place that nothing is in the way to. It is kept free for this one.
  Ref<TowerSlot> FindTarget(const JetpackContext& flight) {
    const Vec2 from = flight.Jetpack->GetBody()->Position();
    const auto distance = [&](const Ref<TowerSlot>& slot) { return glm::distance(slot->GetCenter(), from); };
    std::vector<Ref<TowerSlot>> slots = towers->FreeSlots();
    std::erase_if(slots, [&](const Ref<TowerSlot>& slot) {
      return flight.ContainingSlot == Ref<ISlot>(slot) || !slot->object->Children().empty() ||
             distance(slot) > flight.Jetpack->maxTravelDistance;
    });
    std::ranges::stable_sort(slots, [&](auto& a, auto& b) { return distance(a) < distance(b); });
    for (const Ref<TowerSlot>& slot : slots)
      if (IsWayFree(flight, slot->GetCenter() - from)) {
        towers->OccupiedSlots.push_back(slot);
        return slot;
      }
    return nullptr;
  }

  bool IsWayFree(const JetpackContext& flight, Vec2 way) {
    const Ref<Collider> own = flight.Jetpack->object->Get<Collider>(), rider = flight.AttachedEnemy->GetCollider();
    for (const Ref<Collider>& moved : {own, rider})
      for (const Hit& hit : Physics::Cast(*moved, Normalized(way), glm::length(way), {}, hits))
        if (hit.collider != own && hit.collider != rider && hit.collider->GetBody() != flight.Jetpack->GetBody())
          return false;
    return true;
  }

  // --- with a rider

  void Patrol(JetpackContext& flight, float fixedDeltaTime) {
    constexpr float Near = 0.1f;
    Body& body = *flight.Jetpack->GetBody();
    const Vec2 way = flight.TargetPosition() - body.Position();
    if (!flight.IsMoving && glm::dot(way, way) >= Near) {
      flight.IsMoving = true;
      return;
    }
    if (flight.IsMoving && glm::length(way) >= Near) {
      MoveTowards(flight, way, fixedDeltaTime);
    } else {
      if (!flight.IsMoving) body.SetVelocity(Vec2(0));
      flight.IsMoving = false;
      flight.ThrustDuration = 0;
    }
    flight.ElapsedTime += fixedDeltaTime;
  }

  void MoveTowards(JetpackContext& flight, Vec2 way, float fixedDeltaTime) {
    const Jetpack& jetpack = *flight.Jetpack;
    Body& body = *jetpack.GetBody();
    const float fastest = jetpack.maximumSpeed * jetpack.thrustCurve(flight.ThrustDuration);
    const float speed = std::min(fastest * glm::length(way) / jetpack.brakingRadius, fastest);
    Vec2 change = Normalized(way) * speed - body.Velocity();
    if (glm::length(change) > fastest) change = Normalized(change) * fastest;
    body.Push(change * body.Mass() / fixedDeltaTime);
    flight.ThrustDuration += fixedDeltaTime;
  }

  // It leans into its way.
  static void Orient(const Jetpack& jetpack, float fixedDeltaTime) {
    Body& body = *jetpack.GetBody();
    const float sideways = body.Velocity().x;
    const float tilt = std::copysign(jetpack.xSpeedToTiltCurve(std::abs(sideways)), sideways);
    const float turn = std::remainder(-tilt - body.Rotation(), 360.0f);
    if (std::abs(turn) < 0.1f) return;
    const float most = jetpack.maximumAngularVelocity;
    const float wanted = std::copysign(std::min(most * std::abs(turn) / jetpack.brakingArc, most), turn);
    const float change = std::clamp(wanted - body.AngularVelocity(), -most, most);
    body.Turn(change * ToRadians * body.Inertia() / fixedDeltaTime);
  }

  static void Rumble(JetpackContext& flight) {
    const Jetpack& jetpack = *flight.Jetpack;
    const float time = Time::Now() * jetpack.rumbleFrequency;
    const Vec2 shake(Noise(flight.Seed + Vec2(time, 0)), Noise(flight.Seed + Vec2(0, time)));
    flight.Rumble += (shake * jetpack.rumbleAmplitude - flight.Rumble) * 0.1f;
    jetpack.rumbleTransform->SetLocalPosition(flight.Rumble);
  }

  // --- without

  // It is dead, but its fuse may still burn.
  static void Drop(Enemy& rider) {
    rider.object->SetParent(nullptr);
    rider.GetBody()->SetSimulated(true);
  }

  void FlyAway(Jetpack& jetpack) {
    jetpack.enemyPlaceholderCollider->SetEnabled(false);
    const JetpackPropulsionParameters& thrust = jetpack.propulsionParameters;
    propulsion->Create({.Rigidbody = jetpack.GetBody(),
                        .Duration = thrust.Duration,
                        .Force = thrust.Force,
                        .ForceCurve = thrust.ForceOverTime,
                        .Direction = {0, 1},
                        .Frequency = thrust.Frequency,
                        .MaxRotationAngle = thrust.MaxAngleDelta,
                        .Seed = Random::InCircle(),
                        .Vfx = ShowJet(*vfxPools, thrust.VfxKey, *jetpack.propulsionApplyTransform),
                        .OnComplete = [this, jetpack = Ref<Jetpack>(&jetpack)] {
                          explosions->Execute(jetpack->explosionParameters, jetpack->object->Position(),
                                              jetpack->GetBody());
                          Destroy(*jetpack->object);
                        }});
  }

  void KillRider(Jetpack& jetpack) {
    for (const JetpackContext& flight : room->ActiveJetpacks)
      if (flight.Jetpack == Ref<Jetpack>(&jetpack) && flight.AttachedEnemy) flight.AttachedEnemy->InstaKill();
  }

  Needs<RoomJetpackContext> room;
  Needs<RoomTowerContext> towers;
  Needs<RoomEnemyContext> enemies;
  Needs<PropulsionBodies> propulsion;
  Needs<VfxPoolManager> vfxPools;
  Needs<IExplosionExecutor> explosions;
  std::array<Hit, 10> hits;
};

// An enemy that attacks leaves its jetpack behind.
class JetpackKamikazeListener final : public virtual Service, public IEnemyKamikazeListener {
 public:
  void OnKamikaze(Enemy& enemy) override {
    for (JetpackContext& flight : room->ActiveJetpacks)
      if (flight.AttachedEnemy == Ref<Enemy>(&enemy)) {
        enemy.object->SetParent(nullptr);
        flight.AttachedEnemy = nullptr;
      }
  }

 private:
  Needs<RoomJetpackContext> room;
};

}  // namespace

REGISTER(JetpackPropulsionParameters)
REGISTER(Jetpack)
REGISTER(JetpackSpawnSlot)

ROOM_SYSTEMS(JetpackSystem)
ROOM_SERVICES(JetpackKamikazeListener)
ROOM_CONTEXTS(RoomJetpackContext)

}  // namespace Talvero::Ottrel::Gameplay
