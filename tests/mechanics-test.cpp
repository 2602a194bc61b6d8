// The pieces of a room that throw, catch and carry.
#include "engine/window.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Blocks/block-replacement.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/aim-line.h"
#include "gameplay/Runtime/Effects/object-scaling.h"
#include "gameplay/Runtime/Gadgets/gadgets.h"
#include "gameplay/Runtime/Mechanics/balloons.h"
#include "gameplay/Runtime/Mechanics/bouncing.h"
#include "gameplay/Runtime/Mechanics/cannon.h"
#include "gameplay/Runtime/Mechanics/joints.h"
#include "gameplay/Runtime/Mechanics/mechanic-configurations.h"
#include "gameplay/Runtime/Mechanics/moving-platforms.h"
#include "gameplay/Runtime/Mechanics/pneumatic-tubes.h"
#include "gameplay/Runtime/Mechanics/portals.h"
#include "gameplay/Runtime/Mechanics/room-wind.h"
#include "gameplay/Runtime/Projectiles/guided-projectiles.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "tests/cast.h"
#include "tests/make.h"
#include "tests/room.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct MechanicsTest : RoomTest {
  template <class T>
  static T& PutMechanic(std::string_view address, Vec2 place, float rotation = 0) {
    return Clone(Assets::Component<T>(address), Vec3(place, 0), rotation);
  }
  static Body& Shoot(Vec2 from, Vec2 velocity) {
    Body& body = *Put("wood-box", from).GetBody();
    body.SetVelocity(velocity);
    return body;
  }
  static float Speed(const Body& body) { return glm::length(body.Velocity()); }
};

TEST_F(MechanicsTest, BeltsShowDevelopersWhereTheyTakeThings) {
  const SceneObject& belt = Clone(Assets::NeedTemplate("belt"), Vec3(0, 20, 0), 0);
  Body& load = *Put("wood-box", {0, 21}).GetBody();
  load.SetGravityScale(1);
  Graphics::ShowColliders(true);
  Run(0.4f);
  const Box solid = belt.Get<Collider>()->Bounds();
  const float right = load.Position().x + 1.9f, surface = solid.max.y;
  ASSERT_GT(right, solid.max.x) << "all outlines are seen, too";
  EXPECT_TRUE(std::ranges::any_of(
      SeenByDevelopers(), [=](Vec2 corner) { return corner.x > right && std::abs(corner.y - surface) < 0.1f; }));
  Graphics::ShowColliders(false);
}

// --- what throws back

TEST_F(MechanicsTest, PadsThrowBackAndShowNoMoreHitsThanTheyCan) {
  BouncePad& pad = PutMechanic<BouncePad>("bounce-pad", {0, 20}, 45);
  Character& hero = PutHero("carrot", {0, 22});
  hero.characterRigidbody->SetVelocity({0, -8});
  Run(0.5f);
  EXPECT_GT(hero.characterRigidbody->Velocity().x, -8 * 1.01f);
  EXPECT_LT(hero.characterRigidbody->Velocity().x, -7) << "it leaves at a right angle, and as fast";
  EXPECT_FALSE(hero.Collided) << "it may still use its power";
  EXPECT_EQ(pad.HitCount(), 1);

  const auto hit = [&](float speed, float mass) {
    Body& other = Shoot({0, 40}, {0, 0});
    other.SetMass(mass);
    pad.OnContactBegin({.otherBody = &other, .relativeVelocity = {0, speed}, .points = {Vec2(0)}, .pointCount = 1});
  };
  hit(5, 1);
  hit(6, 0.4f);
  EXPECT_EQ(pad.HitCount(), 1) << "too slow, too light";
  for (int i = 0; i < 10; ++i) hit(6, 0.5f);
  EXPECT_EQ(pad.HitCount(), BouncePad::MaxHits);
  Run(1);
  EXPECT_EQ(pad.HitCount(), 0);
}

TEST_F(MechanicsTest, ThePreviewBouncesLikeTheHero) {
  PutMechanic<BouncePad>("bounce-pad", {-6.5f, -3.3f});
  const auto point = [](PointerChange change, Vec2 place) {
    Input::Point(change, place * Vec2(Window::Size()));
    Run(0);
  };
  point(PointerChange::Down, {0.4f, 0.5f});
  point(PointerChange::Move, {0.32f, 0.46f});
  Run(1);
  Ref<AimLine> preview;
  for (const Ref<AimLine>& line : FindAll<AimLine>())
    if (line->object->name == "aim-line") preview = line;
  const std::vector<Vec2> expected = preview->lineRenderer->points;
  ASSERT_GT(expected.back().x, -3) << "it goes on behind the pad";

  point(PointerChange::Up, {0.32f, 0.46f});
  float nearest = INFINITY;
  for (int step = 0; step < 100; ++step) {
    Run(0);
    for (const InFlightCharacterContext& flight : The<InFlightCharacterQueue>().Values())
      nearest = std::min(nearest, glm::distance(flight.Character->characterRigidbody->Position(), expected.back()));
  }
  EXPECT_LT(nearest, 0.5f);
}

TEST_F(MechanicsTest, BumpersThrowAtTheirOwnSpeedAndAsOftenAsTheyMay) {
  Bumper& bumper = PutMechanic<Bumper>("bumper", {0, 20});
  bumper.maxHits = 2;
  Body& first = Shoot({-3, 20}, {4, 0});
  Run(1);
  EXPECT_NEAR(first.Velocity().x, -std::min(bumper.speed, 13.0f), 0.1f);
  EXPECT_TRUE(bumper.IsActive());
  Shoot({3, 20}, {-4, 0});
  Run(1);
  EXPECT_FALSE(bumper.IsActive());
}

TEST_F(MechanicsTest, AHeroThatStaysOnAPadHasLanded) {
  PutMechanic<BouncePad>("bounce-pad", {0, 10});
  Character& hero = PutHero("carrot", {0, 10.75f});
  hero.characterRigidbody->SetGravityScale(1);
  The<InFlightCharacterQueue>().Create({.Character = &hero, .FireTime = Time::Now()});
  Run(0.2f);
  EXPECT_TRUE(The<InFlightCharacterQueue>().Any());
  Run(5);
  EXPECT_FALSE(The<InFlightCharacterQueue>().Any());
}

// --- portals

struct PortalTest : MechanicsTest {
  PortalTest() {
    in.pairPortal = &out;
    out.pairPortal = &in;
  }
  Portal& in = PutMechanic<Portal>("portal", {0, 8}, 180);
  Portal& out = PutMechanic<Portal>("portal", {10, 12}, 90);
};

TEST_F(PortalTest, ThingsComeOutAlongTheOtherOneAndNeverSlowly) {
  for (const float speed : {3, 12}) {
    Body& body = Shoot({-2, 8.5f}, {speed, 0});
    Run(1);
    EXPECT_NEAR(body.Velocity().x, 0, 0.01f);
    EXPECT_NEAR(body.Velocity().y, std::max(speed, PortalSystem::SlowestExit), 0.01f);
    EXPECT_NEAR(body.Position().x, 10.5f, 0.1f) << "it leaves beside the middle, as it came";
    EXPECT_GT(body.Position().y, 12);
    Destroy(*body.object);
  }
}

TEST_F(PortalTest, NothingTakesTheSameWayTwiceAtOnce) {
  Body& body = Shoot({-2, 8}, {5, 0});
  Run(0.7f);
  ASSERT_GT(body.Position().y, 12);
  const auto goBack = [&] {
    body.SetPosition({10, 15});
    body.SetVelocity({0, -8});
    Run(0.6f);
  };
  goBack();
  EXPECT_NEAR(body.Position().x, 10, 0.5f) << "it passes";
  Run(1);
  goBack();
  EXPECT_LT(body.Position().x, 0);
}

TEST_F(PortalTest, OneWayCanFollowAnother) {
  out.pairPortal = &PutMechanic<Portal>("portal", {20, 12}, 90);
  const Body& body = Shoot({-2, 8}, {5, 0});
  Run(0.7f);
  EXPECT_NEAR(body.Position().x, 20, 0.5f);
}

TEST_F(PortalTest, CutsFreeWhatHangsTogether) {
  Body &taken = Shoot({-2, 8}, {5, 0}), &left = Shoot({-3.1f, 8}, {5, 0}), &other = Shoot({-4.2f, 8}, {5, 0});
  const auto join = [](Body& a, Body& b) {
    HingeJoint& joint = a.object->Add<HingeJoint>();
    joint.connected = &b;
    joint.Refresh();
    return Ref<HingeJoint>(&joint);
  };
  const Ref<HingeJoint> own = join(taken, left), others = join(left, other);
  KillAllJoints(taken);
  EXPECT_FALSE(own);
  EXPECT_TRUE(others);
  const Ref<HingeJoint> again = join(left, taken);
  Run(0.5f);
  EXPECT_FALSE(again) << "a portal does the same";
}

// --- what catches

struct CannonTest : MechanicsTest {
  Cannon& cannon = PutMechanic<Cannon>("cannon", {0, 20});
  const Vec2 above = Flat(cannon.triggerCollider->object->Position()) + Vec2(0, 2);
};

TEST_F(CannonTest, HoldsAHeroAndFiresIt) {
  Character& hero = PutHero("carrot", above);
  hero.characterRigidbody->SetVelocity({0, -5});
  Run(0.5f);
  const auto& held = The<ActiveCannonQueue>();
  EXPECT_FALSE(hero.object->IsActive());
  EXPECT_TRUE(held.IsCharacterAbilityDisabled(hero));
  Shoot(above, {0, -2});
  Run(0.3f);
  EXPECT_EQ(held.Count(), 1) << "one at a time";

  Run(0.5f);
  EXPECT_FALSE(held.IsCharacterAbilityDisabled(hero));
  EXPECT_GT(hero.characterRigidbody->Velocity().y, 3);
}

TEST_F(CannonTest, StopsAfterItsLastShot) {
  cannon.FireCount = 1;
  const Ref<Body> first = &Shoot(above, {0, -5});
  Run(1.5f);
  EXPECT_GT(first->Velocity().y, 5);
  Destroy(*first->object);
  const Body& second = Shoot(above, {0, -5});
  Run(1.5f);
  EXPECT_TRUE(second.IsActive());
  EXPECT_LT(second.Velocity().y, 5);
}

TEST_F(CannonTest, NothingIsLostWithIt) {
  const Body& box = Shoot(above, {0, -5});
  const Ref<Body> gone = &Shoot({0, 60}, {0, 0});
  The<ActiveCannonQueue>().Create({.Cannon = &cannon, .Body = gone, .TimeToFire = 10});
  Destroy(*gone->object);
  Run(0.6f);
  EXPECT_FALSE(box.IsActive());
  Destroy(*cannon.object);
  Run(0.1f);
  EXPECT_TRUE(box.IsActive());
  EXPECT_FALSE(The<ActiveCannonQueue>().Any());
}

TEST_F(CannonTest, AHeroThatIsTakenAwayIsNotFired) {
  Character& hero = PutHero("carrot", above);
  hero.characterRigidbody->SetVelocity({0, -5});
  Run(0.5f);
  ASSERT_TRUE(The<ActiveCannonQueue>().Any());
  The<CasterDiscardQueue>().Create({.Caster = &hero, .Reason = CasterDiscardReason::Ability});
  Run(2);
  EXPECT_FALSE(hero.object->IsActive());
}

TEST_F(MechanicsTest, TubesBlowThingsOutOneAfterTheOther) {
  PneumaticTube& tube = PutMechanic<PneumaticTube>("tube", {0, 20});
  tube.exitConeAngle = 0;
  std::vector<Body*> boxes;
  for (int i = 0; i < 3; ++i) boxes.push_back(&Shoot({0, 21.5f + 1.2f * i}, {0, -6}));
  Body& tooBig = Shoot({0.3f, 27}, {0, -6});
  tooBig.object->Add<CannotBeSucked>();
  std::vector<float> times(3, 0);
  for (float time = 0; time < 5; time += Time::FixedDelta) {
    Run(0);
    for (int i = 0; i < 3; ++i) {
      if (times[i] > 0 || boxes[i]->Position().x < 4 || !boxes[i]->IsActive()) continue;
      times[i] = time;
      EXPECT_NEAR(boxes[i]->Velocity().y, tube.exitVelocity, 0.1f);
      EXPECT_NEAR(boxes[i]->object->LocalScale().x, 1, 1e-4f);
    }
  }
  EXPECT_NEAR(times[1] - times[0], tube.queueDuration, 0.05f);
  EXPECT_NEAR(times[2] - times[1], tube.queueDuration, 0.05f);
  EXPECT_LT(tooBig.Position().x, 2);
  EXPECT_TRUE(tooBig.IsActive());
}

TEST_F(MechanicsTest, AnAbilityRunsOnUntilItsHeroIsInTheTube) {
  const PneumaticTube& tube = PutMechanic<PneumaticTube>("tube", {0, 20});
  Character& hero = PutHero("carrot", {0, 21.5f});
  hero.characterRigidbody->SetVelocity({0, -6});
  while (hero.characterRigidbody->Simulated()) Run(0);
  const AbilityExecutionContext& ability =
      The<AbilityExecutionQueue>().Create({.Duration = 10,
                                           .Effects = std::make_shared<std::vector<AbilityEffect>>(),
                                           .AbilityCastingContext = {.Caster = &hero}});
  Run(tube.captureDuration + 0.1f);
  const float before = ability.RunningTime;
  EXPECT_NEAR(before, tube.captureDuration, 0.05f);
  Run(0.2f);
  EXPECT_EQ(ability.RunningTime, before);
  Run(2);
  EXPECT_GT(ability.RunningTime, before) << "it goes on behind the tube";
}

TEST_F(MechanicsTest, WhatShrinksOnItsWayIntoATubeComesOutSmall) {
  PutMechanic<PneumaticTube>("tube", {0, 20});
  Body& box = Shoot({0, 22}, {0, -6});
  box.object->SetLocalScale(1.5f);
  while (box.Simulated()) Run(0);
  The<SceneObjectScaling>().Create({.SceneObject = box.object, .StartingScale = Vec3(1.5f), .Duration = 0.1f});
  Run(3);
  EXPECT_TRUE(box.Simulated());
  EXPECT_NEAR(box.object->LocalScale().x, 1, 1e-4f);
}

TEST_F(MechanicsTest, APlinkyJumpsWhenItIsTouched) {
  Bumper& bumper = PutMechanic<Bumper>("bumper", {0, 20});
  SceneObject& object = CreateTemplate("plinky");
  Plinky& original = object.Add<Plinky>();
  original.characterRigidbody = &object.Add<Body>();
  original.circleCollider = &object.Add<CircleCollider>();
  Plinky& plinky = Clone(original);
  plinky.hitAnimator = bumper.hitAnimator;
  Body& other = Shoot({0, 40}, {0, 0});
  plinky.OnContactBegin({.otherBody = &other, .otherObject = other.object, .points = {Vec2(0)}, .pointCount = 1});
  Run(0);
  EXPECT_TRUE(plinky.Collided);
  EXPECT_EQ(bumper.hitAnimator->State(), "BumperHit");
}

TEST_F(MechanicsTest, WhatAKettleThrowsIsMadeBeforeTheRoomBegins) {
  Application::Close();
  Application::StartHeadless();
  Scenes::Load("Range");
  Application::Frame();
  Clone(Assets::NeedTemplate("jam-kettle"), Vec3(0, 20, 0), 0);
  Application::Frame();
  const auto thrown = FindAll<Projectile>(Inactive::Include);
  EXPECT_GE(std::ranges::count_if(thrown, [](const auto& one) { return one->id == "hot-cherry"; }), 10);
}

TEST_F(MechanicsTest, BlocksKnowTheirSize) {
  Block& block = Put("wood-box", {0, 20});
  EXPECT_FLOAT_EQ(GetArea(block), 1);
  block.object->Add<CircleCollider>().SetRadius(1);
  EXPECT_FLOAT_EQ(GetArea(block), 1 + Pi);
}

TEST_F(MechanicsTest, ATubeHoldsTrailsToo) {
  PutMechanic<PneumaticTube>("tube", {0, 20});
  Body& box = Shoot({0, 21.5f}, {0, -6});
  const auto& trail = box.object->Add<TrailRenderer>();
  while (box.Simulated()) Run(0);
  EXPECT_FALSE(trail.enabled);
  Run(3);
  EXPECT_TRUE(box.Simulated());
  EXPECT_TRUE(trail.enabled);
}

// It would block its pool, or come out of the tube again.
TEST_F(MechanicsTest, WhatDiesInATubeComesBackWhole) {
  PutMechanic<PneumaticTube>("tube", {0, 20});
  Block& box = *Shoot({0, 21.5f}, {0, -6}).object->Get<Block>();
  box.fragmentExplosiveForce = 0;
  box.InstaKill();
  const auto pieces = FindAll<Fragment>();
  Run(0.2f);
  EXPECT_FALSE(pieces[0]->GetBody()->Simulated()) << "the tube has it";
  for (const Ref<Fragment>& piece : pieces) piece->InstaKill();
  Run(2);
  EXPECT_TRUE(FindAll<Fragment>().empty());

  Put("wood-box", {0, 8}).InstaKill();
  EXPECT_EQ(FindAll<Fragment>(), pieces);
  for (const Ref<Fragment>& piece : pieces) {
    EXPECT_TRUE(piece->GetBody()->Simulated());
    EXPECT_EQ(piece->object->LocalScale(), Vec3(1));
  }
}

// --- what carries

TEST_F(MechanicsTest, PlatformsGoToAndFroWithoutDrifting) {
  MovingPlatform& platform = PutMechanic<MovingPlatform>("moving-platform", {0, 20});
  platform.distance = 10;
  platform.maxSpeed = 5;
  EXPECT_NEAR(platform.JourneyTime(), 3.2f, 1e-4f);
  MovingPlatformsSystem system;
  system.OnGameplayStarted();
  Block& box = Put("wood-box", {0, 20.85f});
  box.GetBody()->SetGravityScale(1);
  const auto run = [&](float seconds) {
    for (int steps = RoundToInt(seconds / Time::FixedDelta); steps > 0; --steps) {
      system.FixedUpdate(Time::FixedDelta);
      Application::Frame(Time::FixedDelta);
    }
  };
  run(1.6f);
  EXPECT_NEAR(platform.rigidbody2d->Position().x, 5, 0.1f);
  EXPECT_NEAR(platform.rigidbody2d->Velocity().x, 5, 0.05f);
  EXPECT_NEAR(box.GetBody()->Position().x, 5, 1) << "it rides along";
  run(1.6f + 10 * 6.4f);
  EXPECT_NEAR(platform.rigidbody2d->Position().x, 10, 0.01f);
}

TEST_F(MechanicsTest, ABrokenJointTakesItsTrackerAlong) {
  Body& box = Shoot({0, 20}, {0, 0});
  HingeJoint& joint = box.object->Add<HingeJoint>();
  SceneObject& rope = CreateObject("rope");
  auto& tracker = rope.Add<AnchoredJointBreakTracker>();
  tracker.trackedJoint = &joint;
  tracker.breakVfxKey = "wood-shatter";
  const Ref<SceneObject> left = &rope;
  Run(0.1f);
  EXPECT_TRUE(left);
  Destroy(joint);
  Run(0.1f);
  EXPECT_FALSE(left);
  const auto shown = FindAll<PoolableVfx>();
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_NEAR(shown[0]->object->Position().y, 20, 0.01f);
}

// --- balloons

struct BalloonTest : MechanicsTest {
  void Pop(Component& balloon) {
    Character& hero = PutHero("carrot", Flat(balloon.object->Position()) - Vec2(2, 0));
    hero.characterRigidbody->SetVelocity({10, 0});
    Run(0.4f);
  }
};

TEST_F(BalloonTest, GoldIsKeptForTheRunAndFoundOnce) {
  BalloonGold& balloon = PutMechanic<BalloonGold>("gold-balloon", {0, 10});
  Pop(balloon);
  Pop(balloon);
  EXPECT_THAT(The<ActiveRun>().AccumulatedRewards, testing::ElementsAre(ResourceAmount{"gold", balloon.goldAmount}));
  PutMechanic<BalloonGold>("gold-balloon", {0, 14});
  Shoot({-2, 14}, {10, 0});
  Run(0.4f);
  ASSERT_EQ(The<ActiveRun>().AccumulatedRewards.size(), 1u);
  EXPECT_EQ(The<ActiveRun>().AccumulatedRewards[0].Amount, 2 * balloon.goldAmount);

  for (const char* layer : {"Enemies", "Fragments"}) {
    const int before = The<ActiveRun>().AccumulatedRewards[0].Amount;
    PutMechanic<BalloonGold>("gold-balloon", {0, 18});
    SceneObject& anything = CreateObject("Anything");
    anything.SetLayer(Layers::Find(layer));
    anything.SetPosition(Vec2(-2, 18));
    anything.Add<CircleCollider>();
    anything.Add<Body>().SetVelocity({10, 0});
    Run(0.4f);
    EXPECT_EQ(The<ActiveRun>().AccumulatedRewards[0].Amount, before + balloon.goldAmount) << layer;
  }
}

TEST_F(BalloonTest, ThingsFloatForAWhileAndAreThenAsHeavyAsBefore) {
  BalloonGravity& balloon = PutMechanic<BalloonGravity>("feather-balloon", {0, 10});
  balloon.minDurationSeconds = balloon.maxDurationSeconds = 1;
  const Ref<Body> heavy = Put("wood-box", {1.5f, 11}).GetBody(), light = Put("wood-box", {1.5f, 13}).GetBody(),
                  far = Put("wood-box", {8, 10}).GetBody();
  const std::vector<std::pair<Ref<Body>, float>> before = {{heavy, 1}, {light, 0.1f}, {far, 1}};
  for (const auto& [body, scale] : before) body->SetGravityScale(scale);
  Pop(balloon);
  EXPECT_EQ(heavy->GravityScale(), balloon.gravityScaleDuringEffect);
  EXPECT_EQ(light->GravityScale(), 0.1f);
  EXPECT_EQ(far->GravityScale(), 1);
  Run(1);
  for (const auto& [body, scale] : before) EXPECT_EQ(body->GravityScale(), scale);
}

TEST_F(BalloonTest, TwoBalloonsLetThingsFloatLongerButNotForEver) {
  const Vec2 gravity = Physics::Gravity();
  Physics::SetGravity(Vec2(0));  // it stays out of the heroes' way
  const Ref<Body> box = Put("wood-box", {1.5f, 12}).GetBody();
  box->SetGravityScale(1);
  for (const float x : {0, 3}) {
    BalloonGravity& balloon = PutMechanic<BalloonGravity>("feather-balloon", {x, 10});
    balloon.minDurationSeconds = balloon.maxDurationSeconds = 1;
    Pop(balloon);
    Run(0.5f);
    EXPECT_LT(box->GravityScale(), 1) << "the second one adds its time";
    box->SetGravityScale(2);  // something makes it heavy meanwhile
  }
  Run(1);
  EXPECT_EQ(box->GravityScale(), 1);
  Physics::SetGravity(gravity);
}

// Whichever of the two begins or ends first.
TEST_F(BalloonTest, AHeroWithAPowerIsAsHeavyAsBeforeAfterAll) {
  for (const bool powerFirst : {true, false})
    for (const float powerLasts : {0.7f, 2.0f}) {
      BalloonGravity& balloon = PutMechanic<BalloonGravity>("feather-balloon", {0, 20});
      balloon.minDurationSeconds = balloon.maxDurationSeconds = 1;
      Character& hero = PutHero("coconut", {0, 23});
      Body& body = *hero.characterRigidbody;
      body.SetGravityScale(1);
      const auto use = [&] {
        AbilityTest::Cast(hero, powerLasts,
                          {AbilityTest::Effect<SetGravityMultiplier>(
                              AbilityLifecycle::Activation, [](auto& effect) { effect.gravityMultiplier = 0.1f; })});
      };
      if (powerFirst) use();
      Pop(balloon);
      if (!powerFirst) use();
      Run(0.1f);
      EXPECT_LT(body.GravityScale(), 1);
      Run(2);
      EXPECT_EQ(body.GravityScale(), 1) << powerFirst << " " << powerLasts;
    }
}

// --- what happens as a room begins

struct RoomStartTest : MechanicsTest {
  template <class T>
  static std::shared_ptr<T> Shared() {
    return Find<GameplayLifetimeScope>()->GetScope()->Get<T>();
  }
};

TEST_F(RoomStartTest, WindPushesEachThingOnce) {
  const FloatRange strength = The<RoomWindSettings>().windStrength;
  const Ref<Body> box = Put("wood-box", {0, 5}).GetBody(), iron = Put("iron-box", {3, 0}).GetBody();
  iron->SetType(BodyType::Kinematic);
  const auto blow = [&] {
    The<RoomWindModifierApplier>().Apply();
    Run(The<RoomWindSettings>().duration + 0.1f);
  };
  blow();
  EXPECT_EQ(box->Velocity().x, 0) << "only where a modifier says so";
  The<ModifierCache>().AddModifier(std::make_shared<RoomHasWind>());
  blow();
  const float push = box->Velocity().x * box->Mass();
  EXPECT_GE(push, strength.Min * 0.9f);
  EXPECT_LE(push, strength.Max);
  EXPECT_EQ(iron->Velocity().x, 0);

  The<RoomWindSettings>().leftToRight = false;
  blow();
  The<RoomWindSettings>().leftToRight = true;
  EXPECT_LT(box->Velocity().x * box->Mass(), push - strength.Min * 0.9f) << "the other way";
}

TEST_F(RoomStartTest, BlocksBecomeDangerousOneInEachTowerAtATime) {
  const auto room = std::make_shared<RoomRangeConfiguration>();
  const auto replacement =
      Make<RoomBlockReplacementSystem>(room, Shared<RoomRngContext>(), Shared<IBlockMaterialSwapper>());
  const Tower* towers[] = {&Clone(Assets::Component<Tower>("tower-hut"), Vec3(-5, 5, 0), 0),
                           &Clone(Assets::Component<Tower>("tower-hut"), Vec3(5, 5, 0), 0)};
  const auto count = [&](int tower, BlockMaterial material) {
    const auto& blocks = towers[tower]->Blocks();
    return std::ranges::count_if(blocks, [&](auto& block) { return As<Block>(block)->blockMaterial == material; });
  };
  replacement->OnGameplayStart();
  EXPECT_EQ(count(0, BlockMaterial::Explosive), 0);
  room->buildingConfiguration.ExplosiveBlockRange = {3, 3};
  room->buildingConfiguration.FireworkBlockRange = {2, 2};
  replacement->OnGameplayStart();
  EXPECT_EQ(count(0, BlockMaterial::Explosive), 2);
  EXPECT_EQ(count(1, BlockMaterial::Explosive), 1);
  EXPECT_EQ(count(0, BlockMaterial::Fireworks), 1);
  EXPECT_EQ(count(1, BlockMaterial::Fireworks), 1);

  room->buildingConfiguration.ExplosiveBlockRange = {1000, 1000};  // more than there are
  replacement->OnGameplayStart();
  EXPECT_EQ(count(0, BlockMaterial::Wood) + count(0, BlockMaterial::Cardboard), 0);
}

TEST_F(RoomStartTest, TowersAreSeenPieceByPiece) {
  const Ref<Tower> tower = &Clone(Assets::Component<Tower>("tower-hut"), Vec3(0, 5, 0), 0);
  const auto parts = tower->object->GetAllInChildren<Renderer>();
  const auto seen = [&] { return std::ranges::count_if(parts, [](auto& part) { return part->IsActive(); }); };
  const GameplayTaskPtr building = The<TowerBuilder>().Build(*tower);
  EXPECT_EQ(seen(), 0);
  building->Process(The<TowerBuildingConfiguration>().buildTimePerTower / 2);
  EXPECT_GT(seen(), 0);
  EXPECT_LT(seen(), std::ssize(parts));
  while (!building->IsDone()) building->Process(0.1f);
  EXPECT_EQ(seen(), std::ssize(parts));
}

TEST_F(MechanicsTest, ABarrelOfRocketsGoesUpOnce) {
  auto& barrel = Clone(Assets::NeedTemplate("rocket-barrel"), Vec3(0, 10, 0), 0);
  barrel.Get<Damageable>()->TakeDamage(1);
  EXPECT_EQ(The<GuidedProjectileSpawns>().Count(), 0);
  barrel.Get<Damageable>()->TakeDamage(1);
  EXPECT_EQ(The<GuidedProjectileSpawns>().Count(), 3);
  Run(0.05f);
  EXPECT_EQ(The<GuidedProjectiles>().Count(), 1);
}

struct EventWithShields final : virtual Service, IGameplayEventRunConfiguration {
  std::vector<std::shared_ptr<IMechanicConfigurationCollection>> own{std::make_shared<ShieldConfigurationCollection>()};
  const std::vector<std::shared_ptr<IMechanicConfigurationCollection>>& MechanicCollections() const override {
    return own;
  }
};

TEST(MechanicConfigurations, AnEventHasItsOwnOnly) {
  const auto shields = std::make_shared<ShieldConfigurationCollection>();
  shields->configurations = {{.WorldNumbers = {1}, .Rooms = {{{1, 9}, {}, true}}}};
  const auto run = std::make_shared<ActiveRun>();
  const auto room = std::make_shared<RoomContext>();
  EXPECT_TRUE(Make<MechanicConfigurationProvider>(run, room, shields)->Get<ShieldConfiguration>());
  EXPECT_FALSE(Make<MechanicConfigurationProvider>(run, room, shields, std::make_shared<EventWithShields>())
                   ->Get<ShieldConfiguration>());
}

TEST(MechanicConfigurations, HoldForRoomsOfAWorld) {
  ShieldConfigurationCollection collection;
  collection.configurations = {{.WorldNumbers = {1, 2}, .Rooms = {{{3, 5}, {.SpawnRange = {1, 1}}, false}}},
                               {.WorldNumbers = {2}, .Rooms = {{{1, 9}, {.SpawnRange = {2, 2}}, true}}}};
  const auto found = [&](int world, int room, RoomType type = RoomType::Normal) {
    const auto* shields = FindConfiguration<ShieldConfiguration>(collection, world, room, type);
    return shields ? shields->SpawnRange.Min : 0;
  };
  EXPECT_EQ(found(1, 2), 0);
  EXPECT_EQ(found(1, 3), 1);
  EXPECT_EQ(found(2, 5), 1);
  EXPECT_EQ(found(2, 6), 2) << "another entry of the same world";
  EXPECT_EQ(found(2, 6, RoomType::BossSubRoom), 2);
  EXPECT_EQ(found(2, 5, RoomType::BossSubRoom), 0) << "the first one decides";
  EXPECT_EQ(found(3, 5), 0);
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
