// One shot, from the finger to the hero's return: aiming, throws and their copies, the preview, flight, and the camera.
#include <gmock/gmock.h>

#include <sstream>

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/files.h"
#include "engine/window.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Stats/timed-stat-modifiers.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Camera/camera.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/character-captures.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Characters/cooldowns.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Characters/passing-heroes.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Daraz/trajectory-preview.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Ftue/forced-characters.h"
#include "gameplay/Runtime/Physics/kill-zones.h"
#include "gameplay/Runtime/Rooms/win-sequence.h"
#include "gameplay/Runtime/UI/hud.h"
#include "tests/in-the-range.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

using testing::ElementsAre;

struct LauncherTest : InTheRange {
  LauncherTest() {
    while (!The<RoomEnemyContext>().AnyLeft()) Step();  // until the towers stand
    Step();
  }
  ~LauncherTest() override {
    The<TimedStatModifiersRepository>().DeleteAll();
    Application::Close();
    Assets::Open(Files::Content());  // without what the test has changed
  }

  static void Step(int count = 1) {
    for (; count > 0; --count) Application::Frame(Time::FixedDelta);
  }
  static void Wait(float seconds) { Step(RoundToInt(seconds / Time::FixedDelta)); }

  // A finger on the view, which goes from 0 to 1 and begins at the lower left.
  static void Point(PointerChange change, Vec2 place, int finger = 0) {
    Input::Point(change, Vec2(place.x, 1 - place.y) * Window::Size(), finger);
    Step();
  }
  static void Pull(Vec2 press, Vec2 place, int finger = 0) {
    Point(PointerChange::Down, press, finger);
    Point(PointerChange::Move, place, finger);
  }
  static void Throw(Vec2 press, Vec2 finger) {
    Pull(press, finger);
    Point(PointerChange::Up, finger);
  }
  static std::optional<Vec2> Aim() { return The<ActiveAimContext>().ActiveAim; }

  static void Load(const std::string& hero) {
    The<DarazLoadingQueue>().Create({.CharacterId = hero});
    Step(2);
  }
  static Character& Loaded() { return *The<DarazContext>().LoadedCharacter; }
  static void AddToStat(std::string_view stat, int amount, std::string_view hero) {
    const auto more = std::make_shared<TimedStatModifierReward>();
    more->span = std::chrono::hours(1);
    more->statModifier = std::make_shared<IntStatModifier>(stat, amount, StatModifierOperation::Additive, hero);
    The<TimedStatRewardClaimer>().ClaimAsync(more);
  }
};

MATCHER_P2(Near, place, most, "") { return glm::distance(Vec2(arg), Vec2(place)) <= most; }

// --- aiming

struct AimingTest : LauncherTest {
  AimingTest() {
    settings.PullCurve = Curve::Linear(0, 1);
    settings.AngleRemappingCurve = Curve::Linear({-90, -90}, {90, 90});
    settings.MaxPullFactorLeft = 0.1f;
    settings.MaxPullFactorRight = 0.2f;
    settings.VerticalAimMultiplierLeft = 0.5f;
    settings.VerticalAimMultiplierRight = 0.25f;
  }
  DarazGameplaySettings& settings = The<DarazGameplaySettings>();
};

TEST_F(AimingTest, TheThrowGoesAgainstTheDrag) {
  const float square = 16.0f / 9;  // a way up that looks as long as one to the side
  struct {
    const char* what;
    Vec2 press, finger, aim;
  } drags[] = {
      {"half a pull", {0.4f, 0.5f}, {0.35f, 0.5f}, {0.5f, 0}},
      {"on the right it takes a longer way", {0.8f, 0.5f}, {0.75f, 0.5f}, {0.25f, 0}},
      {"no more than a full pull", {0.4f, 0.5f}, {0.1f, 0.5f}, {1, 0}},
      {"flatter than the drag", {0.4f, 0.5f}, {0.3f, 0.5f - 0.1f * square}, Normalized(Vec2(1, 0.5f))},
      {"flatter still on the right", {0.8f, 0.3f}, {0.6f, 0.3f + 0.2f * square}, Normalized(Vec2(1, -0.25f))},
      {"straight up", {0.4f, 0.5f}, {0.4f, 0.3f}, {0, 1}},
  };
  for (const auto& drag : drags) {
    Pull(drag.press, drag.finger);
    ASSERT_TRUE(Aim()) << drag.what;
    EXPECT_THAT(*Aim(), Near(drag.aim, 1e-3f)) << drag.what;
    // Past the press the aim is gone, and comes back with the finger.
    Point(PointerChange::Move, drag.press + Vec2(0.05f, 0));
    EXPECT_FALSE(Aim());
    EXPECT_TRUE(The<HudVisibilityContext>().RequestedVisibility);
    Point(PointerChange::Move, drag.finger);
    EXPECT_TRUE(Aim());
    EXPECT_FALSE(The<HudVisibilityContext>().RequestedVisibility);
    Point(PointerChange::Move, drag.press + Vec2(0.05f, 0));
    Point(PointerChange::Up, drag.press);
  }
  EXPECT_EQ(The<RoomStats>().ShotsFired, 0);
}

TEST_F(AimingTest, ASecondFingerTakesTheAimOnlyWhenTheFirstIsGone) {
  Point(PointerChange::Down, {0.4f, 0.5f}, 0);
  Point(PointerChange::Down, {0.9f, 0.5f}, 1);
  Point(PointerChange::Move, {0.35f, 0.5f}, 0);
  Point(PointerChange::Move, {0.7f, 0.1f}, 1);
  EXPECT_THAT(*Aim(), Near(Vec2(0.5f, 0), 1e-3f));
  Point(PointerChange::Up, {0.7f, 0.1f}, 1);
  Point(PointerChange::Down, {0.9f, 0.5f}, 1);
  EXPECT_THAT(*Aim(), Near(Vec2(0.5f, 0), 1e-3f));

  Point(PointerChange::Move, {0.45f, 0.5f}, 0);
  Point(PointerChange::Up, {0.45f, 0.5f}, 0);
  Point(PointerChange::Up, {0.9f, 0.5f}, 1);

  // A release goes unheard while an ability waits.
  Point(PointerChange::Down, {0.4f, 0.5f}, 0);
  The<DelayedAbilityTriggerQueue>().Create({.Caster = &Loaded(), .Delay = 100});
  Point(PointerChange::Up, {0.35f, 0.5f}, 0);
  The<DelayedAbilityTriggerQueue>().Clear();
  Pull({0.8f, 0.5f}, {0.75f, 0.5f}, 1);
  EXPECT_THAT(*Aim(), Near(Vec2(0.25f, 0), 1e-3f));
  EXPECT_EQ(The<RoomStats>().ShotsFired, 0);
}

TEST_F(AimingTest, WhoPullsBeforeTheHeroIsThereAimsWhenItComes) {
  const auto unload = [] { The<ICharacterPool>().Discard(The<IDarazCharacterLoader>().UnloadCharacter()); };
  unload();
  Pull({0.4f, 0.5f}, {0.35f, 0.5f});
  EXPECT_FALSE(Aim());
  Load("carrot");
  ASSERT_TRUE(Aim());
  EXPECT_THAT(*Aim(), Near(Vec2(0.5f, 0), 1e-3f));
  Point(PointerChange::Up, {0.35f, 0.5f});
  EXPECT_EQ(The<RoomStats>().ShotsFired, 1);

  The<InFlightCharacterQueue>().Clear();
  Throw({0.4f, 0.5f}, {0.35f, 0.5f});
  Load("carrot");
  EXPECT_FALSE(Aim()) << "the finger has left before";
}

TEST_F(AimingTest, ATrembleIsNoThrow) {
  const Vec2 press(0.4f, 0.5f);
  for (const Vec2 tremble : {Vec2(-0.01f, 0), Vec2(-0.005f, 0.02f), Vec2(0, -0.02f)}) {
    Pull(press, press + tremble);
    EXPECT_FALSE(Aim());
    Point(PointerChange::Move, {0.35f, 0.5f});
    EXPECT_TRUE(Aim());
    Point(PointerChange::Move, press + tremble);
    EXPECT_FALSE(Aim()) << "back again: the player thought better of it";
    Point(PointerChange::Up, press + tremble);
  }
  EXPECT_EQ(The<RoomStats>().ShotsFired, 0);
}

TEST_F(AimingTest, ThrowsOnlyWhenThePlayerMay) {
  The<EnemyTurnQueue>().Create({.Duration = 100});
  Throw({0.4f, 0.5f}, {0.3f, 0.5f});
  EXPECT_FALSE(Aim());
  EXPECT_EQ(The<RoomStats>().ShotsFired, 0) << "the enemies move";
  The<EnemyTurnQueue>().Clear();

  The<ActiveRun>().HealthContext.CurrentHealth = 0;  // or the room would be won
  The<RoomContext>().Type = RoomType::Normal;
  The<RoomContext>().NumberOfAttempts = 0;
  Pull({0.4f, 0.5f}, {0.3f, 0.5f});
  EXPECT_FALSE(Aim()) << "no shots left";
  Point(PointerChange::Up, {0.3f, 0.5f});

  The<RoomContext>().NumberOfAttempts = 1;
  Throw({0.4f, 0.5f}, {0.3f, 0.5f});
  EXPECT_EQ(The<RoomStats>().ShotsFired, 1);
}

TEST_F(LauncherTest, NobodyIsThrownWhenTheWindowIsPutAway) {
  Pull({0.4f, 0.5f}, {0.3f, 0.5f});
  EXPECT_TRUE(Aim());
  Input::ReleaseAll();
  Step(2);
  EXPECT_FALSE(Aim());
  EXPECT_EQ(The<RoomStats>().ShotsFired, 0);
}

// --- loading and throws

TEST_F(LauncherTest, HeroesGetOnTheLauncherOneAfterTheOther) {
  The<DarazLoadingQueue>().Create({.CharacterId = "bamboo"});
  The<DarazLoadingQueue>().Create({.CharacterId = "carrot"});
  Step();
  EXPECT_EQ(Loaded().id, "bamboo");
  The<MultishotQueue>().Create({.Id = "bamboo", .Delay = 100});
  Step(3);
  EXPECT_EQ(Loaded().id, "bamboo") << "a throw goes on";
  The<MultishotQueue>().Clear();
  Step();
  EXPECT_EQ(Loaded().id, "carrot");
  EXPECT_THAT(FindAll<Character>(), ElementsAre(Ref<Character>(&Loaded()))) << "the others are back in their pool";

  The<DarazShootQueue>().Create({.ShootVector = {1, 0}, .CharacterId = "coconut"});
  Step();
  EXPECT_EQ(FindAll<Character>().size(), 1u) << "the wrong one makes room for the one that is thrown";
  EXPECT_EQ(The<InFlightCharacterQueue>().First()->Character->id, "coconut");
}

TEST_F(LauncherTest, TheLauncherIsPulledWithTheAimAndSnapsBack) {
  const Daraz& launcher = *Find<Daraz>();
  Pull({0.4f, 0.5f}, {0.3f, 0.4f});
  Step();
  const Vec2 aim = *Aim(), pouch = Flat(launcher.dragTransform->Position() - launcher.rotatorTransform->Position());
  EXPECT_THAT(Normalized(pouch), Near(-Normalized(aim), 1e-3f));
  EXPECT_NEAR(glm::length(pouch), launcher.dragDistanceCurve(glm::length(aim)), 1e-3f);
  EXPECT_THAT(Loaded().object->Right(), Near(Normalized(aim), 1e-3f));
  Point(PointerChange::Move, {0.5f, 0.5f});
  Wait(0.1f);
  EXPECT_NE(launcher.dragTransform->LocalPosition(), launcher.startPosition) << "on its way";
  Wait(0.5f);
  EXPECT_EQ(launcher.dragTransform->LocalPosition(), launcher.startPosition);
  EXPECT_EQ(launcher.rotatorTransform->Rotation(), 0);
}

TEST_F(LauncherTest, TheHeroGlidesIntoThePouch) {
  Point(PointerChange::Down, {0.4f, 0.5f});
  Vec2 before = Flat(Loaded().object->Position());
  for (int i = 0; i < 8; ++i) {
    Point(PointerChange::Move, {0.38f, 0.5f});
    const Vec2 now = Flat(Loaded().object->Position());
    EXPECT_LT(glm::distance(before, now), 0.2f) << "step " << i;
    before = now;
  }
}

TEST_F(LauncherTest, AThrownHeroIsItself) {
  Load("watermelon");
  Character& melon = Loaded();
  const Body& body = *melon.characterRigidbody;
  const auto& properties = The<ICharacterProperties>();
  const float size = properties.GetScale("watermelon"), bounciness = properties.GetBounciness("watermelon");
  ASSERT_NE(bounciness, properties.GetBounciness("blowfish"));
  EXPECT_GT(melon.object->Scale().x, size) << "it stands taller than it flies";
  Pull({0.4f, 0.5f}, {0.3f, 0.45f});
  Step(10);
  EXPECT_FLOAT_EQ(melon.object->Scale().x, size);
  const Vec2 aim = *Aim(), start = body.Position();

  Point(PointerChange::Up, {0.3f, 0.45f});
  const Vec2 velocity = aim * The<DarazGameplaySettings>().Speed + Physics::Gravity() * Time::FixedDelta;
  EXPECT_EQ(The<InFlightCharacterQueue>().First()->Character, Ref<Character>(&melon));
  EXPECT_FALSE(The<DarazContext>().LoadedCharacter);
  EXPECT_THAT(body.Velocity(), Near(velocity, 0.01f));
  EXPECT_THAT(body.Position(), Near(start + velocity * Time::FixedDelta, 0.01f));
  EXPECT_FLOAT_EQ(body.Mass(), properties.GetMass("watermelon"));
  EXPECT_FLOAT_EQ(melon.object->Scale().x, size);
  EXPECT_FLOAT_EQ(melon.circleCollider->Bounciness(), bounciness);
  EXPECT_THAT(The<RoomContext>().UsedCharacterIds, ElementsAre("watermelon"));

  The<DarazShootQueue>().Create({.ShootVector = aim, .CharacterId = "blowfish"});
  Step();
  EXPECT_FLOAT_EQ(melon.circleCollider->Bounciness(), bounciness) << "the next hero bounces in its own way";
}

TEST_F(LauncherTest, APaleCopyLooksLikeItsHero) {
  auto& captures = The<ICharacterCapturePool>();
  const Character& hero = *The<ICharacterPool>().Get("carrot");
  hero.visuals->object->SetLocalScale(2);
  const CharacterCapture copy = captures.Get(hero), other = captures.Get(hero);
  EXPECT_EQ(copy.Visuals->object->LocalScale(), hero.visuals->object->LocalScale());
  EXPECT_FLOAT_EQ(copy.Capture->GetInChildren<SpriteRenderer>()->color.a,
                  0.75f * hero.visuals->object->GetInChildren<SpriteRenderer>()->color.a);
  EXPECT_NE(copy.Capture, other.Capture);
  captures.Return(copy);
  captures.Return(copy);
  EXPECT_FALSE(copy.Capture->IsActive());
  EXPECT_EQ(captures.Get(hero).Capture, copy.Capture);
  EXPECT_NE(captures.Get(hero).Capture, copy.Capture) << "it was given back once";
  EXPECT_THROW(The<ICharacterVisualsPool>().Get("nobody"), std::out_of_range);
}

TEST_F(LauncherTest, ThrowsComeWithHeroesBesideThemAndCopiesLater) {
  Load("coconut");
  AddToStat(StatIds::SPLIT_SHOT_COUNT, 3, "coconut");
  AddToStat(StatIds::MULTI_SHOT_COUNT, 2, "coconut");
  Pull({0.4f, 0.5f}, {0.2f, 0.45f});
  const Vec2 aim = *Aim();
  Point(PointerChange::Up, {0.2f, 0.45f});

  std::vector<int> steps, angles;  // of all throws
  float last = -1;
  for (int step = 0; step < 80; ++step) {
    for (const InFlightCharacterContext& flight : The<InFlightCharacterQueue>().Values()) {
      if (flight.FireTime <= last) continue;
      last = flight.FireTime;
      const Vec2 velocity = flight.Character->characterRigidbody->Velocity() - Physics::Gravity() * Time::FixedDelta;
      EXPECT_NEAR(glm::length(velocity), The<DarazGameplaySettings>().Speed, 0.1f);
      steps.push_back(step);
      angles.push_back(RoundToInt(AngleBetween(AngleOf(aim), AngleOf(velocity))));
    }
    Step();
  }
  EXPECT_THAT(angles, ElementsAre(0, 15, -15, 30, 0, 15, -15, 30, 0, 15, -15, 30));
  ASSERT_EQ(steps.size(), 12u);
  for (const int first : {0, 4, 8}) EXPECT_EQ(steps[first + 3], steps[first] + 3) << "one in each step";
  EXPECT_NEAR(static_cast<float>(steps[4]) * Time::FixedDelta, 0.5f, 0.25f);
  EXPECT_NEAR(static_cast<float>(steps[8]) * Time::FixedDelta, 1, 0.25f);
  EXPECT_EQ(The<RoomStats>().ShotsFired, 1);
  EXPECT_THAT(The<RoomContext>().UsedCharacterIds, ElementsAre("coconut")) << "only the player's own throw is told";
}

// --- the preview

struct PreviewTest : LauncherTest {
  PreviewTest() {
    MessageBus<CollisionContext>::RegisterListener(*listener, [this](const CollisionContext& collision) {
      if (!hit) hit = collision.Caster->characterRigidbody->Position();
    });
  }
  static std::vector<Vec2> Ends() {
    std::vector<Vec2> ends;
    for (const Ref<AimLine>& line : FindAll<AimLine>())
      if (line->object->name == "aim-line") ends.push_back(line->lineRenderer->points.back());
    return ends;
  }
  // Lets a hero fly where the preview says.
  void ExpectToHitTheEnd(Vec2 finger) {
    Pull({0.4f, 0.5f}, finger);
    Wait(1);
    const std::vector<Vec2> ends = Ends();

    ASSERT_EQ(ends.size(), 1u);
    hit.reset();
    Point(PointerChange::Up, finger);
    Wait(3);
    ASSERT_TRUE(hit);
    EXPECT_THAT(*hit, Near(ends[0], 0.6f)) << "about as far as it flies in a step";
  }

  std::optional<Vec2> hit;  // where the first contact found the hero
  const std::shared_ptr<Service> listener = std::make_shared<Service>();
};

TEST_F(PreviewTest, EndsWhereTheHeroHits) {
  for (const Vec2 finger : {Vec2(0.32f, 0.45f), Vec2(0.375f, 0.44f), Vec2(0.382f, 0.49f), Vec2(0.2f, 0.48f)}) {
    ExpectToHitTheEnd(finger);
    Input::Press("R");
    Wait(2);
  }
}

TEST_F(PreviewTest, KnowsWindAndPortals) {
  const Vec2 finger(0.3f, 0.48f);
  Pull({0.4f, 0.5f}, finger);
  Wait(1);
  const Vec2 end = Ends()[0];

  SceneObject& area = CreateObject("area");
  area.SetLayer(LayerConstants::MechanicsLayer());
  area.SetPosition({-5, 0});
  BoxCollider& box = area.Add<BoxCollider>();
  box.SetSize({2, 20});
  box.SetTrigger(true);
  Wait(1);
  EXPECT_NEAR(Ends()[0].x, -6, 0.6f) << "whatever it is, it takes the hero in";

  AreaEffector& wind = area.Add<AreaEffector>();
  wind.force = 30;
  wind.angle = 90;
  Wait(1);
  EXPECT_GT(glm::distance(Ends()[0], end), 0.5f);
  The<EnemyTurnQueue>().Create({.Duration = 100});
  Step();
  const AimLine& line = *Find<AimLine>();
  EXPECT_EQ(line.lineRenderer->color, line.statusColors.at(AimLineStatus::Invalid));
  The<EnemyTurnQueue>().Clear();
  ExpectToHitTheEnd(finger);
}

TEST_F(PreviewTest, ShowsThreeOfTheHeroesBeside) {
  Load("coconut");
  AddToStat(StatIds::SPLIT_SHOT_COUNT, 7, "coconut");
  Pull({0.4f, 0.5f}, {0.3f, 0.45f});
  Step(2);
  EXPECT_EQ(Ends().size(), 4u);
  Point(PointerChange::Move, {0.5f, 0.5f});
  EXPECT_EQ(Ends().size(), 0u);
}

// --- flight

struct FlightTest : LauncherTest {
  // High above everything, thrown a moment ago; it hangs there, so that nothing happens by itself.
  static Character& Fly(const std::string& hero) {
    const Ref<Character> flying = The<ICharacterPool>().Get(hero);
    return Fly(*flying);
  }
  static Character& Fly(Character& hero) {
    hero.characterRigidbody->SetPosition({0, 20});
    hero.characterRigidbody->SetSimulated(true);
    hero.characterRigidbody->SetGravityScale(0);
    The<InFlightCharacterQueue>().Create({.Character = &hero, .FireTime = Time::Now()});
    return hero;
  }
  static bool Flies(const Character& hero) {
    return The<InFlightCharacterQueue>().Any([&](auto& flight) { return flight.Character.TryGet() == &hero; });
  }
  static int Fired(const Character& hero) {
    int count = 0;
    for (const AbilityExecutionContext& ability : The<AbilityExecutionQueue>().Values())
      count += ability.AbilityCastingContext.Caster.TryGet() == &hero;
    return count;
  }
  static void Hit(Character& hero, float speed, SceneObject& other = CreateObject("wall")) {
    hero.RegisterCollision(other, {speed, 0}, {0, 20}, true);
  }
  static void Tap() {
    Point(PointerChange::Down, {0.6f, 0.5f});
    Point(PointerChange::Up, {0.6f, 0.5f});
  }
};

TEST_F(FlightTest, AnAbilityFiresByTapsOrByTheFirstHardHit) {
  // The carrot's fires at the square of 3 metres a second, and lasts longer than this takes.
  struct {
    const char* what;
    int taps;
    std::vector<float> hits;
    int fired;
    bool flies;
  } flights[] = {
      {"nothing", 0, {}, 0, true},
      {"a soft touch", 0, {2.9f}, 0, false},
      {"a hard hit", 0, {3.1f}, 1, false},
      {"the hardest one counts", 0, {1, 3.1f, 2}, 1, false},
      {"a tap", 1, {}, 1, true},
      {"no hit after a tap", 1, {9}, 1, false},
      {"the last tap ends the flight", 2, {}, 2, false},
      {"no more than it may", 3, {}, 2, false},
  };
  The<CharacterCollection>().TryGetCharacter("carrot")->ability->abilityEffects.maxCharges = 2;
  for (const auto& flight : flights) {
    Character& hero = Fly("carrot");
    for (int i = 0; i < flight.taps; ++i) Tap();
    for (const float speed : flight.hits) Hit(hero, speed);
    Step();
    EXPECT_EQ(Fired(hero), flight.fired) << flight.what;
    EXPECT_EQ(Flies(hero), flight.flies) << flight.what;
    EXPECT_EQ(hero.Collided, !flight.hits.empty()) << flight.what;
    EXPECT_FALSE(Aim()) << flight.what;
    The<InFlightCharacterQueue>().Clear();
    hero.object->SetActive(false);
  }
}

TEST_F(FlightTest, WhoFliesWhenTheRoomIsWonOnlyLands) {
  Character& hero = Fly("carrot");
  The<InFlightCharacterQueue>().First()->SkillActivated = true;  // a tap in the very last moment
  The<WinSequenceController>().ExecuteWinSequence();
  Step();
  EXPECT_EQ(Fired(hero), 0);
  EXPECT_TRUE(Flies(hero));
  Hit(hero, 9);
  Step();
  EXPECT_EQ(Fired(hero), 0);
  EXPECT_FALSE(Flies(hero));
}

TEST_F(FlightTest, SomeThingsAreTouchedInPassing) {
  Character& hero = Fly("carrot");
  SceneObject& leaf = CreateObject("leaf");
  leaf.Add<DoesNotDisableCaster>();
  Hit(hero, 10, leaf);
  Step();
  EXPECT_TRUE(Flies(hero));
  EXPECT_FALSE(hero.Collided);
}

TEST_F(FlightTest, HeroesLeaveWhenTheyHaveComeToRest) {
  struct {
    const char* what;
    float speed;
    bool inKillZone;
    float seconds;  // until it is gone
  } heroes[] = {
      {"at rest", 0, false, 5.5f},
      {"nearly so", 0.09f, false, 5.5f},
      {"rolling", 0.2f, false, 100},
      {"in a kill zone", 3, true, 0.5f},
  };
  for (const auto& one : heroes) {
    Character& hero = Fly("bamboo");
    hero.characterRigidbody->SetVelocity({one.speed, 0});
    hero.HasEnteredKillZone = one.inKillZone;
    if (!one.inKillZone) Hit(hero, 1);
    float seconds = 0;
    for (; hero.object->IsActive() && seconds < 8; seconds += Time::FixedDelta) Step();
    EXPECT_NEAR(seconds, std::min(one.seconds, 8.0f), 0.2f) << one.what;
    EXPECT_FALSE(Flies(hero));
  }
}

TEST_F(FlightTest, NothingIsLeftOverWhenAHeroIsThrownAgain) {
  Character& hero = Fly("carrot");
  Body& body = *hero.characterRigidbody;
  const float radius = hero.circleCollider->Radius();
  const Vec2 looks = hero.looks->Scale();
  body.SetMass(99);
  body.SetType(BodyType::Kinematic);
  hero.GrowRelative({1, 1});
  hero.circleCollider->SetTrigger(true);
  The<DelayedAbilityTriggerQueue>().Create({.Caster = &hero, .Duration = 1, .Delay = 0.3f});
  hero.HasEnteredKillZone = true;
  Step(3);
  EXPECT_FALSE(The<DelayedAbilityTriggerQueue>().Any());

  // It is on its way out, and still hits things.
  Hit(hero, 10);
  MessageBus<InstaKillZoneContext>::SendMessage({.Collider = hero.circleCollider, .KillCharacters = true});
  Wait(0.4f);
  Hit(hero, 10);
  Wait(0.3f);
  ASSERT_FALSE(hero.object->IsActive());

  while (The<ICharacterPool>().Get("carrot").TryGet() != &hero) {
  }
  EXPECT_FLOAT_EQ(body.Mass(), 1);
  EXPECT_FLOAT_EQ(body.GravityScale(), 1);
  EXPECT_EQ(body.Type(), BodyType::Dynamic);
  EXPECT_FLOAT_EQ(hero.circleCollider->Radius(), radius);
  EXPECT_FALSE(hero.circleCollider->IsTrigger());
  EXPECT_THAT(hero.looks->Scale(), Near(looks, 1e-4f));
  Fly(hero);
  Wait(1);
  EXPECT_TRUE(Flies(hero));
  EXPECT_EQ(Fired(hero), 0);
}

// They start as one; what they do to each other afterwards is part of the game.
TEST_F(FlightTest, HeroesThrownTogetherPassOnce) {
  Body &one = *Fly("carrot").characterRigidbody, &other = *Fly("coconut").characterRigidbody;
  const auto meet = [&] {
    one.SetVelocity({4, 0});
    other.SetVelocity({-4, 0});
    Wait(0.6f);
    return one.Position().x < other.Position().x;
  };
  The<PassingHeroes>().Add(*one.object->Get<Character>(), *other.object->Get<Character>());
  EXPECT_FALSE(meet());
  one.SetPosition({-2, 20});
  other.SetPosition({2, 20});
  EXPECT_TRUE(meet()) << "they hit each other";
}

// --- cooldowns

struct CooldownTest : testing::Test, IDeckController, ICharacterThrowListener, IFtueForcedCharacterProvider {
  void DiscardSelected() override { ++discarded; }
  void OnCharacterThrown(std::string_view hero) override { told.emplace_back(hero); }
  std::vector<std::string> GetForcedCharacters() const override { return forced; }

  template <class T>
  std::shared_ptr<T> This() {
    return std::shared_ptr<T>(std::shared_ptr<void>(), this);
  }
  void SetDeck(const std::vector<int>& cooldowns) {
    run->Deck.Cards.clear();
    for (size_t i = 0; i < cooldowns.size(); ++i) run->Deck.Cards.push_back({std::string(1, 'a' + i), cooldowns[i]});
  }
  std::vector<int> Cooldowns() const {
    std::vector<int> cooldowns;
    for (const Card& card : run->Deck.Cards) cooldowns.push_back(card.RemainingCooldown);
    return cooldowns;
  }

  const std::shared_ptr<ActiveRun> run = std::make_shared<ActiveRun>();
  int discarded = 0;
  std::vector<std::string> told, forced;
};

TEST_F(CooldownTest, EveryThrowCountsThemOn) {
  const auto heroes = std::make_shared<CharacterCollection>();
  for (const char* id : {"a", "b", "c", "d"}) {
    heroes->characters.push_back(std::make_shared<CharacterConfiguration>());
    heroes->characters.back()->id = id;
    heroes->characters.back()->cooldown = 3;
  }
  const auto room = std::make_shared<RoomContext>();
  const auto listener = Make<CooldownThrowEventListener>(run, heroes, room, This<CooldownTest>());
  struct {
    const char* what;
    std::vector<int> before;
    std::vector<std::string> forced;
    std::vector<int> after;
  } throws[] = {
      {"the others rest on", {0, 2, 0}, {}, {3, 1, 0}},
      {"whoever is alone never rests", {0}, {}, {0}},
      {"the only one that the tutorial wants", {0, 1, 1}, {"a"}, {0, 1, 1}},
      {"one of several that it wants", {0, 3, 2, 1}, {"a", "b", "c"}, {3, 2, 1, 1}},
      {"one that it doesn't want", {0, 2, 2}, {"b"}, {3, 1, 1}},
  };
  for (const auto& one : throws) {
    SetDeck(one.before);
    forced = one.forced;
    discarded = 0;
    told.clear();
    listener->OnGameplayEvent(GameplayEvent::Throw, "a");
    EXPECT_EQ(Cooldowns(), one.after) << one.what;
    EXPECT_EQ(discarded, 1) << one.what;
    EXPECT_THAT(told, ElementsAre("a")) << one.what;
  }
  EXPECT_EQ(room->UsedCharacterIds.size(), std::size(throws));
}

TEST_F(CooldownTest, ARoomStartsWithSomeoneToThrow) {
  const auto deck = std::make_shared<DeckSettings>();
  const auto system = Make<CooldownInitializationSystem>(run, deck, This<CooldownTest>());
  struct {
    int deckSize;
    std::vector<std::string> forced;
    std::vector<int> after;
  } starts[] = {{5, {}, {2, 0, 3}}, {2, {}, {0, 0, 0}}, {5, {"a"}, {0, 1, 1}}, {5, {"a", "b"}, {2, 0, 1}}};
  for (const auto& start : starts) {
    SetDeck({2, 0, 3});
    deck->totalDeckSize = start.deckSize;
    forced = start.forced;
    system->OnGameplayStarted();
    EXPECT_EQ(Cooldowns(), start.after);
  }
}

// --- the camera

struct CameraTest : LauncherTest {
  CameraTest() {
    settings.CameraMoveSpeedCurve = settings.CameraZoomSpeedCurve = Curve::Constant(50);
    settings.PowerToZoomCurve = Curve::Linear(1, 1.2f);
    settings.PullAngleToYOffsetCurve = Curve::Linear({-90, -3}, {90, 3});
  }
  void Show(Vec2 center, Vec2 size) {
    focus.object->SetPosition(center);
    focus.boxCollider->SetSize(size);
    Wait(1);
  }
  Vec2 Place() const { return Flat(camera.object->Position()); }

  CameraSettings& settings = The<CameraSettings>();
  Camera& camera = *Find<RenderingStack>()->GameCamera;
  CameraFocus& focus = *Find<CameraFocus>();
};

TEST_F(CameraTest, FramesItsAreaAndLeansWithTheAim) {
  Show({2, 1}, {20, 10});
  EXPECT_THAT(Place(), Near(Vec2(2, 1), 1e-4f));
  EXPECT_NEAR(camera.halfHeight, 5.625f, 1e-3f) << "its width decides";
  EXPECT_THAT(Flat(Find<PlayArea>()->levelVisibleBounds->object->Position()), Near(Place(), 1e-4f));
  Show({0, 0}, {10, 10});
  EXPECT_NEAR(camera.halfHeight, 5, 1e-3f) << "its height does";

  Pull({0.4f, 0.5f}, {0.1f, 0.3f});
  Wait(1);
  const Vec2 aim = *Aim();
  const float angle = AngleOf(aim);
  EXPECT_NEAR(camera.halfHeight, 5 * std::lerp(1, 1.2f, glm::length(aim)), 1e-3f);
  EXPECT_THAT(Place(), Near(Vec2(0, angle / 30 * glm::length(aim)), 1e-3f));
}

TEST_F(CameraTest, TheBackgroundFollowsMoreSlowly) {
  ParallaxLayer& layer = *Find<ParallaxLayer>();
  const Vec2 place = Flat(layer.object->Position()), scale = layer.object->Scale();
  const float size = camera.halfHeight;
  Show({4, 2}, focus.boxCollider->Size() / 2.0f);
  EXPECT_THAT(Flat(layer.object->Position()), Near(place + Vec2(4, 2) * layer.parallaxFactor, 1e-3f));
  const float closer = 1 - camera.halfHeight / size;
  EXPECT_NEAR(closer, 0.5f, 0.01f);
  EXPECT_THAT(layer.object->Scale(), Near(scale * (1 + closer * layer.parallaxScaleFactor), 1e-3f));
}

TEST_F(CameraTest, ACloseUpKeepsTheLauncherInSight) {
  Show({0, 0}, {25.2f, 11.6f});
  const float calm = camera.halfHeight;
  for (const Vec2 place : {Vec2(2, 0), Vec2(11, 1), Vec2(6, 7)}) {
    The<CloseUp>().Show(place, 1);
    Wait(0.4f);
    EXPECT_TRUE(camera.View().Contains({-11.5f, -1})) << place.x;
    EXPECT_TRUE(camera.View().Contains(place)) << place.x;
    EXPECT_LE(camera.halfHeight, calm);
    if (place.x < 5) EXPECT_LT(camera.halfHeight, 0.9f * calm);
    Wait(3);
    EXPECT_NEAR(camera.halfHeight, calm, 1e-3f);
  }
}

TEST_F(CameraTest, AWindowOfAnotherShapeShowsTheWholeRoomAtOnce) {
  Show({0, 0}, {25.2f, 11.6f});
  Window::SetSize({800, 600});
  Application::Frame();
  EXPECT_NEAR(camera.View().Size().x, 25.2f, 1e-3f);
  EXPECT_THAT(Find<PlayArea>()->levelVisibleBounds->Size(), Near(camera.View().Size(), 1e-3f));
}

TEST_F(CameraTest, ShakesOnlyWhatIsDrawnAndComesBack) {
  const SceneObject& root = *Find<RenderingStack>()->CameraRoot;
  const Box calm = camera.View();
  The<ActiveScreenShakes>().Create(
      {.Parameters = {.Duration = 0.2f, .Frequency = 50, .AmplitudeX = 0.3f, .CameraShakeIntensity = 2}});
  Step();
  EXPECT_THAT(Flat(root.Position()), Near(Vec2(0.6f, 0), 1e-4f));
  EXPECT_THAT(camera.ShakenView().min, Near(calm.min + Vec2(0.6f, 0), 1e-4f));
  Step();
  EXPECT_EQ(camera.View(), calm);
  EXPECT_THAT(Flat(root.Position()), Near(Vec2(0.6f * std::cos(1.0f), 0), 1e-4f));
  Wait(1);
  EXPECT_EQ(camera.ShakenView(), calm);
}

// --- the room as a whole

TEST_F(LauncherTest, EveryAnnouncedServiceFindsWhatItNeeds) {
  EXPECT_NO_THROW(Find<GameplayLifetimeScope>()->GetScope()->MakeAll());
}

TEST(ContextQueues, GoOnToTheNextRoom) {
  const auto first = Scope::Build(nullptr, [](Builder& builder) { ContextQueueBinder::Bind(builder); });
  first->Get<DarazShootQueue>()->Create({.CharacterId = "carrot"});
  const auto queues = first->GetAll<IContextCollection>();
  const auto second = Scope::Build(nullptr, [&](Builder& builder) { ContextQueueBinder::Bind(builder, queues); });
  EXPECT_GT(queues.size(), 20u);
  EXPECT_EQ(second->GetAll<IContextCollection>(), queues);
  EXPECT_FALSE(second->Get<DarazShootQueue>()->Any());
  first->Dispose();
  second->Dispose();
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
