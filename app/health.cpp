// The throwing range with the launcher's health at stake. As long as enemies have no turn of their own, one of them
// spits at the launcher now and then; pickups mend it.
#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/describe.h"
#include "engine/random.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

class HealthStage : public Component {
 public:
  Ref<SceneObject> blob;         // what is spat
  FloatRange spitPause, damage;  // seconds; of each blob
  float pickupPause = 3;         // seconds without a pickup, before the next one may come

  void Update() override {
    if (!Find<GameplayLifetimeScope>()->GetScope()) return;  // the log tells what kept the room from starting
    MoveBlob();
    if ((untilSpit -= Time::Delta()) <= 0) Spit();
    if (!FindAll<Pickup>().empty()) untilPickup = pickupPause;
    if ((untilPickup -= Time::Delta()) <= 0) The<IPickupSpawner>().SpawnPickup(*random);
    if (The<ActiveRun>().HealthContext.CurrentHealth > 0) untilRevival = 2;
    if ((untilRevival -= Time::Delta()) <= 0) {  // nobody loses here
      The<IDarazHealing>().HealRelative(1);
      The<DarazContext>().Daraz->animator->Trigger("Revive");
    }
  }
  DESCRIBE(HealthStage, (Component), blob, spitPause, damage, pickupPause)

 private:
  static constexpr float FlightSeconds = 1.1f, BowHeight = 9;

  template <class T>
  static T& The() {
    return *Find<GameplayLifetimeScope>()->GetScope()->Get<T>();
  }

  void Spit() {
    untilSpit = Random::Range(spitPause.Min, spitPause.Max);
    for (const Ref<Enemy>& enemy : The<RoomEnemyContext>().Enemies) {
      if (!enemy || !enemy->object->IsActive()) continue;
      const Vec3 from = enemy->object->Position(), to(The<DarazContext>().Daraz->boxCollider->Bounds().Center(), 0);
      way = {from, (from + to) / 2.0f + Vec3(0, BowHeight, 0), to};
      flown = 0;
      return blob->SetActive(true);
    }
  }

  void MoveBlob() {
    if (!blob->ActiveSelf()) return;
    flown += Time::Delta() / FlightSeconds;
    blob->SetPosition(way.GetValue(flown));
    if (flown < 1) return;
    blob->SetActive(false);
    The<IVfxPoolManager>().Show("slime-splash", way.P3);
    if (Random::Value() < The<IStatProvider>().Get<float>(StatIds::MISS_CHANCE))
      The<FloatingTextRequests>().Create({.Template = "miss-text", .Position = Flat(way.P3)});
    else
      The<DarazDamageQueue>().Create({.Damage = Random::Range(damage.Min, damage.Max)});
  }

  const std::shared_ptr<IRandom> random = RandomFactory().Create();
  QuadraticBezierTrajectory way;
  float flown = 0;  // 0..1
  float untilSpit = 4, untilPickup = 1, untilRevival = 0;
};

REGISTER(HealthStage)

}  // namespace Talvero::Ottrel::Gameplay
