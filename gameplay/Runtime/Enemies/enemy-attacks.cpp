#include "gameplay/Runtime/Enemies/enemy-attacks.h"

#include "commons/Runtime/News/news.h"
#include "engine/lists.h"
#include "engine/random.h"
#include "game-commons/Runtime/Enemies/enemy-damage.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Enemies/enemy-turn.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Power/luck-display.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class EnemyKamikazeController final : public virtual Service, public IEnemyKamikazeController {
 public:
  float Kamikaze(Enemy& enemy) override {
    bool lucky = false;
    const float lot = random->UnseededRng->Next(0.0f, 1.0f);
    const bool misses = luck->LuckCheck(stats->Get<float>(StatIds::MISS_CHANCE), lot, lucky);
    return Decide(enemy, DamageOf(enemy.type), misses, lucky);
  }
  float Kamikaze(Enemy& enemy, int damage) override {
    return Decide(enemy, static_cast<float>(damage), damage <= 0, false);
  }

 private:
  float DamageOf(EnemyType type) const {
    const EnemyDamage* entry = FindBy(&EnemyDamage::EnemyType, type, *enemyDamage);
    return entry ? entry->Damage : 0;
  }

  float Decide(Enemy& enemy, float damage, bool misses, bool lucky) {
    if (misses) news->Tell(AttackMissed{});
    const Box launcher = daraz->Daraz->boxCollider->Bounds();
    const Vec2 from = Flat(enemy.object->Position()), to = misses ? PointBeside(launcher) : PointIn(launcher);

    // The flight's time comes from the way across. Straight down there is none, but the fall takes a moment, too.
    const float way = std::abs(to.x - from.x);
    const float speed =
        settings->DistanceToThrowSpeedCurve(way) + settings->ThrowSpeedNoise.Random(*random->UnseededRng);
    const float seconds = std::max(way / std::max(speed, 0.5f), 0.1f);
    const Vec2 launchSpeed((to.x - from.x) / seconds, (to.y - from.y) / seconds - settings->Gravity * seconds / 2);

    enemy.DisablePhysics();
    attacks->Create({.Enemy = &enemy,
                     .Delay = settings->AttackDelay.Random(*random->UnseededRng),
                     .Duration = seconds,
                     .LaunchPosition = from,
                     .LaunchSpeed = launchSpeed,
                     .Damage = damage,
                     .WillMiss = misses,
                     .LuckyMiss = misses && lucky});
    return damage;
  }

  static Vec2 PointIn(const Box& launcher) {
    return {Random::Range(launcher.min.x, launcher.max.x), Random::Range(launcher.min.y, launcher.max.y)};
  }

  // Over it and further, or right in front of it.
  Vec2 PointBeside(const Box& launcher) const {
    IRandom& chance = *random->UnseededRng;
    const FloatRange range = settings->MissRange;
    Vec2 point = PointIn(launcher);
    const bool over = chance.Next(0, 2) == 1;
    point.y = over ? launcher.max.y + range.Random(chance) : launcher.min.y - range.Random(chance);
    point.x += over ? chance.Next(-range.Max, range.Min) : range.Random(chance);
    return point;
  }

  Needs<EnemyKamikazeQueue> attacks;
  Needs<EnemySettings> settings;
  Needs<RoomRngContext> random;
  Needs<DarazContext> daraz;
  Needs<IStatProvider> stats;
  Needs<News> news;
  Needs<std::vector<EnemyDamage>> enemyDamage;
  Needs<ILuckEvaluator> luck;
};

class EnemyKamikazeSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    for (EnemyKamikazeContext& attack : attacks->Values()) {
      if (attack.Delay > 0) {
        attack.Delay = std::max(attack.Delay - deltaTime, 0.0f);
      } else if (!attack.Enemy || attack.Enemy->IsDead()) {
        attacks->SafeRemove(attack);
      } else {
        if (!std::exchange(attack.Launched, true)) Launch(*attack.Enemy);
        Fly(attack, deltaTime);
        if (attack.ElapsedTime >= attack.Duration) Arrive(attack);
      }
    }
  }

 private:
  void Launch(Enemy& enemy) {
    enemy.PlayAttack();
    for (const auto& listener : listeners) listener->OnKamikaze(enemy);
  }

  // With its back to where it comes from.
  void Fly(EnemyKamikazeContext& attack, float deltaTime) {
    SceneObject& enemy = *attack.Enemy->object;
    attack.ElapsedTime = std::min(attack.ElapsedTime + deltaTime, attack.Duration);
    const float t = attack.ElapsedTime;
    const Vec2 before = Flat(enemy.Position());
    const Vec2 now = attack.LaunchPosition + attack.LaunchSpeed * t + Vec2(0, settings->Gravity * t * t / 2);
    enemy.SetPosition(Vec3(now, FlightZ));
    enemy.SetRight(Lerp(enemy.Right(), -Normalized(now - before), Clamp01(TurningSpeed * deltaTime)));
  }

  void Arrive(const EnemyKamikazeContext& attack) {
    attack.WillMiss ? Miss(attack) : Hit(attack);
    attack.Enemy->InstaKill();
    attacks->SafeRemove(attack);
  }

  void Miss(const EnemyKamikazeContext& attack) {
    const Vec2 place = Flat(attack.Enemy->object->Position());
    texts->Create({.Template = "miss-text", .Position = place});
    const Vec2 above = place + Vec2(0, 1);  // or it would cover "Miss!"
    if (attack.LuckyMiss) lucky->Create({.Position = above, .Delay = 0.25f, .WithFeedback = true});
  }

  void Hit(const EnemyKamikazeContext& attack) {
    const EnemyType type = attack.Enemy->type;
    hits->Create({.Damage = attack.Damage, .Source = type});
    shakes->Create({.Parameters = settings->EnemyHitScreenShake});
    stats->TotalDamage += attack.Damage;
    ++stats->EnemyHitCount[type];
  }

  static constexpr float FlightZ = -2, TurningSpeed = 18;

  Needs<EnemyKamikazeQueue> attacks;
  Needs<EnemySettings> settings;
  NeedsAll<IEnemyKamikazeListener> listeners;
  Needs<DarazDamageQueue> hits;
  Needs<ActiveScreenShakes> shakes;
  Needs<RoomStats> stats;
  Needs<FloatingTextRequests> texts;
  Needs<LuckDisplayQueue> lucky;
};

ROOM_SYSTEMS(EnemyKamikazeSystem)
ROOM_SERVICES(EnemyKamikazeController)
ROOM_QUEUE(EnemyKamikazeQueue, 32)

}  // namespace Talvero::Ottrel::Gameplay
