#include "gameplay/Runtime/Projectiles/guided-projectiles.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/input.h"
#include "engine/random.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class GuidedProjectilesSystem final : public GameplaySystemBase {
 public:
  static constexpr float Damage = 9999;
  void Initialize() override {
    MessageBus<GuidedProjectileTriggerContext>::RegisterListener(
        *this, [this](const GuidedProjectileTriggerContext& rocket) { spawns->Create(rocket); });
  }
  void Update(float deltaTime) override;

 private:
  void Launch(const GuidedProjectileTriggerContext& spawn);
  static bool Fly(GuidedProjectileContext& rocket, float deltaTime);  // false: it has arrived
  template <class T>
  Ref<Damageable> ChooseTarget(const std::vector<Ref<T>>& candidates,
                               const GuidedProjectileTriggerContext& spawn) const;
  void Arrive(const GuidedProjectileContext& rocket);

  Needs<GuidedProjectileSpawns> spawns;
  Needs<GuidedProjectiles> flying;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomBlockContext> blocks;
  Needs<IExplosionExecutor> explosions;
  NeedsRef<PlayArea> playArea;
};

// Goes up in rockets when it breaks.
class GuidedProjectileSpawner : public Breakable {
 public:
  FireworkBlockParameters fireworkBlockParameters;
  DESCRIBE(GuidedProjectileSpawner, (Breakable), fireworkBlockParameters)

 protected:
  void OnDamageTaken() override {}
  void OnDie(bool outOfBounds) override {
    SpawnRockets(fireworkBlockParameters, object->Position());
    Breakable::OnDie(outOfBounds);
  }
};

// To watch them: the space key lets off a volley from each, and they stay whole.
class VolleyTest : public Component {
 public:
  void Update() override {
    if (!Input::WasPressed("Space")) return;
    for (const Ref<GuidedProjectileSpawner>& spawner : FindAll<GuidedProjectileSpawner>())
      SpawnRockets(spawner->fireworkBlockParameters, spawner->object->Position());
  }
  DESCRIBE(VolleyTest, (Component))
};

void SpawnRockets(const FireworkBlockParameters& fireworks, Vec3 position) {
  for (int i = 0; i < fireworks.count; ++i)
    MessageBus<GuidedProjectileTriggerContext>::SendMessage({.ProjectileTemplate = fireworks.projectileTemplate,
                                                             .Delay = fireworks.spawnInterval * static_cast<float>(i),
                                                             .SpawnPosition = position,
                                                             .TrajectoryParameters = fireworks.trajectoryParameters,
                                                             .TravelSpeed = fireworks.travelSpeed,
                                                             .ExplosionParameters = fireworks.endExplosionParameters,
                                                             .RandomTargeting = fireworks.chooseRandomTargets});
}

void GuidedProjectilesSystem::Update(float deltaTime) {
  for (GuidedProjectileTriggerContext& spawn : spawns->Values()) {
    if (spawn.Delay > 0) {
      spawn.Delay -= deltaTime;
      continue;
    }
    Launch(spawn);
    spawns->SafeRemove(spawn);
  }
  for (GuidedProjectileContext& rocket : flying->Values()) {
    if (Fly(rocket, deltaTime)) continue;
    Arrive(rocket);
    flying->SafeRemove(rocket);
  }
}

bool GuidedProjectilesSystem::Fly(GuidedProjectileContext& rocket, float deltaTime) {
  constexpr float Depth = -6;  // in front of everything
  SceneObject& object = *rocket.ProjectileObject;
  if (rocket.Target) rocket.Trajectory.P3 = rocket.Target->object->Position();
  rocket.ElapsedTime += deltaTime;
  const float t = rocket.TravelTime > 0 ? Clamp01(rocket.ElapsedTime / rocket.TravelTime) : 1;
  const Vec2 place = Flat(rocket.Trajectory.GetValue(t)), way = place - Flat(object.Position());
  if (way != Vec2(0)) object.SetRight(way);
  object.SetPosition(Vec3(place, Depth));
  return t < 1;
}

void GuidedProjectilesSystem::Arrive(const GuidedProjectileContext& rocket) {
  if (rocket.Target) rocket.Target->TakeDamage(Damage);
  explosions->Execute(rocket.EndExplosion, rocket.ProjectileObject->Position(), nullptr);
  Destroy(*rocket.ProjectileObject);
}

template <class T>
Ref<Damageable> GuidedProjectilesSystem::ChooseTarget(const std::vector<Ref<T>>& candidates,
                                                      const GuidedProjectileTriggerContext& spawn) const {
  std::vector<Ref<Damageable>> free;
  for (const Ref<T>& candidate : candidates)
    if (candidate &&
        !flying->Any([&](const GuidedProjectileContext& rocket) { return rocket.Target.GetId() == candidate.GetId(); }))
      free.push_back(candidate);
  if (free.empty()) return nullptr;
  if (spawn.RandomTargeting) return free[Random::Range(0, static_cast<int>(free.size()))];
  return *std::ranges::max_element(free, [&](const Ref<Damageable>& a, const Ref<Damageable>& b) {
    const Vec2 from = Flat(spawn.SpawnPosition);
    return glm::distance(from, Flat(a->object->Position())) < glm::distance(from, Flat(b->object->Position()));
  });
}

void GuidedProjectilesSystem::Launch(const GuidedProjectileTriggerContext& spawn) {
  Ref<Damageable> target = ChooseTarget(enemies->Enemies, spawn);
  if (!target) target = ChooseTarget(blocks->Blocks, spawn);
  const Box visible = playArea->levelVisibleBounds->Bounds();
  const Vec2 from = Flat(spawn.SpawnPosition);
  const Vec2 to = target
                      ? target->GetBody()->ClosestPoint(from)
                      : Vec2(Random::Range(visible.min.x, visible.max.x), Random::Range(visible.min.y, visible.max.y));
  const Vec2 control = BezierExtensions::GetBezierControlPoint(spawn.TrajectoryParameters, from, to);
  flying->Create({.ProjectileObject = &Clone(*spawn.ProjectileTemplate, spawn.SpawnPosition, 0),
                  .Target = target,
                  .Trajectory = {Vec3(from, 0), Vec3(control, 0), Vec3(to, 0)},
                  .TravelTime = glm::distance(from, to) / spawn.TravelSpeed,
                  .EndExplosion = spawn.ExplosionParameters});
}

REGISTER(GuidedProjectileSpawner)
REGISTER(VolleyTest)

ROOM_SYSTEMS(GuidedProjectilesSystem)
ROOM_QUEUE(GuidedProjectiles, 10)
ROOM_QUEUE(GuidedProjectileSpawns, 10)

}  // namespace Talvero::Ottrel::Gameplay
