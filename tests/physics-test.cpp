#include "engine/physics/physics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "engine/data/describe.h"
#include "engine/data/json.h"
#include "engine/geometry.h"
#include "engine/time.h"
#include "tests/errors.h"

namespace Engine {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

std::vector<std::string> heard;
std::vector<std::string> Heard() { return std::exchange(heard, {}); }

// Tells what it is told: "ball begin floor" when a body called "ball" met the floor.
class Bystander : public Component {
 public:
  std::function<void(const Contact&)> onBegin;
  Contact met{};  // the contact that began last
  int stays = 0;

  void OnContactBegin(const Contact& contact) override {
    met = contact;
    Tell("begin", *contact.otherObject);
    if (onBegin) onBegin(contact);
  }
  void OnContactStay(const Contact& contact) override { ++stays; }
  void OnContactEnd(const Contact& contact) override { Tell("end", *contact.otherObject); }
  void OnTriggerEnter(Collider& other) override { Tell("enter", *other.object); }
  void OnTriggerExit(Collider& other) override { Tell("exit", *other.object); }
  void OnJointBreak(Joint& joint) override { Tell("break", *joint.object); }
  DESCRIBE(Bystander, (Component))

 private:
  void Tell(std::string_view what, const SceneObject& other) {
    heard.push_back(fmt::format("{} {} {}", object->name, what, other.name));
  }
};
REGISTER(Bystander)

class PhysicsTest : public testing::Test {
 protected:
  void TearDown() override {
    Scenes::Close();
    Heard();
  }

  static void Step(int count = 1) {
    for (int i = 0; i < count; ++i) {
      Scenes::FixedUpdate();
      Physics::Step();
      Scenes::EndFrame();
    }
  }

  template <class T>
  static T& Make(std::string_view name, Vec2 position, SceneObject* parent = nullptr) {
    SceneObject& object = CreateObject(name, parent);
    object.SetPosition(position);
    return object.Add<T>();
  }

  // A body with a box or another collider of unit size.
  template <class Shape = BoxCollider>
  static Body& MakeBody(std::string_view name, Vec2 position, BodyType type = BodyType::Dynamic) {
    Body& body = Make<Body>(name, position);
    body.SetType(type);
    body.object->Add<Shape>();
    return body;
  }

  static BoxCollider& MakeFloor(float top = 0) {
    auto& floor = Make<BoxCollider>("floor", {0, top - 0.5f});
    floor.SetSize({100, 1});
    return floor;
  }
};

TEST_F(PhysicsTest, BodiesFallAndComeToRestWithoutAGap) {
  MakeFloor();
  Body& lower = MakeBody("lower", {0, 1});
  Body& upper = MakeBody("upper", {0, 2.5f});
  Body& ball = MakeBody<CircleCollider>("ball", {5, 3});
  Step(200);
  EXPECT_NEAR(lower.Position().y, 0.5f, 0.01f);
  EXPECT_NEAR(upper.Position().y, 1.5f, 0.015f);
  EXPECT_NEAR(ball.Position().y, 0.5f, 0.01f);
  EXPECT_TRUE(lower.Asleep() && upper.Asleep());
}

TEST_F(PhysicsTest, ContactsTellTheSpeedFromBeforeTheSolver) {
  MakeFloor();
  for (const float speed : {2.0f, 60.0f}) {  // the fast one would pass the floor in one step
    Body& body = MakeBody("block", {0, 1});
    body.SetGravityScale(0);
    body.SetVelocity({1, -speed});
    auto& witness = body.object->Add<Bystander>();
    Step(30);
    EXPECT_THAT(Heard(), Contains("block begin floor"));
    EXPECT_FLOAT_EQ(witness.met.relativeVelocity.x, -1);
    EXPECT_FLOAT_EQ(witness.met.relativeVelocity.y, speed);
    EXPECT_EQ(witness.met.otherBody, nullptr);
    EXPECT_GT(witness.met.pointCount, 0);
    EXPECT_NEAR(witness.met.points[0].y, 0, 0.05f);
    EXPECT_NEAR(witness.met.normal.y, 1, 0.01f) << "towards the receiver";
    Destroy(*body.object);
  }
}

// --- what hooks may do

TEST_F(PhysicsTest, HooksMayDestroyMoveCreateAndCutWhatTheyLike) {
  const std::pair<const char*, std::function<void(const Contact&)>> deeds[] = {
      {"destroys the other", [](const Contact& contact) { Destroy(*contact.otherObject); }},
      {"destroys itself", [](const Contact& contact) { Destroy(*contact.own->object); }},
      {"destroys its collider", [](const Contact& contact) { Destroy(*contact.own); }},
      {"moves away",
       [](const Contact& contact) {
         contact.own->object->SetPosition({50, 50});
       }},
      {"moves below the other",
       [](const Contact& contact) {
         if (!contact.otherObject->Parent()) contact.own->object->SetParent(contact.otherObject);
       }},
      {"leaves the world", [](const Contact& contact) { contact.otherBody->SetSimulated(false); }},
      {"stands still from now on", [](const Contact& contact) { contact.otherBody->SetType(BodyType::Static); }},
      {"is switched off", [](const Contact& contact) { contact.own->object->SetActive(false); }},
      {"cuts joints",
       [](const Contact& contact) {
         for (Ref<Joint> joint : FindAll<Joint>()) Destroy(*joint);
       }},
      {"makes more",
       [](const Contact&) {
         MakeBody("more", {0, 0}).SetVelocity({0, 5});
       }},
      {"starts an explosion",
       [](const Contact& contact) {
         std::array<Ref<Collider>, 20> found;
         for (const Ref<Collider>& near : Physics::OverlapCircle({0, 0}, 50, {}, found))
           if (const Ref<Body> body = near->GetBody()) body->Push({3, 9}, Force::Impulse);
       }},
  };
  for (const auto& [deed, act] : deeds) {
    SCOPED_TRACE(deed);
    MakeFloor();
    Body& lower = MakeBody("lower", {0, 0.5f});
    Body& upper = MakeBody("upper", {0, 3});
    Body& chained = MakeBody("chained", {1.5f, 3});
    chained.object->Add<HingeJoint>().connected = &upper;
    for (Body* body : {&lower, &upper, &chained}) {
      auto& actor = body->object->Add<Bystander>();
      actor.onBegin = [&](const Contact& contact) {
        if (contact.otherBody) act(contact);
      };
    }
    Step(60);
    EXPECT_THAT(Heard(), Contains("lower begin upper"));
    Scenes::Close();
  }
}

// Or who is hurt by whom would depend on who was made first.
TEST_F(PhysicsTest, BothHearOfAContactThatDestroysOneOfThem) {
  for (const bool firstDies : {true, false}) {
    Body &left = MakeBody("left", {0, 0}), &right = MakeBody("right", {1.05f, 0});
    right.SetVelocity({-5, 0});
    for (Body* body : {&left, &right})
      body->object->Add<Bystander>().onBegin = [&](const Contact& contact) {
        if ((&*contact.own->GetBody() == &left) == firstDies) Destroy(*contact.own->object);
      };
    Step(5);
    EXPECT_THAT(Heard(), ElementsAre("left begin right", "right begin left"));
    Scenes::Close();
  }
}

TEST_F(PhysicsTest, WhatIsDestroyedHearsNoMore) {
  MakeFloor();
  Body& body = MakeBody("block", {0, 0.6f});
  body.object->Add<Bystander>().onBegin = [](const Contact& contact) { Destroy(*contact.own->object); };
  body.object->Add<Bystander>();
  Step(20);
  EXPECT_THAT(Heard(), ElementsAre("block begin floor"));
}

// --- contacts and triggers

// A hollow with a floor at height 0, which its collider fills with many convex pieces.
std::vector<Vec2> Hollow() {
  std::vector<Vec2> path{{-6, -1}, {6, -1}, {6, 4}, {5, 4}};
  for (int i = 0; i <= 40; ++i) path.push_back({4 - 0.2f * float(i), 0});
  path.insert(path.end(), {{-5, 4}, {-6, 4}});
  return path;
}

TEST_F(PhysicsTest, AContactBeginsOnceWhateverIsRebuiltMeanwhile) {
  const std::pair<const char*, std::function<void(PolygonCollider & ground, Body & block, int step)>> changes[] = {
      {"nothing", [](auto&, auto&, int) {}},
      {"the outline", [](auto& ground, auto&, int) { ground.SetPaths({Hollow()}); }},
      {"the type of the block",
       [](auto&, auto& block, int step) { block.SetType(step % 2 ? BodyType::Dynamic : BodyType::Kinematic); }},
      {"the size of the block",
       [](auto&, auto& block, int step) { block.object->SetLocalScale(1 + 0.01f * float(step)); }},
      {"the shape of the block",
       [](auto&, auto& block, int step) {
         block.object->template Get<BoxCollider>()->SetSize({step % 2 ? 1 : 2, 1});
       }},
  };
  for (const auto& [what, change] : changes) {
    SCOPED_TRACE(what);
    auto& ground = Make<PolygonCollider>("ground", {0, 0});
    ground.SetPaths({Hollow()});
    Body& block = MakeBody("block", {0, 0.52f});
    block.SetReportsAllContacts(true);
    auto& witness = block.object->Add<Bystander>();
    Step(10);
    for (int step = 0; step < 50; ++step) {
      change(ground, block, step);
      Step();
    }
    EXPECT_THAT(Heard(), ElementsAre("block begin ground"));
    EXPECT_GT(witness.stays, 20);
    Scenes::Close();
  }
}

TEST_F(PhysicsTest, TriggersSeeEverythingThatHasABody) {
  Physics::SetGravity({0, 0});
  for (const BodyType type : {BodyType::Dynamic, BodyType::Kinematic, BodyType::Static})
    for (const bool isTrigger : {false, true})
      for (const bool zoneHasBody : {false, true}) {
        SCOPED_TRACE(fmt::format("{}, trigger: {}, zone has a body: {}", NameOf(type), isTrigger, zoneHasBody));
        Body& it = MakeBody("it", {0, 0}, type);
        it.object->Get<BoxCollider>()->SetTrigger(isTrigger);
        it.object->Add<Bystander>();
        Step(100);  // by now it sleeps, if it can
        auto& zone = Make<BoxCollider>("zone", {9, 0});
        zone.SetTrigger(true);
        zone.SetSize({4, 4});
        if (zoneHasBody) zone.object->Add<Body>().SetType(BodyType::Kinematic);
        zone.object->Add<Bystander>();
        Step(2);
        EXPECT_THAT(Heard(), IsEmpty());

        for (int step = 0; step < 10; ++step) {  // its object carries it there
          zone.object->SetPosition({2 - 0.3f * float(step), 0});
          Step();
        }
        EXPECT_THAT(Heard(), UnorderedElementsAre("it enter zone", "zone enter it"));

        const std::pair<std::function<void()>, std::function<void()>> switches[] = {
            {[&] { it.SetSimulated(false); }, [&] { it.SetSimulated(true); }},
            {[&] { it.object->SetActive(false); }, [&] { it.object->SetActive(true); }},
            {[&] { zone.SetEnabled(false); }, [&] { zone.SetEnabled(true); }},
            {[&] {
               zone.object->SetPosition({9, 0});
             },
             [&] {
               zone.object->SetPosition({0, 0});
             }},
        };
        for (const auto& [off, on] : switches) {
          off();
          Step(2);
          EXPECT_THAT(Heard(), Contains("zone exit it"));
          on();
          Step(2);
          EXPECT_THAT(Heard(), UnorderedElementsAre("it enter zone", "zone enter it"));
        }
        Scenes::Close();
      }
  Physics::SetGravity({0, -9.81f});
}

TEST_F(PhysicsTest, StandingBodiesReportContactsOnRequest) {
  for (const bool asked : {false, true})
    for (const BodyType type : {BodyType::Kinematic, BodyType::Static}) {
      SCOPED_TRACE(fmt::format("{}, asked: {}", NameOf(type), asked));
      Make<BoxCollider>("wall", {2, 0});
      MakeBody("platform", {-2, 0}, BodyType::Kinematic);
      Body& door = MakeBody("door", {0, 0}, type);
      door.SetReportsAllContacts(asked);
      auto& witness = door.object->Add<Bystander>();
      for (const float x : {0.0f, 1.2f, 1.3f, 0.0f, -1.2f, -1.2f, 0.0f}) {
        door.SetPosition({x, 0});
        Step();
      }
      if (asked) {
        EXPECT_THAT(Heard(),
                    ElementsAre("door begin wall", "door end wall", "door begin platform", "door end platform"));
        EXPECT_NEAR(witness.met.normal.x, 1, 0.01f) << "towards the door";
        EXPECT_GT(witness.met.pointCount, 0);
      } else {
        EXPECT_THAT(Heard(), IsEmpty());
      }
      Scenes::Close();
    }
}

TEST_F(PhysicsTest, LayersAndPairsMayPassEachOther) {
  MakeFloor();
  Body& ball = MakeBody<CircleCollider>("ball", {0, 0.52f});
  Body& other = MakeBody<CircleCollider>("other", {0, 2});
  auto &collider = *ball.object->Get<Collider>(), &otherCollider = *other.object->Get<Collider>();
  const int a = Layers::Find("Blocks"), b = Layers::Find("Enemies");
  ball.object->SetLayer(a);
  other.object->SetLayer(b);
  const std::pair<std::function<void()>, std::function<void()>> ways[] = {
      {[&] { Physics::IgnoreContacts(collider, otherCollider, true); },
       [&] { Physics::IgnoreContacts(otherCollider, collider, false); }},
      {[&] {
         ball.object->SetLayer(Layers::Find("JointedSegments"), true), other.object->SetLayer(ball.object->Layer());
       },
       [&] { other.object->SetLayer(b); }},
  };
  for (const auto& [pass, meet] : ways) {
    other.SetPosition({0, 1.55f});
    other.SetVelocity({0, 0});
    meet();
    Step(30);
    EXPECT_GT(other.Position().y, 1.4f);
    pass();  // also while they touch, and sleep
    Step(60);
    EXPECT_NEAR(other.Position().y, 0.5f, 0.02f);
    meet();
  }
}

// --- bodies

TEST_F(PhysicsTest, BodiesTakenOutComeBackAsTheyWere) {
  Physics::SetGravity({0, 0});
  SceneObject& hand = CreateObject("hand");
  Body& body = MakeBody("it", {0, 0});
  body.SetMass(7);
  body.SetVelocity({3, 4});
  body.SetAngularVelocity(90);
  body.object->SetParent(&hand);
  body.SetSimulated(false);
  hand.SetPosition({20, 0});
  Step(10);
  EXPECT_EQ(body.Position(), Vec2(20, 0)) << "carried";
  std::array<Ref<Collider>, 4> found;
  EXPECT_EQ(Physics::OverlapCircle({20, 0}, 5, {}, found).size(), 0);

  body.SetSimulated(true);
  Step(50);
  EXPECT_NEAR(body.Position().x, 23, 0.01f);
  EXPECT_NEAR(body.Position().y, 4, 0.01f);
  EXPECT_NEAR(body.Rotation(), 90, 3) << "its drag slows it a little";
  body.SetVelocity({0, 0});
  body.Push({7, 0}, Force::Impulse);
  EXPECT_FLOAT_EQ(body.Velocity().x, 1);
  Physics::SetGravity({0, -9.81f});
}

TEST_F(PhysicsTest, ABodyMayBeAuthoredSwitchedOff) {
  SceneObject& resting = CreateTemplate("resting");
  resting.Add<Body>().SetEnabled(false);
  resting.Add<CircleCollider>();
  Body& body = *Clone(resting).Get<Body>();
  Step(10);
  EXPECT_EQ(body.Position(), Vec2(0, 0));
  body.SetEnabled(true);
  Step(10);
  EXPECT_LT(body.Position().y, 0);
  Destroy(resting);
}

TEST_F(PhysicsTest, BodiesAreDrawnBetweenTheirLastTwoSteps) {
  Body& body = MakeBody("it", {0, 0}, BodyType::Kinematic);
  SceneObject& hat = CreateObject("hat", body.object);
  hat.SetLocalPosition(Vec2(0, 1));
  body.SetVelocity({10, 0});
  body.SetAngularVelocity(500);
  Step(9);
  EXPECT_NEAR(body.Position().x, 1.8f, 1e-3f);
  EXPECT_NEAR(body.Rotation(), 90, 0.01f);
  Physics::Smooth(0.25f);
  EXPECT_NEAR(body.object->Drawn().origin.x, 1.65f, 1e-3f);
  EXPECT_LT(glm::distance(hat.Drawn().origin, Vec2(1.65f, 0) + Rotated({0, 1}, 82.5f)), 1e-3f);
  body.SetPosition({50, 0});
  Physics::Smooth(0.5f);
  EXPECT_EQ(body.object->Drawn().origin, Vec2(50, 0)) << "it wasn't seen on the way";
}

TEST_F(PhysicsTest, FastThingsPassNothingWhenAskedTo) {
  SceneObject& original = CreateTemplate("arrow");
  original.Add<CircleCollider>().SetRadius(0.1f);
  ReadAuthored(TypeOf<Body>(), &original.Add<Body>(), Json::Parse(R"({"fastMoving": true, "gravityScale": 0})"),
               nullptr);
  Body& board = MakeBody("board", {10, 0});
  board.object->Get<BoxCollider>()->SetSize({0.1f, 3});
  board.SetGravityScale(0);
  Body& arrow = *Clone(original).Get<Body>();
  arrow.object->Add<Bystander>();
  arrow.SetVelocity({90, 0});
  Step(10);
  EXPECT_THAT(Heard(), Contains("arrow begin board"));
  EXPECT_GT(board.Velocity().x, 1);
  Destroy(original);
}

TEST_F(PhysicsTest, NothingHangsInTheAirAsleep) {
  BoxCollider& floor = MakeFloor();
  const std::pair<const char*, std::function<void(Body&)>> ways[] = {
      {"its floor is gone", [&](Body&) { floor.SetEnabled(false); }},
      {"its floor is lowered",
       [&](Body&) {
         floor.object->SetPosition({0, -3});
       }},
      {"its floor shrinks",
       [&](Body&) {
         floor.SetSize({100, 0.1f});
       }},
      {"its floor lets it through", [&](Body& body) { floor.SetTrigger(true); }},
      {"it was out meanwhile",
       [&](Body& body) {
         body.SetSimulated(false);
         Step();
         floor.SetEnabled(false);
         Step();
         body.SetSimulated(true);
       }},
      {"it was switched off meanwhile",
       [&](Body& body) {
         body.object->SetActive(false);
         Step();
         floor.SetEnabled(false);
         Step();
         body.object->SetActive(true);
       }},
      {"it is lifted",
       [&](Body& body) {
         body.SetPosition({0, 2});
       }},
      {"it shrinks", [&](Body& body) { body.object->SetLocalScale(0.5f); }},
  };
  for (const auto& [way, act] : ways) {
    SCOPED_TRACE(way);
    floor.SetEnabled(true);
    floor.SetTrigger(false);
    floor.SetSize({100, 1});
    floor.object->SetPosition({0, -0.5f});
    Body& body = MakeBody("it", {0, 0.5f});
    Step(60);
    ASSERT_TRUE(body.Asleep());
    act(body);
    const float before = body.Position().y;
    Step(10);
    EXPECT_LT(body.Position().y, before - 0.1f);
    Destroy(*body.object);
    Step();
  }
}

TEST_F(PhysicsTest, MassStaysWhatWasAskedFor) {
  Body& body = MakeBody("it", {0, 0});
  body.SetMass(7);
  const float inertia = body.Inertia();
  EXPECT_NEAR(inertia, 7 / 6.0f, 0.01f);
  auto& box = *body.object->Get<BoxCollider>();
  Collider* added = nullptr;
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"more shapes", [&] { added = &CreateObject("arm", body.object).Add<CircleCollider>(); }},
      {"fewer shapes", [&] { Destroy(*added->object); }},
      {"another size",
       [&] {
         box.SetSize({3, 4});
       }},
      {"another scale", [&] { body.object->SetLocalScale(0.3f); }},
      {"another type", [&] { body.SetType(BodyType::Static), Step(), body.SetType(BodyType::Dynamic); }},
      {"no turning", [&] { body.SetFixedRotation(true); }},
      {"turning again", [&] { body.SetFixedRotation(false); }},
      {"out and in", [&] { body.SetSimulated(false), Step(), body.SetSimulated(true); }},
      {"off and on", [&] { body.object->SetActive(false), Step(), body.object->SetActive(true); }},
      {"no shape", [&] { box.SetEnabled(false); }},
  };
  for (const auto& [what, change] : changes) {
    change();
    body.SetVelocity({0, 0});
    body.Push({7, 0}, Force::Impulse);
    EXPECT_FLOAT_EQ(body.Velocity().x, 1) << what;
    Step();
  }
  box.SetEnabled(true);
  box.SetSize({1, 1});
  body.object->SetLocalScale(1);
  body.SetMass(14);
  EXPECT_NEAR(body.Inertia(), 2 * inertia, 1e-3f);
}

TEST_F(PhysicsTest, WhatStoodStillFallsAsAWhole) {
  Make<PolygonCollider>("ground", {0, 0}).SetPaths({Hollow()});
  Body& arch = MakeBody<PolygonCollider>("arch", {0, 1}, BodyType::Static);
  arch.object->Get<PolygonCollider>()->SetPaths({{{-1, 0}, {-0.8f, 0}, {0, 0.8f}, {0.8f, 0}, {1, 0}, {0, 1}}});
  Step(5);
  EXPECT_EQ(arch.Position().y, 1);
  arch.SetType(BodyType::Dynamic);
  Step(100);
  EXPECT_NEAR(arch.Position().y, 0, 0.01f);
}

TEST_F(PhysicsTest, SurfacesRubAndBounceAsAuthored) {
  const auto material = [](float bounciness, Combine combine) {
    auto material = std::make_shared<PhysicsMaterial>();
    material->bounciness = bounciness;
    material->bounceCombine = combine;
    return material;
  };
  BoxCollider& floor = MakeFloor();
  const std::tuple<float, Combine, float, Combine, float> cases[] = {
      {0.8f, Combine::Average, 0.2f, Combine::Average, 0.5f},
      {0.8f, Combine::Minimum, 0.2f, Combine::Average, 0.2f},
      {0.8f, Combine::Multiply, 0.5f, Combine::Minimum, 0.4f},
      {0.8f, Combine::Average, 0.2f, Combine::Maximum, 0.8f},
  };
  for (const auto& [own, ownRule, other, otherRule, expected] : cases) {
    Body& ball = MakeBody<CircleCollider>("ball", {0, 1});
    ball.SetGravityScale(0);
    ball.SetVelocity({0, -10});
    ball.SetMaterial(material(own, ownRule));
    floor.SetMaterial(material(other, otherRule));
    EXPECT_FLOAT_EQ(ball.object->Get<Collider>()->Bounciness(), own);
    Step(10);
    EXPECT_NEAR(ball.Velocity().y, 10 * expected, 0.01f);
    Destroy(*ball.object);
  }
  floor.SetMaterial(nullptr);
}

// --- colliders

TEST_F(PhysicsTest, EverythingRestsOnEverythingWithoutAGap) {
  const std::pair<const char*, std::function<void(SceneObject&)>> grounds[] = {
      {"a box",
       [](SceneObject& object) {
         auto& box = object.Add<BoxCollider>();
         box.SetSize({12, 1});
         box.SetOffset({0, -0.5f});
       }},
      {"an outline", [](SceneObject& object) { object.Add<PolygonCollider>().SetPaths({Hollow()}); }},
      {"a line",
       [](SceneObject& object) {
         object.Add<EdgeCollider>().SetPoints({{-6, 0}, {0, 0}, {6, 0}});
       }},
      {"a line from right to left",
       [](SceneObject& object) {
         object.Add<EdgeCollider>().SetPoints({{6, 0}, {-6, 0}});
       }},
      {"a mirrored outline",
       [](SceneObject& object) {
         object.Add<PolygonCollider>().SetPaths({Hollow()});
         object.SetLocalScale({-1, 1, 1});
       }},
  };
  for (const auto& [ground, make] : grounds) {
    make(CreateObject("ground"));
    Body& box = MakeBody<BoxCollider>("box", {-3, 0.6f});
    Body& ball = MakeBody<CircleCollider>("ball", {-1.5f, 0.6f});
    Body& capsule = MakeBody<CapsuleCollider>("capsule", {0.5f, 0.6f});
    Body& outline = MakeBody<PolygonCollider>("outline", {3, 0.6f});
    outline.object->Get<PolygonCollider>()->SetPaths(
        {{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {0, 0}, {-0.5f, 0.5f}}});
    Step(100);
    for (Body* body : {&box, &ball, &capsule, &outline}) {
      EXPECT_NEAR(body->Position().y, 0.4975f, 0.003f) << body->object->name << " on " << ground;
      EXPECT_TRUE(body->Asleep()) << body->object->name << " on " << ground;
    }
    Scenes::Close();
  }
}

TEST_F(PhysicsTest, CollidersGrowWithTheirObjectSmoothly) {
  const std::function<void(SceneObject&)> shapes[] = {
      [](SceneObject& object) { object.Add<BoxCollider>(); },
      [](SceneObject& object) { object.Add<CircleCollider>(); },
      [](SceneObject& object) {
        object.Add<CapsuleCollider>().SetSize({1, 1});
      },
      [](SceneObject& object) { object.Add<PolygonCollider>(); },
  };
  for (const auto& add : shapes) {
    SceneObject& shield = CreateObject("shield");
    shield.SetLocalScale(0);
    shield.Add<Body>().SetType(BodyType::Kinematic);
    add(shield);
    Body& rider = MakeBody("rider", {0, 0.7f});
    rider.SetFixedRotation(true);
    rider.object->Add<Bystander>();
    Step(30);
    float height = rider.Position().y;
    EXPECT_LT(height, 0) << "nothing is there at scale 0";
    rider.SetPosition({0, 0.7f});
    rider.SetVelocity({0, 0});
    shield.SetLocalScale(0.2f);
    Step(20);
    Heard();
    height = rider.Position().y;
    for (int step = 0; step < 100; ++step) {
      shield.SetLocalScale({(step % 2 ? -1 : 1) * (0.2f + 0.02f * float(step)), 0.2f + 0.02f * float(step), 1});
      Step();
      EXPECT_NEAR(rider.Position().y - height, 0.01f, 0.012f);
      height = rider.Position().y;
    }
    EXPECT_NEAR(height, 1.6f, 0.03f);
    EXPECT_THAT(Heard(), IsEmpty());
    Scenes::Close();
  }
}

TEST_F(PhysicsTest, TerrainCutDuringAStepDropsWhatRestedOnIt) {
  auto& ground = Make<PolygonCollider>("ground", {0, 0});
  ground.SetPaths({{{-9, -5}, {9, -5}, {9, 0}, {-9, 0}}});
  Body& sleeper = MakeBody("sleeper", {0, 0.5f});
  Step(60);
  ASSERT_TRUE(sleeper.Asleep());
  Body& bomb = MakeBody("bomb", {5, 0.6f});
  auto& fuse = bomb.object->Add<Bystander>();
  fuse.onBegin = [&](const Contact&) {
    ground.SetPaths({{{-9, -5}, {9, -5}, {9, 0}, {2, 0}, {2, -3}, {-2, -3}, {-2, 0}, {-9, 0}}});
    std::array<Ref<Collider>, 9> found;
    EXPECT_EQ(Physics::OverlapCircle({0, -1}, 0.3f, {}, found).size(), 0) << "already open";
    EXPECT_EQ(Physics::OverlapCircle({-4, -4}, 0.1f, {}, found).size(), 1) << "solid, and one whatever its pieces";
  };
  Step(100);
  EXPECT_NEAR(sleeper.Position().y, -2.5f, 0.01f);
  EXPECT_NEAR(bomb.Position().y, 0.5f, 0.01f);
}

TEST_F(PhysicsTest, NothingCatchesOnSeamsOfTheGround) {
  std::vector<Vec2> comb{{40, 0}, {-40, 0}};  // its teeth hang down, so that it is cut into many pieces
  for (int i = 0; i < 40; ++i) comb.insert(comb.end(), {{-40 + 2 * float(i), -3}, {-39 + 2 * float(i), -0.3f}});
  auto smooth = std::make_shared<PhysicsMaterial>();
  smooth->friction = 0;
  smooth->frictionCombine = Combine::Minimum;
  auto& ground = Make<PolygonCollider>("ground", {0, 0});
  ground.SetPaths({comb});
  ground.SetMaterial(smooth);
  Body& sled = MakeBody("sled", {-30, 0.5f});
  Step(10);
  sled.SetVelocity({10, 0});
  for (int step = 0; step < 250; ++step) {
    Step();
    ASSERT_NEAR(sled.Velocity().x, 10, 0.01f);
    ASSERT_NEAR(sled.Position().y, 0.5f, 0.01f);
  }
}

TEST_F(PhysicsTest, WhatSankIntoTheGroundComesUpAgain) {
  auto& ground = Make<PolygonCollider>("ground", {0, 0});
  ground.SetPaths({{{-20, -9}, {20, -9}, {20, 0}, {3, 0}, {0, -2}, {-3, 0}, {-20, 0}}});
  for (const float depth : {0.2f, 0.5f, 0.8f, 1.5f}) {
    Body& body = MakeBody("it", {10, 0.5f - depth});
    Step(200);
    EXPECT_NEAR(body.Position().y, 0.5f, 0.01f) << depth;
    Destroy(*body.object);
  }
}

// --- joints

TEST_F(PhysicsTest, JointsBreakByForceAndWithWhatTheyHold) {
  Body& lamp = MakeBody("lamp", {0, 0});
  lamp.SetMass(10);
  auto& hook = lamp.object->Add<HingeJoint>();
  hook.anchor = {0, 2};
  hook.breakForce = 150;
  lamp.object->Add<Bystander>();
  Step(50);
  EXPECT_NEAR(lamp.Position().y, 0, 0.01f);
  EXPECT_NEAR(hook.ReactionForce(), 98.1f, 1);
  EXPECT_THAT(Heard(), IsEmpty());
  const Ref<HingeJoint> held = &hook;
  lamp.Push({0, -100});
  Step();
  EXPECT_THAT(Heard(), ElementsAre("lamp break lamp"));
  EXPECT_FALSE(held);
  Step(20);
  EXPECT_LT(lamp.Position().y, -0.5f);

  Body& crane = MakeBody("crane", {5, 0}, BodyType::Kinematic);
  Body& load = MakeBody("load", {5, -2});
  const Ref<FixedJoint> joint = &load.object->Add<FixedJoint>();
  joint->connected = &crane;
  crane.SetVelocity({0, 1});
  Step(50);
  EXPECT_NEAR(load.Position().y, -1, 0.02f);
  EXPECT_NEAR(load.Rotation(), 0, 0.5f);
  Destroy(*crane.object);
  Step(50);
  EXPECT_FALSE(joint) << "what it was joined to is gone";
  EXPECT_LT(load.Position().y, -2);
}

// A chain is paid out by moving the place where its first link hangs, every step.
TEST_F(PhysicsTest, AMovedHingeDoesNotSwing) {
  Body& winch = MakeBody("winch", {0, 0}, BodyType::Static);
  Body* above = &winch;
  HingeJoint* first = nullptr;
  for (int i = 0; i < 5; ++i) {
    Body& link = MakeBody<CapsuleCollider>("link", {0, -0.3f - 0.4f * float(i)});
    link.object->SetLayer(Layers::Find("JointedSegments"));
    auto& collider = *link.object->Get<CapsuleCollider>();
    collider.SetVertical(true);
    collider.SetSize({0.1f, 0.4f});
    auto& hinge = link.object->Add<HingeJoint>();
    hinge.connected = above;
    hinge.autoAnchor = false;
    hinge.anchor = {0, 0.2f};
    hinge.connectedAnchor = {0, i ? -0.2f : -0.1f};
    hinge.limited = true;
    hinge.minAngle = -45;
    hinge.maxAngle = 45;
    if (!i) first = &hinge;
    above = &link;
  }
  winch.object->Get<Collider>()->SetTrigger(true);
  Step(50);
  for (int step = 0; step < 100; ++step) {
    first->connectedAnchor.y -= 0.01f;
    first->Refresh();
    const float before = above->Position().y;
    Step();
    if (step > 20) EXPECT_NEAR(above->Position().y - before, -0.01f, 0.002f);
    EXPECT_NEAR(above->Position().x, 0, 0.001f);
  }
  Step(20);
  EXPECT_NEAR(above->Position().y, -1.9f - 1, 0.01f);
}

TEST_F(PhysicsTest, HingesHoldTheirAnglesAndSpringsTheirDistance) {
  Body& door = MakeBody("door", {0, 0});
  auto& hinge = door.object->Add<HingeJoint>();
  hinge.anchor = {-0.5f, 0};
  hinge.limited = true;
  hinge.minAngle = -30;
  hinge.maxAngle = 10;
  Body& weight = MakeBody("weight", {5, 0});
  auto& spring = weight.object->Add<SpringJoint>();
  spring.autoAnchor = false;
  spring.connectedAnchor = {5, 4};
  spring.distance = 3;
  spring.frequency = 5;
  spring.damping = 1;
  Step(200);
  EXPECT_NEAR(door.Rotation(), -30, 1);
  EXPECT_NEAR(weight.Position().y, 1, 0.05f);
}

// --- effectors

TEST_F(PhysicsTest, WindConveyorsAndOneWayPlatforms) {
  auto& wind = Make<BoxCollider>("wind", {0, 0});
  wind.SetTrigger(true);
  wind.SetSize({4, 4});
  auto& effector = wind.object->Add<AreaEffector>();
  effector.force = 2 * 9.81f;
  effector.angle = 90;
  effector.layers = Layers::Mask({"Blocks"});
  Body &lifted = MakeBody("lifted", {-1, 0}), &falling = MakeBody("falling", {1, 0});
  lifted.object->SetLayer(Layers::Find("Blocks"));
  lifted.object->Add<CircleCollider>();  // pushed once all the same
  Step(11);
  EXPECT_NEAR(lifted.Velocity().y, 0.2f * 9.81f, 0.5f);
  EXPECT_NEAR(falling.Velocity().y, -0.22f * 9.81f, 0.1f);
  Scenes::Close();

  BoxCollider& floor = MakeFloor();
  floor.object->Add<SurfaceEffector>().speed = 2;
  Body& carried = MakeBody("carried", {0, 0.5f});
  Step(100);
  EXPECT_NEAR(carried.Velocity().x, 2, 0.05f);
  Scenes::Close();

  auto& plank = Make<BoxCollider>("plank", {0, 0});
  plank.SetSize({4, 0.2f});
  plank.object->Add<OneWayPlatform>();
  Body& jumper = MakeBody("jumper", {0, -1});
  jumper.SetVelocity({0, 8});
  float highest = 0;
  for (int step = 0; step < 150; ++step, highest = std::max(highest, jumper.Position().y)) Step();
  EXPECT_GT(highest, 1.5f) << "it jumps through from below";
  EXPECT_NEAR(jumper.Position().y, 0.6f, 0.01f) << "and lands on it";
}

// --- questions

class PhysicsQuestions : public PhysicsTest {
 protected:
  void SetUp() override {
    PhysicsTest::SetUp();
    std::vector<Vec2> bowl{{-4, -3}, {4, -3}, {4, 0}, {3, 0}, {2, -2}, {-2, -2}, {-3, 0}, {-4, 0}};
    Add<PolygonCollider>("terrain", {0, 0}, "Terrain").SetPaths({bowl});
    Add<CircleCollider>("ball", {0, -1.5f}, "Blocks");
    Add<BoxCollider>("crate", {1.2f, -1.4f}, "Blocks");
    Add<BoxCollider>("zone", {0, 0}, "Mechanics").SetTrigger(true);
  }
  template <class T>
  T& Add(std::string_view name, Vec2 position, std::string_view layer) {
    T& collider = Make<T>(name, position);
    collider.object->SetLayer(Layers::Find(layer));
    return collider;
  }
  static std::vector<std::string> Names(std::span<const Ref<Collider>> found) {
    std::vector<std::string> names;
    for (const Ref<Collider>& collider : found) names.push_back(collider->object->name);
    return names;
  }
  std::array<Ref<Collider>, 10> found;
};

TEST_F(PhysicsQuestions, OverlapsComeOnceInOrderAndFiltered) {
  const QueryFilter blocks{Layers::Mask({"Blocks"})}, all{AllLayers, true};
  EXPECT_THAT(Names(Physics::OverlapCircle({0, 0}, 9, {}, found)), ElementsAre("terrain", "ball", "crate"));
  EXPECT_THAT(Names(Physics::OverlapCircle({0, 0}, 9, all, found)), ElementsAre("terrain", "ball", "crate", "zone"));
  EXPECT_THAT(Names(Physics::OverlapCircle({0, 0}, 9, blocks, found)), ElementsAre("ball", "crate"));
  EXPECT_THAT(Names(Physics::OverlapCircle({0, 0}, 9, {}, std::span(found).first(2))), ElementsAre("terrain", "ball"));
  EXPECT_THAT(Names(Physics::OverlapCircle({-3.5f, -2.5f}, 0.1f, {}, found)), ElementsAre("terrain")) << "from inside";
  EXPECT_THAT(Names(Physics::OverlapCircle({0, -0.6f}, 0.3f, {}, found)), IsEmpty()) << "the bowl is open";
  EXPECT_THAT(Names(Physics::OverlapBox({0, -0.7f}, {4, 0.2f}, 0, {}, found)), IsEmpty());
  EXPECT_THAT(Names(Physics::OverlapBox({0, -0.7f}, {4, 0.2f}, 90, {}, found)), ElementsAre("terrain", "ball"));
  EXPECT_THAT(Names(Physics::OverlapCapsule({0, -0.7f}, {4, 0.2f}, false, 0, {}, found)), IsEmpty());
  EXPECT_THAT(Names(Physics::OverlapCapsule({0, -0.7f}, {0.2f, 4}, true, 0, {}, found)),
              ElementsAre("terrain", "ball"));

  const Collider& crate = *Find<BoxCollider>();
  EXPECT_THAT(Names(Physics::Overlap(crate, {}, found)), IsEmpty());
  EXPECT_THAT(Names(Physics::Overlap(crate, {{0.3f, -1.6f}, 45}, {}, found)), ElementsAre("terrain", "ball"));
}

TEST_F(PhysicsQuestions, ForShowTheyMoveNothing) {
  const auto above = [](bool forShow) {
    return Physics::Raycast({0, 5}, {0, -1}, 100, {.layers = Layers::Mask({"Blocks"}), .forShow = forShow});
  };
  Physics::Step();
  SceneObject& ball = *above(true)->collider->object;
  ball.SetPosition(Vec2(3, 0));
  EXPECT_TRUE(above(true));
  EXPECT_FALSE(above(false));
  ball.SetPosition(Vec2(0));
  EXPECT_FALSE(above(true));
  Physics::Step();
  Destroy(ball);
  EXPECT_FALSE(above(true)) << "nobody can do anything with it any more";
}

TEST_F(PhysicsQuestions, RaysAndSweepsFindWhatIsInTheWay) {
  std::optional<Hit> hit = Physics::Raycast({0, 5}, {0, -3}, 100);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->collider->object->name, "ball");
  EXPECT_NEAR(hit->distance, 6, 0.01f);
  EXPECT_NEAR(hit->point.y, -1, 0.01f);
  EXPECT_NEAR(hit->normal.y, 1, 0.01f);
  EXPECT_FALSE(Physics::Raycast({0, 5}, {0, -1}, 5.9f));
  hit = Physics::Raycast({0, 5}, {0, -1}, 100, {Layers::Mask({"Terrain"})});
  EXPECT_NEAR(hit->distance, 7, 0.01f);

  Physics::Step();
  EXPECT_NEAR(Physics::GroundBelow({0, 5}, 100, AllLayers).value().y, -1, 0.02f);
  EXPECT_NEAR(Physics::GroundBelow({0, 5}, 100, Layers::Mask({"Terrain"})).value().y, -2, 0.02f);
  EXPECT_FALSE(Physics::GroundBelow({0, 5}, 5.9f, AllLayers));

  // A carried body isn't in the world, but its shape can be swept; its own colliders are never in the way.
  Body& carried = MakeBody("carried", {0.6f, 3});
  carried.SetSimulated(false);
  CreateObject("arm", carried.object).Add<CircleCollider>();
  std::array<Hit, 10> buffer;
  const std::span<Hit> hits = Physics::Cast(*carried.object->Get<BoxCollider>(), {0, -1}, 10, {}, buffer);
  ASSERT_EQ(hits.size(), 3);
  EXPECT_EQ(hits[0].collider->object->name, "crate");
  EXPECT_NEAR(hits[0].distance, 3.4f, 0.01f);
  EXPECT_EQ(hits[1].collider->object->name, "ball");
  EXPECT_GT(hits[1].distance, 3.5f);
  EXPECT_EQ(hits[2].collider->object->name, "terrain");
  EXPECT_NEAR(hits[2].distance, 4.5f, 0.01f);
}

TEST_F(PhysicsQuestions, DistancesBetweenColliders) {
  const Collider &terrain = *Find<PolygonCollider>(), &ball = *Find<CircleCollider>(), &crate = *Find<BoxCollider>();
  EXPECT_EQ(terrain.ClosestPoint({-3.5f, -1}), Vec2(-3.5f, -1)) << "inside";
  EXPECT_LT(glm::distance(terrain.ClosestPoint({0, -1}), {0, -2}), 1e-3f);
  EXPECT_TRUE(terrain.Contains({0, -2.5f}));
  EXPECT_FALSE(terrain.Contains({0, -1}));

  const Separation apart = Physics::Separate(ball, crate);
  EXPECT_NEAR(apart.distance, 0.2f, 1e-3f);
  EXPECT_NEAR(apart.normal.x, 1, 1e-3f);
  EXPECT_NEAR(apart.pointA.x, 0.5f, 1e-3f);
  EXPECT_NEAR(apart.pointB.x, 0.7f, 1e-3f);
  const Separation within = Physics::Separate(ball, {{5, 5}, 0}, crate, {{5, 5.8f}, 90});
  EXPECT_NEAR(within.distance, -0.2f, 1e-3f);
  EXPECT_NEAR(within.normal.y, 1, 1e-3f);

  Body& body = Make<Body>("pair", {9, 0});
  CreateObject("left", body.object).Add<CircleCollider>().object->SetLocalPosition(Vec2(-2, 0));
  CreateObject("right", body.object).Add<CircleCollider>().object->SetLocalPosition(Vec2(2, 0));
  EXPECT_LT(glm::distance(body.ClosestPoint({14, 0}), {11.5f, 0}), 1e-3f);
  EXPECT_LT(glm::distance(body.ClosestPoint({7, 9}), {7, 0.5f}), 1e-3f);
}

// --- whatever comes

TEST_F(PhysicsTest, NumbersThatAreNoneAreRefused) {
  Body& body = MakeBody("it", {1, 2});
  auto& box = *body.object->Get<BoxCollider>();
  auto& outline = body.object->Add<PolygonCollider>();
  auto& line = body.object->Add<EdgeCollider>();
  Step();
  std::array<Ref<Collider>, 1> found;
  for (const float bad : {NAN, INFINITY}) {
    const std::function<void()> acts[] = {
        [&] {
          body.SetVelocity({0, bad});
        },
        [&] { body.SetAngularVelocity(bad); },
        [&] { body.SetMass(bad); },
        [&] { body.SetMass(0); },
        [&] { body.SetGravityScale(bad); },
        [&] {
          body.SetCenterOfMass({bad, 0});
        },
        [&] {
          body.Push({bad, 0});
        },
        [&] {
          body.PushAt({1, 0}, {bad, 0}, Force::Impulse);
        },
        [&] { body.Turn(bad); },
        [&] {
          box.SetSize({bad, 1});
        },
        [&] { box.SetEdgeRadius(bad); },
        [&] {
          box.SetOffset({bad, 1});
        },
        [&] {
          outline.SetPaths({{{0, 0}, {1, 0}, {bad, 1}}});
        },
        [&] {
          line.SetPoints({{0, 0}, {bad, 1}});
        },
        [&] {
          Physics::OverlapCircle({bad, 0}, 1, {}, found);
        },
        [&] {
          Physics::OverlapBox({0, 0}, {1, bad}, 0, {}, found);
        },
        [&] {
          Physics::Raycast({0, 0}, {bad, 0}, 1);
        },
        [&] {
          Physics::SetGravity({bad, 0});
        },
    };
    for (size_t i = 0; i < std::size(acts); ++i) EXPECT_THROW(acts[i](), std::invalid_argument) << i;
  }
  const Vec2 before = body.Position();
  for (const float bad : {NAN, INFINITY, 1e30f}) {
    body.SetPosition({bad, 0});
    Step();
    EXPECT_EQ(TakeErrors(), 1) << "heard once";
    EXPECT_LT(glm::distance(body.Position(), before), 0.5f);
  }
  body.object->SetLocalScale(NAN);
  Step();
  body.object->SetLocalScale(1e30f);
  Step();
  body.object->SetLocalScale(1);
  Step();
  EXPECT_EQ(Physics::OverlapCircle(body.Position(), 1, {}, found).size(), 1);
}

// Slivers, corners on top of each other, outlines that cross themselves: all kinds, of bodies in the midst of others.
TEST_F(PhysicsTest, AnyShapeIsBorne) {
  MakeFloor(-3);
  std::mt19937 random(1);
  const auto draw = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); };
  const auto size = [&] {
    return std::pow(10.0f, draw(-6, 1)) * (random() % 5 ? 1.0f : -1.0f) * float(random() % 7 != 0);
  };
  for (int round = 0; round < 400; ++round) {
    std::vector<std::vector<Vec2>> paths(1 + random() % 3);
    for (auto& path : paths) {
      const float spread = size(), grid = random() % 2 ? 0.01f : 1e-4f;
      for (int i = int(random() % 12); i > 0; --i)
        path.push_back(glm::round(Vec2(draw(-spread, spread), draw(-spread, spread)) / grid) * grid);
    }
    Body& body = Make<Body>("it", {draw(-3, 3), draw(-2, 3)});
    body.SetType(BodyType(random() % 3));
    switch (random() % 5) {
      case 0:
        body.object->Add<PolygonCollider>().SetPaths(paths);
        break;
      case 1:
        body.object->Add<EdgeCollider>().SetPoints(paths[0]);
        break;
      case 2:
        body.object->Add<CapsuleCollider>().SetSize({size(), size()});
        break;
      case 3:
        body.object->Add<BoxCollider>().SetSize({size(), size()});
        body.object->Get<BoxCollider>()->SetEdgeRadius(std::abs(size()));
        break;
      case 4:
        body.object->Add<CircleCollider>().SetRadius(std::abs(size()));
    }
    body.object->SetLocalScale({size(), size(), 1});
    body.SetAngularVelocity(draw(-900, 900));
    Step(3);
    for (Ref<Body> each : FindAll<Body>()) ASSERT_TRUE(IsFinite(each->Position())) << "round " << round;
    if (round % 20 == 19) Scenes::Close(), MakeFloor(-3);
  }
}

// Does something by chance in each of its hooks, and checks that none is called twice for the same.
class Rascal : public Component {
 public:
  static inline std::mt19937 random;
  static inline int deeds = 0, repeats = 0;

  void FixedUpdate() override { Maybe(30); }
  void OnDisabled() override { touching.clear(); }
  void OnContactBegin(const Contact& contact) override { Began(*contact.own, *contact.other); }
  void OnContactStay(const Contact&) override { Maybe(50); }
  void OnContactEnd(const Contact& contact) override { Ended(*contact.own, *contact.other); }
  void OnTriggerEnter(Collider& other) override { Began(other, other); }
  void OnTriggerExit(Collider& other) override { Ended(other, other); }
  void OnJointBreak(Joint&) override { Maybe(2); }

  static float Draw(float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); }

  static Body& MakeOne() {
    Body& body = MakeAnything();
    body.object->Add<Rascal>();
    return body;
  }
  DESCRIBE(Rascal, (Component))

 private:
  std::set<std::pair<int, int>> touching;  // what it was heard of its own object's colliders

  void Began(const Collider& own, const Collider& other) {
    if (own.object == object) repeats += !touching.emplace(own.InstanceId(), other.InstanceId()).second;
    Maybe(4);
  }
  void Ended(const Collider& own, const Collider& other) {
    touching.erase({own.InstanceId(), other.InstanceId()});
    Maybe(4);
  }
  void Maybe(uint32_t oneIn) {
    if (random() % oneIn == 0) Act();
  }

  static std::vector<Vec2> Star() {
    std::vector<Vec2> path;
    for (int i = 0, points = 3 + int(random() % 20); i < points; ++i)
      path.push_back(Rotated({Draw(0.2f, 0.8f), 0}, 360.0f * float(i) / float(points)));
    return path;
  }

  static Body& MakeAnything() {
    SceneObject& one = CreateObject("one");
    one.SetPosition({Draw(-8, 8), Draw(0, 8)});
    one.SetLayer(int(random() % 15));
    Body& body = one.Add<Body>();
    body.SetType(random() % 6 ? BodyType::Dynamic : BodyType(random() % 3));
    body.SetReportsAllContacts(random() % 4 == 0);
    switch (random() % 5) {
      case 0:
        one.Add<CircleCollider>();
        break;
      case 1:
        one.Add<BoxCollider>();
        break;
      case 2:
        one.Add<CapsuleCollider>();
        break;
      case 3:
        one.Add<EdgeCollider>();
        break;
      case 4:
        one.Add<PolygonCollider>().SetPaths({Star()});
    }
    return body;
  }

  void Act() {
    ++deeds;
    const std::vector<Ref<Body>> all = FindAll<Body>(Inactive::Include);
    if (all.size() < 20) return void(MakeOne());
    Body &it = *all[random() % all.size()], &other = *all[random() % all.size()];
    if (!it.object->Get<Collider>() || !other.object->Get<Collider>()) return Destroy(*it.object);
    Collider& collider = *it.object->Get<Collider>();
    switch (random() % 22) {
      case 0:
      case 1:
        if (all.size() < 60) MakeOne();
        break;
      case 2:
        return Destroy(*it.object);
      case 3:
        for (const SceneObject* above = other.object; above; above = above->Parent())
          if (above == it.object) return;
        return it.object->SetParent(other.object);
      case 4:
      case 5:
        return it.object->SetParent(nullptr);
      case 6:
        return it.object->SetActive(!it.object->ActiveSelf());
      case 7:
        return it.SetSimulated(!it.Simulated());
      case 8:
        return collider.SetEnabled(!collider.enabled);
      case 9:
        return collider.SetTrigger(!collider.IsTrigger());
      case 10:
        return it.SetType(BodyType(random() % 3));
      case 11:
        return it.object->SetLocalScale({Draw(-2, 2), Draw(0, 2), 1});
      case 12:
        return it.object->SetPosition({Draw(-8, 8), Draw(0, 8)});
      case 13: {
        Joint& joint = random() % 2 ? static_cast<Joint&>(it.object->Add<HingeJoint>()) : it.object->Add<SpringJoint>();
        joint.connected = &other == &it ? nullptr : &other;
        joint.breakForce = Draw(0, 500);
        return;
      }
      case 14:
        for (Ref<Joint> joint : FindAll<Joint>())
          if (random() % 3 == 0) Destroy(*joint);
        break;
      case 15:
        if (const Ref<PolygonCollider> outline = it.object->Get<PolygonCollider>()) outline->SetPaths({Star()});
        break;
      case 16: {
        std::array<Ref<Collider>, 9> found;
        for (const Ref<Collider>& near : Physics::Overlap(collider, {it.Position(), 45}, {AllLayers, true}, found))
          if (const Ref<Body> body = near->GetBody()) body->Push({Draw(-9, 9), 9}, Force::Impulse);
        break;
      }
      case 17:
        for (Ref<Joint> joint : it.object->GetAll<Joint>()) Destroy(*joint);
        return Destroy(it);
      case 18:
        return Destroy(collider);
      case 19:
        return Physics::IgnoreContacts(collider, *other.object->Get<Collider>(), random() % 2);
      case 20:
        return it.object->SetLayer(int(random() % 15), true);
      case 21:
        it.SetMass(Draw(0.1f, 50));
        return it.SetFixedRotation(random() % 2);
    }
  }
};
REGISTER(Rascal)

TEST_F(PhysicsTest, NoMischiefInHooksBreaksTheWorldAndItPlaysTheSameAgain) {
  const auto play = [](uint32_t seed) {
    Rascal::random.seed(seed);
    Rascal::deeds = Rascal::repeats = 0;
    std::vector<Vec2> ways;
    for (int i = 0; i < 40; ++i) Rascal::MakeOne();
    for (int step = 0; step < 500; ++step) {
      if (step % 50 == 0) Make<PolygonCollider>("ground", {0, 0}).SetPaths({Hollow()});
      Step();
      for (Ref<Body> body : FindAll<Body>()) ways.push_back(body->Position());
    }
    EXPECT_GT(Rascal::deeds, 500);
    EXPECT_EQ(Rascal::repeats, 0) << "something began twice";
    Scenes::Close();
    return ways;
  };
  for (uint32_t seed = 1; seed <= 3; ++seed) {
    const std::vector<Vec2> ways = play(seed);
    EXPECT_TRUE(std::ranges::all_of(ways, IsFinite));
    EXPECT_TRUE(ways == play(seed)) << "seed " << seed;
  }
}

TEST(LayerMask, IsAuthoredByNames) {
  LayerMask mask;
  const auto read = [&](std::string_view text) {
    ReadAuthored(ValueType<LayerMask>(), &mask, Json::ParseAuthored(text, "wind.json"), nullptr);
  };
  read(R"(["Blocks", "Enemies"])");
  EXPECT_EQ(mask, Layers::Mask({"Enemies", "Blocks"}));
  EXPECT_EQ(WriteJson(mask), R"(["Blocks","Enemies"])");
  read("[]");
  EXPECT_EQ(mask, LayerMask());
  try {
    read("[\n\"Blocks\",\n\"Blokcs\"]");
    FAIL();
  } catch (const std::exception& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("wind.json:3: There is no layer \"Blokcs\""));
  }
}

}  // namespace
}  // namespace Engine
