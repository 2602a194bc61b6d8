// What follows when an enemy dies: it is taken out of the room, stains what is near, and does what its kind and the
// player's skills bring about.
#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/Runtime/Enemies/bosslets.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Power/luck-display.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Quests/room-quests.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class EnemyDiscardSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    std::vector<Ref<Enemy>>& all = enemies->Enemies;
    for (size_t i = all.size(); i-- > 0;) {
      if (all[i] && !all[i]->IsDead()) continue;
      const Ref<Enemy> dead = all[i];
      all.erase(all.begin() + i);
      if (dead) Discard(*dead);
    }
  }

 private:
  void Discard(Enemy& enemy) {
    feedback->PlayFeedback(enemy.deathFeedback);
    vfxPools->Show(enemy.deathVfxKey, enemy.object->Position());
    enemy.LeaveSplat();
    const bool beaten = !enemy.HasAttacked();  // or it has only hurt itself
    if (beaten) quests->SendProgress(QuestType::KillTomatoes, 1);
    if (enemy.type == EnemyType::Boss) {
      if (const Ref<BossletSpawnTrigger> trigger = Find<BossletSpawnTrigger>()) trigger->SpawnBosslets(enemy);
      quests->SendProgress(QuestType::KillBosses, 1);
    } else {
      const bool isLast = beaten && !enemies->AnyLeft();
      if (DrawExplosion(enemy, beaten)) return LightFuse(enemy, isLast);
      if (beaten) ++stats->EnemiesKilled;
      if (isLast) closeUp->Show(Flat(enemy.object->Position()), CloseUp::LastEnemy);
    }
    Destroy(*enemy.object);
  }

  // The lot is drawn for everyone, so that the room's chance doesn't depend on how they died.
  bool DrawExplosion(const Enemy& enemy, bool beaten) {
    const float lot = random->GetRng(SeedType::Room).Next(0.0f, 1.0f);
    bool isLucky = false;
    if (!beaten || !luck->LuckCheck(playerStats->Get<float>(StatIds::TOMATO_EXPLODE_CHANCE), lot, isLucky))
      return false;
    if (isLucky) lucky->Create({.Position = Flat(enemy.object->Position()), .WithFeedback = true});
    return true;
  }

  // Until its fuse has burnt down, the enemy stays where it is.
  void LightFuse(Enemy& enemy, bool isLast) {
    if (isLast) closeUp->Follow(*enemy.object);
    const EnemyExplosionSettings& explosion = settings->ExplosionSettings;
    for (const EnemyExplosionFuseSettings& fuse : explosion.FuseSettings)
      if (fuse.EnemyType == enemy.type && explosion.FuseTemplate.TryGet()) {
        Clone(*explosion.FuseTemplate, enemy.object).SetLocalPosition(fuse.PositionOffset);
        break;
      }
    delayed->Create({.Delay = explosion.Delay,
                     .Action =
                         [this, isLast, enemy = Ref(&enemy)] {
                           if (!enemy) return;
                           const Vec3 place = enemy->object->Position();
                           explosions->Execute(settings->ExplosionParameters, place, enemy->GetBody());
                           ++stats->EnemiesKilled;
                           if (isLast) closeUp->Show(Flat(place), CloseUp::LastEnemy);
                           Destroy(*enemy->object);
                         },
                     .Rigidbody = enemy.GetBody()});
  }

  Needs<RoomEnemyContext> enemies;
  Needs<EnemySettings> settings;
  Needs<RoomRngContext> random;
  Needs<IStatProvider> playerStats;
  Needs<ILuckEvaluator> luck;
  Needs<LuckDisplayQueue> lucky;
  Needs<DelayedExecutionQueue> delayed;
  Needs<IExplosionExecutor> explosions;
  Needs<RoomStats> stats;
  Needs<RoomQuests> quests;
  Needs<CloseUp> closeUp;
  Needs<IFeedbackController> feedback;
  Needs<VfxPoolManager> vfxPools;
};

// Stains the blocks near it, and their pieces.
class EnemySplatterListener final : public virtual Service, public IEnemyDeathListener {
 public:
  void OnEnemyDeath(EnemyType type, bool outOfBounds, Vec3 position, Color slime) override {
    const EnemySplatterRange* range = FindBy(&EnemySplatterRange::Type, type, settings->SplatterRanges);
    if (outOfBounds || !range || range->Radius <= 0) return;
    std::array<Ref<Collider>, 50> buffer;
    for (const Ref<Collider>& near : Physics::OverlapCircle(
             Flat(position), range->Radius, {.layers = LayerConstants::BlocksAndFragmentsMask()}, buffer))
      if (const Ref<Breakable> thing = near->object->Get<Breakable>()) thing->AddSplatter(slime);
  }

 private:
  Needs<EnemySettings> settings;
};

class LifestealDispatcher final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<ObjectDestroyedContext>::RegisterListener(*this, [this](const ObjectDestroyedContext& destruction) {
      if (!destruction.Subject->Get<Enemy>()) return;
      if (const auto* steal = modifiers->TryGetModifier<GainLifeSteal>()) healing->HealRelative(steal->Factor);
    });
  }

 private:
  Needs<ModifierCache> modifiers;
  Needs<IDarazHealing> healing;
};

// Enemies have abilities, too: they act where one has died.
class EnemyAbilityCaster final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<EnemyAbilitiesContext>::RegisterListener(*this, [this](const EnemyAbilitiesContext& death) {
      executions->Create({.Duration = death.Effects->duration.baseValue,
                          .Effects = std::make_shared<std::vector<AbilityEffect>>(death.Effects->effects),
                          .ActivationPosition = Flat(death.Enemy->object->Position()),
                          .ActivationReason = ActivationReason::Enemy,
                          .AbilityCastingContext = {.OverrideId = death.Enemy->Id()}});
    });
  }

 private:
  Needs<AbilityExecutionQueue> executions;
};

ROOM_SYSTEMS(EnemyDiscardSystem)
ROOM_SYSTEMS(LifestealDispatcher, EnemyAbilityCaster)
ROOM_SERVICES(EnemySplatterListener)

}  // namespace Talvero::Ottrel::Gameplay
