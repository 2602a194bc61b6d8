// The throwing range with the launcher's health at stake: now and then an enemy loses its patience and attacks. Pickups
// mend what it does.
#include "engine/data/describe.h"
#include "engine/random.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

class HealthStage : public Component {
 public:
  FloatRange attackPause;  // seconds
  float chargeTime = 1.8f;
  float pickupPause = 3;  // seconds without a pickup, before the next one may come

  void Update() override {
    if (!Find<GameplayLifetimeScope>()->GetScope()) return;  // the log tells what kept the room from starting
    LetOneAttack();
    if (!FindAll<Pickup>().empty()) untilPickup = pickupPause;
    if ((untilPickup -= Time::Delta()) <= 0) The<IPickupSpawner>().SpawnPickup(*random);
    HealthContext& health = The<ActiveRun>().HealthContext;
    if (health.CurrentHealth > 0) untilRevival = 2;
    if ((untilRevival -= Time::Delta()) <= 0) {  // this scene can't be lost
      health.CurrentHealth = health.MaxHealth;
      The<IDarazHealing>().ShowHealed(health.MaxHealth);
      The<DarazContext>().Daraz->animator->Play("Revive");
    }
  }
  DESCRIBE(HealthStage, (Component), attackPause, chargeTime, pickupPause)

 private:
  template <class T>
  static T& The() {
    return *Find<GameplayLifetimeScope>()->GetScope()->Get<T>();
  }

  void LetOneAttack() {
    untilAttack -= Time::Delta();
    if (untilAttack > chargeTime) return;
    if (!attacker || attacker->IsDead()) {
      const auto& enemies = The<RoomEnemyContext>().Enemies;
      attacker = enemies.empty() || !enemies.front()->GetBody()->Simulated() ? nullptr : enemies.front();
      untilAttack = chargeTime;
      if (attacker) attacker->SetChargingState(EnemyFiringState::Charging);
    } else if (untilAttack > 0) {
      attacker->SetChargeFactor(1 - untilAttack / chargeTime);
    } else {
      The<IEnemyKamikazeController>().Kamikaze(*attacker);
      attacker = nullptr;
      untilAttack = Random::Range(attackPause.Min, attackPause.Max);
    }
  }

  const std::shared_ptr<IRandom> random = RandomFactory().Create();
  Ref<Enemy> attacker;
  float untilAttack = 5, untilPickup = 1, untilRevival = 0;
};

REGISTER(HealthStage)

}  // namespace Talvero::Ottrel::Gameplay
