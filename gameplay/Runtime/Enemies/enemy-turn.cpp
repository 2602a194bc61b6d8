#include "gameplay/Runtime/Enemies/enemy-turn.h"

#include "commons/Runtime/News/news.h"
#include "engine/random.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Pickups/room-pickups.h"
#include "gameplay/Runtime/Quests/room-quests.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/room-announcement.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class EnemyTurnEventListener final : public GameplayEventListenerBase {
 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override {
    if (UsesAttempts(*room, *gameplay) && stats->ShotsFired == room->NumberOfAttempts)
      turns->Create({.Duration = settings->EnemyTurnDelay});
  }

 private:
  Needs<EnemyTurnQueue> turns;
  Needs<EnemySettings> settings;
  Needs<GameplaySettings> gameplay;
  Needs<RoomContext> room;
  Needs<RoomStats> stats;
};

// --- the turn

// Those who have charged throw themselves at the launcher.
class EnemyStrike final : public virtual Service {
 public:
  void Begin() {
    const RoomDamageConfiguration& forced = room->DamageConfiguration();
    const Attackers attackers = TakeAttackers();
    if (attackers.empty()) return;
    const std::vector<int> points = forced.ForceDamage ? Share(forced.Value, attackers.size()) : std::vector<int>();
    float damage = 0;
    for (size_t i = 0; i < attackers.size(); ++i)
      damage += forced.ForceDamage ? attacks->Kamikaze(*attackers[i], points[i]) : attacks->Kamikaze(*attackers[i]);
    enemies->LastTurnDamage = damage;
    ++enemies->TurnCount;
    GrantSecondWind(damage);
    quests->SendProgress(QuestType::TakeDamage, static_cast<int>(damage));
  }

 private:
  using Attackers = std::vector<Ref<Enemy>>;

  // Those who charge. The others have had their chance.
  Attackers TakeAttackers() const {
    Attackers attackers;
    for (const Ref<Enemy>& enemy : enemies->Enemies) {
      if (!enemy || enemy->IsDead()) continue;
      enemy->TakeStun();
      if (enemy->type == EnemyType::Boss) continue;
      if (enemy->FiringState() == EnemyFiringState::Charging)
        attackers.push_back(enemy);
      else
        enemy->InstaKill();
    }
    return attackers;
  }

  // However many attack, they do so much damage together.
  static std::vector<int> Share(IntRange damage, size_t attackers) {
    std::vector<int> points(attackers);
    for (int left = Random::Range(damage.Min, damage.Max + 1); left > 0; --left)
      ++points[Random::Range(0, static_cast<int>(attackers))];
    return points;
  }

  // Once in a run, what would just be enough to end it isn't.
  void GrantSecondWind(float damage) {
    const auto health = static_cast<float>(run->HealthContext.CurrentHealth);
    if (run->SecondWindUsed || damage <= health || damage > gameplay->secondWindMultiplier * health) return;
    news->Tell(LastWindGranted{});
    secondWind->IsActive = true;
    secondWind->SecondWindHp = Random::Range(1, 11);
  }

  Needs<RoomEnemyContext> enemies;
  Needs<IEnemyKamikazeController> attacks;
  Needs<SecondWindContext> secondWind;
  Needs<ActiveRun> run;
  Needs<IRoomConfiguration> room;
  Needs<GameplaySettings> gameplay;
  Needs<News> news;
  Needs<RoomQuests> quests;
};

// Once the last hero flies no more, those who can attack charge for a while; then they do.
class EnemyTurnSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    EnemyTurnContext* turn = turns->First();
    if (!turn) return;
    if (!enemies->AnyLeft()) return CallOff();
    // A power that the landing sets off asks for its delay later in the same frame.
    const bool mayBegin = !inFlight->Any() && !delays->Any();
    if (!std::exchange(couldBegin, mayBegin) || !mayBegin) return;
    if (!std::exchange(turn->Initialized, true)) Announce();
    turn->ElapsedTime += deltaTime;
    if (turn->ElapsedTime < turn->Duration) return Charge(turn->ElapsedTime / turn->Duration);
    turns->Remove(*turn);
    strike->Begin();
  }

 private:
  void Announce() {
    announcements->ShowAnnouncement(RoomAnnouncementType::IncomingEnemyAttack, "Incoming...");
    pickups->DisableAllPickups();
  }

  void CallOff() {
    announcements->HideAnnouncement(RoomAnnouncementType::IncomingEnemyAttack);
    turns->Clear();
  }

  void Charge(float progress) {
    for (const Ref<Enemy>& enemy : enemies->Enemies) {
      if (!enemy || enemy->type == EnemyType::Boss) continue;
      if (!std::ranges::all_of(requirements, [&](auto& one) { return one->CanFire(*enemy); }))
        enemy->SetChargingState(EnemyFiringState::Idle);
      if (enemy->FiringState() == EnemyFiringState::Charging) enemy->SetChargeFactor(progress);
    }
  }

  Needs<EnemyTurnQueue> turns;
  Needs<EnemyTurnDelayQueue> delays;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<RoomEnemyContext> enemies;
  NeedsAll<IEnemyFireRequirement> requirements;
  Needs<IPickupDisabler> pickups;
  Needs<EnemyStrike> strike;
  Lazy<RoomAnnouncementPresenter> announcements;
  bool couldBegin = false;  // in the frame before
};

// --- what keeps them from attacking

struct EnemyVelocityFireRequirement final : virtual Service, IEnemyFireRequirement {
  bool CanFire(const Enemy& enemy) const override { return enemy.IsSlowEnoughToFire(); }
};

struct EnemyStunFireRequirement final : virtual Service, IEnemyFireRequirement {
  bool CanFire(const Enemy& enemy) const override { return enemy.StunCounter <= 0; }
};

class EnemyTurnDelaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    for (EnemyTurnDelay& delay : delays->Values()) {
      const bool hasLeft = delay.Caster && delay.Caster->HasEnteredKillZone;
      if ((delay.Delay -= deltaTime) <= 0 || hasLeft) delays->SafeRemove(delay);
    }
  }

 private:
  Needs<EnemyTurnDelayQueue> delays;
};

class IntimidateEnemiesApplier final : public EffectApplierBase<IntimidateEnemies> {
 protected:
  void ApplyInternal(const IntimidateEnemies& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override {
    const float delay = parameters->Get(ability.AbilityCastingContext.Id(), effect.Delay);
    if (delay > 0) delays->Create({delay, ability.AbilityCastingContext.Caster});
  }

 private:
  Needs<EnemyTurnDelayQueue> delays;
};

// Skills that stun some enemies when something happens.
class StunEnemiesOnEventListener final : public virtual Service, public IGameplayEventListener {
 public:
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override {
    for (const auto& modifier : modifiers->Active()) {
      const auto* stun = dynamic_cast<const IStunOnEvent*>(modifier.get());
      if (!stun || stun->Event() != event) continue;
      if (static_cast<float>(random->UnseededRng->Next(0, 100)) / 100 <= stun->Value) Stun(stun->stunParameters);
      return;
    }
  }

 private:
  void Stun(const StunEnemyParameters& stun) {
    int left = stun.EnemyCount;
    for (const Ref<Enemy>& enemy : enemies->Enemies) {
      if (left <= 0) return;
      if (!enemy || enemy->StunCounter > 0) continue;
      enemy->StunCounter += stun.DurationTurns;
      --left;
    }
  }

  Needs<RoomEnemyContext> enemies;
  Needs<ModifierCache> modifiers;
  Needs<RoomRngContext> random;
};

ROOM_SYSTEMS(EnemyTurnSystem, EnemyTurnDelaySystem)
ROOM_SERVICES(EnemyVelocityFireRequirement, EnemyStunFireRequirement)
ROOM_SERVICES(EnemyStrike, EnemyTurnEventListener, IntimidateEnemiesApplier, StunEnemiesOnEventListener)
ROOM_QUEUE(EnemyTurnQueue, 4)
ROOM_QUEUE(EnemyTurnDelayQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
