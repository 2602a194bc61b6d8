#include "gameplay/Runtime/Enemies/enemy-projectiles.h"

#include "commons/Runtime/Vfx/vfx.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class EnemyProjectileSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    for (EnemyProjectileContext& thrown : projectiles->Values()) {
      if (thrown.Delay > 0) {
        thrown.Delay -= deltaTime;
        continue;
      }
      const float t = thrown.ElapsedTime += deltaTime;
      if (thrown.Projectile) {
        thrown.Projectile->SetPosition(thrown.LaunchPosition + thrown.LaunchSpeed * t +
                                       Vec2(0, settings->Gravity * t * t / 2));
        thrown.Projectile->SetLocalScale(settings->ScaleCurve(t / thrown.Duration));
      }
      if (t >= thrown.Duration) Arrive(thrown);
    }
  }

 private:
  void Arrive(const EnemyProjectileContext& thrown) {
    if (!thrown.WillMiss) {
      hits->Create({.Damage = thrown.Damage, .Source = thrown.ParentType});
      stats->TotalDamage += thrown.Damage;
      ++stats->EnemyHitCount[thrown.ParentType];
    }
    if (thrown.Projectile) {
      vfxPools->Show(settings->ProjectileDisposeVfx, thrown.Projectile->Position());
      Destroy(*thrown.Projectile);
    }
    projectiles->SafeRemove(thrown);
  }

  Needs<EnemyProjectileQueue> projectiles;
  Needs<DarazDamageQueue> hits;
  Needs<EnemySettings> settings;
  Needs<RoomStats> stats;
  Needs<VfxPoolManager> vfxPools;
};

ROOM_SYSTEMS(EnemyProjectileSystem)
ROOM_QUEUE(EnemyProjectileQueue, 32)

}  // namespace Talvero::Ottrel::Gameplay
