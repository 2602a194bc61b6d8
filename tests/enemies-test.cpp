// Enemies in a real room: where they sit, their turn after the last throw, how they hit, miss and die.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/application.h"
#include "engine/time.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/bosslets.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Enemies/enemy-projectiles.h"
#include "gameplay/Runtime/Enemies/enemy-spawner.h"
#include "gameplay/Runtime/Enemies/enemy-turn.h"
#include "gameplay/Runtime/Mechanics/bouncing.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"
#include "gameplay/Runtime/Plinko/plinko-slot.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/floating-texts.h"
#include "gameplay/gameplay-scope.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"
#include "tests/in-a-room.h"
#include "tests/make.h"
#include "tests/own-data.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct EnemiesTest : testing::Test {
  EnemiesTest() {
    Application::Close();
    Application::StartHeadless();
    Scenes::Load("Gameplay");
    for (int i = 0; i < 1200 && !IsActive(); ++i) Application::Frame();
    for (const Ref<Enemy>& enemy : The<RoomEnemyContext>().Enemies) Destroy(*enemy->object);
    The<RoomEnemyContext>().Enemies.clear();
  }
  ~EnemiesTest() override { Application::Close(); }

  static bool IsActive() {
    const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
    return room && room->GetScope() && The<GameplayStateHandler>().State() == GameplayState::Active;
  }
  static void Run(float seconds) {
    for (int steps = RoundToInt(seconds / Time::FixedDelta); steps > 0; --steps) Application::Frame(Time::FixedDelta);
  }

  // High above the ground, where nothing moves it.
  static Enemy& Put(std::string_view kind, float x, EnemyFiringState state = EnemyFiringState::Idle) {
    Enemy& enemy = Clone(Assets::Component<Enemy>(kind), Vec3(x, 3, 0), 0);
    enemy.GetBody()->SetGravityScale(0);
    The<RoomEnemyContext>().Add(enemy);
    enemy.SetChargingState(state);
    return enemy;
  }
  static int& Health() { return The<ActiveRun>().HealthContext.CurrentHealth; }
};

constexpr EnemyFiringState Charging = EnemyFiringState::Charging;

TEST_F(EnemiesTest, ThoseWhoChargeAttackAndTheOthersGiveUp) {
  const Ref<Enemy> charging = &Put("hills-medium-enemy", 2, Charging), idle = &Put("hills-small-enemy", 4),
                   stunned = &Put("peaks-large-enemy", 7, Charging), boss = &Put("fair-boss-enemy", 12);
  stunned->StunCounter = 1;
  The<EnemyTurnDelayQueue>().Create({.Delay = 0.5f});
  The<EnemyTurnQueue>().Create({.Duration = 0.3f});
  Run(0.4f);
  EXPECT_TRUE(idle) << "the turn waits while they are intimidated";
  Run(0.6f);
  EXPECT_FALSE(The<EnemyTurnQueue>().Any());
  EXPECT_TRUE(!idle || idle->IsDead());
  EXPECT_TRUE(!stunned || stunned->IsDead());
  EXPECT_TRUE(boss && !boss->IsDead());
  ASSERT_EQ(The<EnemyKamikazeQueue>().Count(), 1);
  EXPECT_EQ(The<EnemyKamikazeQueue>().First()->Enemy, charging);
  EXPECT_EQ(The<RoomEnemyContext>().TurnCount, 1);
  EXPECT_GT(The<RoomEnemyContext>().LastTurnDamage, 0);
}

TEST_F(EnemiesTest, TheirTurnWaitsForTheLastHeroToLand) {
  Put("hills-medium-enemy", 2, Charging);
  Character& hero = *The<ICharacterPool>().Get("carrot");
  hero.characterRigidbody->SetGravityScale(0);
  hero.characterRigidbody->SetSimulated(true);
  hero.object->SetPosition(Vec2(0, 20));
  hero.characterRigidbody->SetVelocity({3, 0});
  The<InFlightCharacterQueue>().Create({.Character = &hero});
  The<EnemyTurnQueue>().Create({.Duration = 0.1f});
  Run(0.5f);
  ASSERT_TRUE(The<EnemyTurnQueue>().Any());
  EXPECT_FALSE(The<EnemyTurnQueue>().First()->Initialized);
  The<InFlightCharacterQueue>().TakeOut(hero);
  Run(Time::FixedDelta);
  The<EnemyTurnDelayQueue>().Create({.Delay = 0.2f});  // a power that the landing has set off
  Run(0.1f);
  EXPECT_FALSE(The<EnemyTurnQueue>().First()->Initialized) << "nobody is warned while it may still win";
  Run(0.4f);
  EXPECT_FALSE(The<EnemyTurnQueue>().Any());
  EXPECT_TRUE(The<EnemyKamikazeQueue>().Any());
}

TEST_F(EnemiesTest, NobodyStaresAtAHeroWhoHasLeftTheRoom) {
  Put("hills-medium-enemy", 2, Charging);
  Character& hero = *The<ICharacterPool>().Get("blowfish");
  The<EnemyTurnDelayQueue>().Create({.Delay = 100, .Caster = &hero});
  The<EnemyTurnQueue>().Create({.Duration = 0.1f});
  Run(0.3f);
  EXPECT_TRUE(The<EnemyTurnQueue>().Any());
  hero.HasEnteredKillZone = true;
  Run(0.3f);
  EXPECT_FALSE(The<EnemyTurnQueue>().Any());
}

TEST_F(EnemiesTest, HitHurtsAndAMissDoesNot) {
  Put("hills-boss-enemy", 12);  // so that the room goes on
  const int before = Health(), killed = The<RoomStats>().EnemiesKilled;
  for (const int damage : {7, 0}) {
    const Ref<Enemy> enemy = &Put("hills-medium-enemy", 3);
    EXPECT_EQ(The<IEnemyKamikazeController>().Kamikaze(*enemy, damage), damage);
    Run(6);
    EXPECT_FALSE(enemy);
    EXPECT_EQ(Health(), before - 7);
  }
  EXPECT_EQ(The<RoomStats>().EnemyHitCount[EnemyType::Medium], 1);
  EXPECT_EQ(The<RoomStats>().EnemiesKilled, killed) << "the player hasn't beaten them";
}

TEST_F(EnemiesTest, AMissIsToldWhereItWentBy) {
  Put("hills-boss-enemy", 12);
  const Ref<Enemy> enemy = &Put("hills-medium-enemy", 3);
  The<IEnemyKamikazeController>().Kamikaze(*enemy, 0);
  Vec2 last{0};
  for (int i = 0; i < 600 && enemy; ++i) {
    last = Flat(enemy->object->Position());
    Application::Frame();
  }
  const Ref<FloatingText> miss = Find<FloatingText>();
  ASSERT_TRUE(miss);
  EXPECT_LT(glm::distance(Flat(miss->object->Position()), last), 0.8f);
}

TEST_F(EnemiesTest, AttackFromRightAboveArrives) {
  Put("hills-boss-enemy", 12);
  const Ref<Enemy> enemy = &Put("hills-small-enemy", The<DarazContext>().Daraz->boxCollider->Bounds().Center().x);
  The<IEnemyKamikazeController>().Kamikaze(*enemy, 3);
  const Vec2 speed = The<EnemyKamikazeQueue>().First()->LaunchSpeed;
  EXPECT_TRUE(std::isfinite(speed.x) && std::isfinite(speed.y));
  Run(4);
  EXPECT_FALSE(enemy);
}

TEST_F(EnemiesTest, WhatTheyThrowHurtsWhereItLands) {
  Put("hills-boss-enemy", 12);
  const int before = Health();
  for (const bool misses : {true, false}) {
    const Ref<SceneObject> stone = &CreateObject("Stone");
    The<EnemyProjectileQueue>().Create(
        {.Projectile = stone, .Damage = 7, .WillMiss = misses, .Delay = 0.1f, .Duration = 0.5f, .LaunchSpeed = {4, 0}});
    Run(0.5f);
    ASSERT_TRUE(stone);
    EXPECT_NEAR(stone->Position().x, 1.6f, 0.2f);
    Run(0.3f);
    EXPECT_FALSE(stone);
    EXPECT_EQ(Health(), misses ? before : before - 7);
    EXPECT_EQ(The<RoomStats>().TotalDamage, misses ? 0 : 7);
  }
}

TEST_F(EnemiesTest, OneThatIsUsedAgainIsAsGoodAsNew) {
  const auto pool = Make<EnemyPool>();
  pool->Initialize();
  int deaths = 0;
  MessageBus<ObjectDestroyedContext>::RegisterListener(*pool, [&](auto&) { ++deaths; });
  for (int life = 1; life <= 2; ++life) {
    Enemy& boss = *pool->GetByAddress("hills-boss-enemy");
    EXPECT_EQ(boss.Hp(), boss.hp);
    EXPECT_EQ(boss.StunCounter, 0);
    EXPECT_EQ(boss.FiringState(), EnemyFiringState::Idle);
    EXPECT_TRUE(boss.GetBody()->Simulated());
    boss.SetChargingState(Charging);
    boss.StunCounter = 2;
    boss.DisablePhysics();
    boss.InstaKill();
    EXPECT_EQ(deaths, life);
    pool->Discard(&boss);
  }
  EXPECT_EQ(FindAll<Enemy>(Inactive::Include).size(), 1u) << "it was the same one";
}

TEST_F(EnemiesTest, TowersShareThem) {
  The<RoomTowerContext>().Towers.clear();
  for (const Ref<EnemySlot>& slot : FindAll<EnemySlot>()) Destroy(*slot);
  for (int i = 0; i < 2; ++i) {
    SceneObject& tower = CreateObject("Tower");
    for (int j = 0; j < 3; ++j) CreateObject("Slot", &tower).Add<EnemySlot>().prioritySlot = j == 0;
    The<RoomTowerContext>().Towers.push_back({.Tower = &tower.Add<Tower>(), .Slot = nullptr});
  }
  const auto& room = dynamic_cast<const RoomRangeConfiguration&>(The<IRoomConfiguration>());
  auto& building = const_cast<RoomRangeConfiguration&>(room).buildingConfiguration;
  const RoomBuildingConfiguration before = building;
  building.EnemySpawnRange = {3, 3};
  building.ExtraTowerEnemySpawnRange = {0, 0};
  const GameplayTaskPtr spawning = The<IEnemySpawner>().SpawnEnemies(The<RoomTowerContext>());
  building = before;
  for (size_t come = 1; come <= 3; ++come) {
    EXPECT_FALSE(spawning->IsDone());
    spawning->Process(0.02f);
    EXPECT_EQ(FindAll<Enemy>().size(), come) << "one a frame";
  }
  EXPECT_TRUE(spawning->IsDone());

  std::vector<size_t> counts;
  for (const TowerContext& tower : The<RoomTowerContext>().Towers) {
    counts.push_back(tower.Tower->object->GetAllInChildren<Enemy>().size());
    EXPECT_FALSE(tower.Tower->object->Children()[0]->GetInChildren<Enemy>()) << "places with priority come last";
  }
  EXPECT_THAT(counts, testing::ElementsAre(2, 1));
}

TEST_F(EnemiesTest, ABossShowsHowHurtHeIs) {
  Enemy& boss = Put("hills-boss-enemy", 8);
  const auto wounds = [&] {
    const auto& all = boss.wounds->Children();
    return std::ranges::count_if(all, [](const SceneObject* one) { return one->ActiveSelf(); });
  };
  boss.TakeDamage(boss.hp * 0.1f);
  EXPECT_EQ(wounds(), 0);
  boss.TakeDamage(boss.hp * 0.1f);
  EXPECT_EQ(wounds(), 1) << "weak hits add up";
  boss.TakeDamage(boss.hp * 0.7f);
  EXPECT_EQ(wounds(), 4);
}

TEST_F(EnemiesTest, ARoofHurtsWhoLiesUnderIt) {
  Put("hills-boss-enemy", 14);  // so that the room goes on
  const Ref<Enemy> enemy = &Put("hills-medium-enemy", 3);
  Run(0.7f);  // for so long nothing it touches hurts it
  Block& roof = Clone(Assets::Component<Block>("wood-beam"), Vec3(3, 5.5f, 0), 0);
  roof.Initialize();
  Run(1);
  EXPECT_FALSE(enemy);
}

TEST_F(EnemiesTest, SomeSkillsHealWithEachDeath) {
  const auto steal = std::make_shared<GainLifeSteal>();
  steal->Factor = 0.1f;
  The<IModifierConsumer>().ConsumeModifier(steal);
  Health() = 10;
  Put("hills-small-enemy", 4).InstaKill();
  EXPECT_EQ(Health(), 10 + The<ActiveRun>().HealthContext.MaxHealth / 10);
}

TEST_F(EnemiesTest, SomeSkillsStunThoseWhoArent) {
  const auto stun = std::make_shared<StunOnRoomStart>();
  stun->Value = 1;
  stun->stunParameters = {.EnemyCount = 2, .DurationTurns = 3};
  The<IModifierConsumer>().ConsumeModifier(stun);
  std::vector<const Enemy*> enemies;
  for (float x = 3; x < 7; ++x) enemies.push_back(&Put("hills-small-enemy", x));
  The<RoomEnemyContext>().Enemies[0]->StunCounter = 1;
  const auto tell = [](GameplayEvent event) {
    for (const auto& listener : Find<GameplayLifetimeScope>()->GetScope()->GetAll<IGameplayEventListener>())
      listener->OnGameplayEvent(event, "");
  };
  tell(GameplayEvent::CardDraw);
  tell(GameplayEvent::RoomStart);
  std::vector<int> stunned;
  for (const Enemy* enemy : enemies) stunned.push_back(enemy->StunCounter);
  EXPECT_THAT(stunned, testing::ElementsAre(1, 3, 3, 0));
}

TEST_F(EnemiesTest, SomeBurstAndTakeOthersAlong) {
  Put("hills-boss-enemy", 14);
  The<SkillStatModifierProvider>().AddModifiers(
      {std::make_shared<FloatStatModifier>("tomato_explode_chance", 1, StatModifierOperation::Set)});
  const Ref<Enemy> first = &Put("hills-small-enemy", 4), second = &Put("hills-small-enemy", 4.8f);
  const int before = The<RoomStats>().EnemiesKilled;
  first->InstaKill();
  Run(0.3f);
  ASSERT_TRUE(first) << "it is whole until its fuse has burnt down";
  EXPECT_FALSE(second->IsDead());
  EXPECT_EQ(The<RoomStats>().EnemiesKilled, before);
  Run(2);
  EXPECT_FALSE(first || second);
  EXPECT_EQ(The<RoomStats>().EnemiesKilled, before + 2);
}

TEST_F(EnemiesTest, BossBreaksIntoBossletsThatPayOnce) {
  BossRoomContext& room = The<BossRoomContext>();
  room.SlotRewards = {{.slot = 0, .reward = {"gold", 40}}};
  CreateObject("Bosslets").Add<BossletSpawnTrigger>().bossletTemplate = &Assets::Component<Bosslet>("bosslet");
  Put("hills-medium-enemy", 0);
  Enemy& boss = Put("hills-boss-enemy", 8);
  boss.object->SetPosition(Vec2(4, 1));
  boss.InstaKill();
  Run(0.04f);
  ASSERT_EQ(room.ActiveBosslets.size(), 5u);
  const Ref<SceneObject> first = room.ActiveBosslets.front();
  const auto gold = [] {
    int sum = 0;
    for (const auto& reward : The<ActiveRun>().AccumulatedRewards) sum += reward.Amount;
    return sum;
  };
  const int before = gold();
  for (int i = 0; i < 2; ++i)
    MessageBus<PlinkoSlotTriggerContext>::SendMessage({.Collider = first->Get<CircleCollider>().TryGet()});
  Run(0.2f);  // time runs slowly now
  EXPECT_EQ(gold(), before + 40);
  Run(16);
  EXPECT_TRUE(room.ActiveBosslets.empty()) << "those who never reach a slot don't keep the room open";
}

struct BossRoomTest : InARoom, OwnData {};  // what players learn here is nothing that other tests should know

TEST_F(BossRoomTest, EveryBossletFallsIntoASlotThatPays) {
  // Heroes have pushed him to an edge of the pit.
  for (const auto& [where, pushed] : {std::pair("1 8 1 1", -3.0f), {"2 9 2 1", 5.5f}, {"3 11 3 1", 5.5f}}) {
    Enter(where);
    int prizes = 0;
    MessageBus<ResourceFoundContext>::RegisterListener(*Find<PlayArea>(), [&](auto&) { ++prizes; });
    Enemy& boss = *The<RoomEnemyContext>().Enemies.at(0);
    boss.object->SetPosition(boss.object->Position() + Vec3(pushed, 0, 0));
    boss.InstaKill();
    const auto& result = The<RoomCompletionContext>().Result;
    for (int i = 0; i < 1200 && !result; ++i) Application::Frame();
    EXPECT_EQ(result, RoomResult::Win);
    EXPECT_EQ(prizes, 5) << where;
    EXPECT_EQ(The<RoomContext>().CameraFocusIndex, 1) << "the camera follows them";

    for (int i = 0; i < 600 && Is(GameplayState::Active); ++i) Application::Frame();
    std::map<std::string, int> won, counted;
    for (const auto& reward : The<ActiveRun>().AccumulatedRewards) won[reward.ResourceId] = reward.Amount;
    for (const Ref<Metagame::Commons::RewardAnchor>& counter : FindAll<Metagame::Commons::RewardAnchor>())
      if (const Ref<RampingText> amount = counter->object->GetInChildren<RampingText>())
        counted[counter->ids[0]] = RoundToInt(amount->TargetValue());
    EXPECT_EQ(counted, won) << "all prizes have arrived before the run ends";
  }
}

TEST_F(BossRoomTest, BrokenBumpersPay) {
  Enter("1 8 1 1");
  const Ref<Bumper> bumper = Find<Bumper>();
  Clone(Assets::Component<Bosslet>("bosslet"), bumper->object->Position() + Vec3(0, 1, 0), 0);
  const auto& won = The<ActiveRun>().AccumulatedRewards;
  EXPECT_TRUE(won.empty());
  for (int i = 0; i < 600 && bumper->object->ActiveSelf(); ++i) Application::Frame();
  EXPECT_TRUE(std::ranges::any_of(FindAll<PoolableVfx>(), [](auto& vfx) { return vfx->Key == "prize-fountain"; }))
      << "what springs out of it is seen";
  Frames(3);
  EXPECT_EQ(won.size(), 1u);
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
