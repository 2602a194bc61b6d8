#include "gameplay/Runtime/Rooms/room-outcome.h"

#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Enemies/enemy-turn.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rooms/revive-offer.h"
#include "gameplay/Runtime/Rooms/win-sequence.h"
#include "gameplay/Runtime/Skills/skill-points.h"
#include "gameplay/Runtime/Turns/turn-evaluator.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

bool UsesAttempts(const RoomContext& room, const GameplaySettings& settings) {
  return settings.useAttempts && (room.Type == RoomType::Normal || room.Type == RoomType::BossSubRoom);
}

bool IsStrike(const RoomContext& room, const GameplaySettings& settings, const RoomStats& stats) {
  return UsesAttempts(room, settings) && stats.TotalDamage <= 0 && stats.ShotsFired < room.NumberOfAttempts;
}

// --- winning

class RoomWinSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    if (completion->Result || run->HealthContext.CurrentHealth <= 0 || attacks->Any()) return;
    if (boss->HaveSpawnedBosslets) KeepBeatenBoss();
    if (reviveOffer->IsOpen() || !HaveWonRoom() || executions->Any() || skillChoices->Count > 0) return;
    completion->Result = RoomResult::Win;
    if (IsStrike(*room, *settings, *stats))
      for (const ResourceAmount& reward : rewards->roomRewards) accumulator->Update(reward);
    keeper->KeepWonRoom();
    winSequence->ExecuteWinSequence();
  }

 private:
  // His treasure still falls: the room is kept as he bursts, and again with each prize.
  void KeepBeatenBoss() {
    if (kept == run->AccumulatedRewards) return;
    kept = run->AccumulatedRewards;
    keeper->KeepWonRoom();
  }

  bool HaveWonRoom() const {
    if (room->Type == RoomType::BossRoom) return boss->HaveSpawnedBosslets && boss->ActiveBosslets.empty();
    return !enemies->AnyLeft() || HaveReachedAttemptedShots();
  }

  // All throws are thrown, and the enemies have done what they could.
  bool HaveReachedAttemptedShots() const {
    return UsesAttempts(*room, *settings) && stats->ShotsFired >= room->NumberOfAttempts && !turn->IsTurnActive() &&
           !enemyTurn->Any();
  }

  Needs<RoomCompletionContext> completion;
  Needs<ActiveRun> run;
  Needs<RoomContext> room;
  Needs<BossRoomContext> boss;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomStats> stats;
  Needs<GameplaySettings> settings;
  Needs<TurnEvaluator> turn;
  Needs<EnemyTurnQueue> enemyTurn;
  Needs<EnemyKamikazeQueue> attacks;
  Needs<AbilityExecutionQueue> executions;
  Needs<ActiveSkillChoices> skillChoices;
  Needs<ReviveOffer> reviveOffer;
  Needs<WinSequenceController> winSequence;
  Needs<RewardConfigurations> rewards;
  Needs<ResourceAccumulator> accumulator;
  Lazy<IWonRoomKeeper> keeper;
  std::optional<EarnedResources> kept;  // with a beaten boss
};

// --- losing

class RoomLoseSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    if (completion->Result) return;
    if (run->HealthContext.CurrentHealth > 0) return reviveOffer->CloseIfDecided();
    if (attacks->Any()) return;  // all of them arrive first
    if (completion->LossDelay > 0) {
      completion->LossDelay -= deltaTime;
    } else if (!Revive() && !reviveOffer->HoldsLoss()) {
      completion->Result = RoomResult::Lose;
      for (const auto& handler : handlers) handler->HandleRoomLoss();
    }
  }

 private:
  // With the revive that was granted last.
  bool Revive() {
    HealthContext& health = run->HealthContext;
    if (health.PendingRevives.empty()) return false;
    const PendingRevive revive = health.PendingRevives.back();
    health.PendingRevives.pop_back();
    const int before = std::exchange(health.CurrentHealth, HealthFromRevive(health, revive.HealthRestoreFraction));
    health.Shield += revive.ShieldAmount;
    if (daraz->Daraz) {
      healing->ShowHealed(health.CurrentHealth - before);
      daraz->Daraz->animator->Play("Revive");
    }
    reviveOffer->Close();
    return true;
  }

  Needs<RoomCompletionContext> completion;
  Needs<ActiveRun> run;
  Needs<DarazContext> daraz;
  Needs<IDarazHealing> healing;
  Needs<EnemyKamikazeQueue> attacks;
  Needs<ReviveOffer> reviveOffer;
  NeedsAll<IRoomLoseHandler> handlers;
};

ROOM_SYSTEMS(RoomWinSystem, RoomLoseSystem)
ROOM_CONTEXTS(RoomCompletionContext, BossRoomContext)

}  // namespace Talvero::Ottrel::Gameplay
