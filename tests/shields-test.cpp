// What protects towers, and who flies over them.
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Worlds/room-mechanics.h"
#include "gameplay/Runtime/Enemies/Jetpacks/jetpacks.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Shields/tower-shields.h"
#include "tests/room.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

// Shields stand at (0, 10) and blocks are thrown at them from x = -5 at the same height. Raise
// enters the shield in the room's list itself and runs for 0.2, twice the time it is given to
// grow, so that it is full-sized before anything flies.
struct ShieldTest : RoomTest {
  TowerShield& Raise(const char* shield) {
    TowerShield& raised = Clone(Assets::Component<TowerShield>(shield), Vec3(0, 10, 0), 0);
    The<RoomShieldContext>().Shields.push_back(&raised);
    raised.Grow(0, 0.1f);
    Run(0.2f);
    return raised;
  }
  // Comes from the left.
  static Block& Throw(float speed) {
    Block& block = Put("stone-small-box", {-5, 10});
    // Plenty of hit points, so that the block outlasts the hit and its motion can be measured
    // afterwards.
    block.SetHp(1000);
    block.GetBody()->SetVelocity({speed, 0});
    return block;
  }
};

TEST_F(ShieldTest, ABubbleThrowsBackWhatComesInAndLeavesAloneWhatItProtects) {
  // The box is put there before the bubble is raised, so it is within from the start and must not
  // be pushed out.
  Block& inside = Put("wood-box", {0, 10});
  const Ref<TowerShield> bubble = &Raise("medium-bubble");
  const Block& thrown = Throw(4);
  Run(1);
  EXPECT_LT(thrown.GetBody()->Velocity().x, -1);
  EXPECT_NEAR(inside.GetBody()->Position().x, 0, 0.01f);
  EXPECT_TRUE(bubble);
}

TEST_F(ShieldTest, AHardHitBreaksABubbleAndGoesOn) {
  // Held as a Ref and not as a plain reference, because the test asks for it after it may have
  // been destroyed.
  const Ref<TowerShield> bubble = &Raise("medium-bubble");
  Block& thrown = Throw(10);
  // Ten times the usual push comes from mass as well as speed: the block must break the bubble and
  // still keep more than 8 of its 10.
  thrown.GetBody()->SetMass(10);
  Run(1);
  EXPECT_GT(thrown.GetBody()->Velocity().x, 8);
  EXPECT_FALSE(bubble);
  EXPECT_TRUE(The<RoomShieldContext>().Shields.empty());
}

TEST_F(ShieldTest, ABellStopsWhatComes) {
  const Ref<TowerShield> bell = &Raise("medium-bell");
  const Block& thrown = Throw(4);
  Run(1);
  // Unhindered, a speed of 4 would take it from -5 to about -1 in this time; staying left of -2.3
  // means that the bell held it.
  EXPECT_LT(thrown.GetBody()->Position().x, -2.3f);
  EXPECT_TRUE(bell);
}

struct JetpackTest : RoomTest {
  // The room adds jetpack and rider as a pair, and the new entry is the last one. Its path is then
  // replaced by one from y = 10 to 13 and back, so that the tests know where it flies.
  JetpackTest() {
    const Ref<TowerSlot> slot = &Clone(Assets::Component<TowerSlot>("floating-tower-slot"), Vec3(0, 10, 0), 0);
    auto& room = The<RoomJetpackContext>();
    room.Add(Assets::Component<Jetpack>("jetpack"), Assets::Component<Enemy>("hills-medium-enemy"), slot, true,
             The<RoomEnemyContext>());
    JetpackContext& flight = room.ActiveJetpacks.back();
    flight.TargetTrajectory.Start = Vec3(0, 10, 0);
    flight.TargetTrajectory.End = Vec3(0, 13, 0);
    flight.TargetTrajectory.PingPong = true;
    flight.TotalTrajectoryTime = 2;
    jetpack = flight.Jetpack;
    rider = flight.AttachedEnemy;
  }

  Ref<Jetpack> jetpack;
  Ref<Enemy> rider;
};

TEST_F(JetpackTest, PatrolsWithItsRider) {
  // The extremes start beyond the path, so the first sample replaces both. Sixty steps of 0.1 make
  // 6, three times the trajectory's 2, which gives it time to come near both ends.
  float lowest = 100, highest = 0;
  for (int i = 0; i < 60; ++i) {
    Run(0.1f);
    lowest = std::min(lowest, rider->object->Position().y);
    highest = std::max(highest, rider->object->Position().y);
  }
  EXPECT_LT(lowest, 11);
  EXPECT_GT(highest, 12);
}

TEST_F(JetpackTest, BothAreDoneForWhenItIsHit) {
  // The count is compared with the one before the hit: losing both jetpack and rider must count as
  // one enemy, not two or none.
  const int killed = The<RoomStats>().EnemiesKilled;
  jetpack->TakeDamage(1000);
  Run(0.1f);
  EXPECT_TRUE(!rider || rider->IsDead());
  Run(4);
  EXPECT_FALSE(jetpack);  // it has flown off and blown up
  EXPECT_EQ(The<RoomStats>().EnemiesKilled, killed + 1);
}

TEST_F(JetpackTest, ARiderWhomACardKillsIsBeatenToo) {
  const int killed = The<RoomStats>().EnemiesKilled;
  rider->InstaKill();
  Run(4);
  EXPECT_FALSE(rider || jetpack);
  EXPECT_EQ(The<RoomStats>().EnemiesKilled, killed + 1);
}

TEST_F(JetpackTest, FliesOffWhenItsRiderAttacks) {
  // The listeners in the room's scope are told directly, so the test needn't wait for the enemy to
  // attack by himself.
  for (const auto& listener : Find<GameplayLifetimeScope>()->GetScope()->GetAll<IEnemyKamikazeListener>())
    listener->OnKamikaze(*rider);
  Run(0.2f);
  // Taken while the jetpack is still there, since it is reached through it. The flame has to
  // outlive its parent, so it must not be destroyed along with it.
  const Ref<PoolableVfx> flame = jetpack->propulsionApplyTransform->GetInChildren<PoolableVfx>();
  ASSERT_TRUE(flame);
  EXPECT_NEAR(flame->object->LocalEulerAngles().z, 0, 0.1f) << "it doesn't come out of the nozzle";
  Run(4);
  EXPECT_TRUE(rider);
  EXPECT_FALSE(jetpack);
  EXPECT_TRUE(flame) << "the next jetpack needs it";
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
