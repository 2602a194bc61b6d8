#include "gameplay/Runtime/Enemies/enemy-turn.h"

#include "commons/Runtime/News/news.h"
#include "engine/input.h"
#include "engine/random.h"
#include "engine/time.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/captors.h"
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

// The room's last throw. What its hero has hit may still win the room as long as it rolls on; but some things never
// come to rest, so nobody waits long. The first moment belongs to his explosion.
class LastThrow final : public virtual Service {
 public:
  bool IsOver(const EnemyTurnContext& turn, float deltaTime) {  // to be asked in each frame
    constexpr float Bang = 0.4f, Patience = 2;                  // seconds
    constexpr float Harmless = 1;                               // metres a second
    if (inFlight->Any()) {
      rolling = 0;
      return false;
    }
    const auto moves = [](const CasterDiscardContext& hero) {  // in the room
      return !hero.Caster->HasEnteredKillZone && glm::length(hero.Caster->characterRigidbody->Velocity()) > Harmless;
    };
    rolling += deltaTime;
    if (turn.Initialized || rolling > Patience) return true;
    return rolling > Bang && !blocks->AnyMoves && !landed->Any(moves);
  }
  float SecondsSinceLanding() const { return rolling; }

 private:
  Needs<InFlightCharacterQueue> inFlight;
  Needs<CasterDiscardQueue> landed;
  Needs<RoomBlockContext> blocks;
  float rolling = 0;  // seconds since the last hero touched something
};

// While enemies fall or things fall on them, the throw may still win, and nobody is warned yet. But some things never
// come to rest.
class AttackWarning final : public virtual Service {
 public:
  bool IsShown() const { return isShown; }
  void Watch(float deltaTime) { atRest = IsAtRest() ? atRest + deltaTime : 0; }
  void ShowInTime(const EnemyTurnContext& turn) {
    constexpr float Calm = 0.35f, Latest = 0.75f;  // seconds, and a part of the turn
    if (isShown || (atRest <= Calm && turn.ElapsedTime <= Latest * turn.Duration)) return;
    isShown = true;
    announcements->ShowAnnouncement(RoomAnnouncementType::IncomingEnemyAttack, "Incoming...");
  }
  void Hide() {
    if (std::exchange(isShown, false)) announcements->HideAnnouncement(RoomAnnouncementType::IncomingEnemyAttack);
  }

 private:
  bool IsAtRest() const {
    return !blocks->AnyMoves && std::ranges::all_of(enemies->Enemies, [](const Ref<Enemy>& enemy) {
      return !enemy || enemy->IsSlowEnoughToFire();
    });
  }

  Needs<RoomEnemyContext> enemies;
  Needs<RoomBlockContext> blocks;
  Lazy<RoomAnnouncementPresenter> announcements;
  float atRest = 0;  // seconds since enemies or blocks moved
  bool isShown = false;
};

// From the warning on time runs faster until the last enemy has arrived, and after a tap faster still. A tap does so
// while things roll on, too, but not in the first moment: that one was meant for the hero. Only the pace changes.
class TurnPace final : public virtual Service {
 public:
  void Update(bool isAttack) {
    constexpr float Usual = 1.5f, Tapped = 3, TooLate = 0.5f;
    if (inFlight->Any() || (!turns->Any() && !isAttack))
      speed.Set(1);
    else if (Input::Tapped() && (isAttack || lastThrow->SecondsSinceLanding() > TooLate))
      speed.Set(Tapped);
    else if (isAttack)
      speed.Set(std::max(speed.Get(), Usual));
  }

 private:
  Needs<EnemyTurnQueue> turns;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<LastThrow> lastThrow;
  Time::Factor speed;
};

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

// Once the last throw is over, those who can attack charge for a while; then they do.
class EnemyTurnSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    EnemyTurnContext* turn = turns->First();
    const bool isAttack = kamikazes->Any() || (turn && warning->IsShown());
    pace->Update(isAttack);
    if (!isAttack) warning->Hide();
    if (!turn) return;
    if (!enemies->AnyLeft()) return turns->Clear();
    warning->Watch(deltaTime);
    if (!lastThrow->IsOver(*turn, deltaTime) || delays->Any()) return;
    if (!std::exchange(turn->Initialized, true)) pickups->DisableAllPickups();
    turn->ElapsedTime += deltaTime;
    warning->ShowInTime(*turn);
    if (turn->ElapsedTime < turn->Duration) return Charge(turn->ElapsedTime / turn->Duration);
    turns->Remove(*turn);
    strike->Begin();
  }

 private:
  void Charge(float progress) {
    for (const Ref<Enemy>& enemy : enemies->Enemies) {
      if (!enemy || enemy->type == EnemyType::Boss) continue;
      if (!CanFire(*enemy)) enemy->SetChargingState(EnemyFiringState::Idle);
      if (enemy->FiringState() == EnemyFiringState::Charging) enemy->SetChargeFactor(progress);
    }
  }

  bool CanFire(const Enemy& enemy) const {
    return enemy.IsSlowEnoughToFire() && enemy.StunCounter <= 0 && !IsHeld(captors, enemy.GetBody());
  }

  Needs<EnemyTurnQueue> turns;
  Needs<EnemyTurnDelayQueue> delays;
  Needs<EnemyKamikazeQueue> kamikazes;
  Needs<RoomEnemyContext> enemies;
  NeedsAll<IRigidbodyCaptor> captors;
  Needs<IPickupDisabler> pickups;
  Needs<LastThrow> lastThrow;
  Needs<AttackWarning> warning;
  Needs<TurnPace> pace;
  Needs<EnemyStrike> strike;
};

// --- what keeps them from attacking

class EnemyTurnDelaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    for (EnemyTurnDelay& delay : delays->Values())
      if ((delay.Delay -= deltaTime) <= 0) delays->SafeRemove(delay);
  }

 private:
  Needs<EnemyTurnDelayQueue> delays;
};

class IntimidateEnemiesApplier final : public EffectApplierBase<IntimidateEnemies> {
 protected:
  void ApplyInternal(const IntimidateEnemies& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override {
    const float delay = parameters->Get(ability.AbilityCastingContext.Id(), effect.Delay);
    if (delay > 0) delays->Create({delay});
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
ROOM_SERVICES(LastThrow, AttackWarning, TurnPace, EnemyStrike)
ROOM_SERVICES(EnemyTurnEventListener, IntimidateEnemiesApplier, StunEnemiesOnEventListener)
ROOM_QUEUE(EnemyTurnQueue, 4)
ROOM_QUEUE(EnemyTurnDelayQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
