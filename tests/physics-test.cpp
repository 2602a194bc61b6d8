#include "engine/physics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/describe.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/time.h"

namespace Engine {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

std::vector<std::string> told;
std::vector<std::string> Told() { return std::exchange(told, {}); }

// Tells what it is told: "ball begin floor" when a body called "ball" met the floor.
class Bystander : public Component {
 public:
  std::function<void(const Contact&)> onBegin;
  std::function<void(Collider&)> onEnter;
  Contact met{};  // the contact that began last
  int stays = 0;

  void OnContactBegin(const Contact& contact) override {
    met = contact;
    Tell("begin", *contact.otherObject);
    if (onBegin) onBegin(contact);
  }
  void OnContactStay(const Contact& contact) override { ++stays; }
  void OnContactEnd(const Contact& contact) override { Tell("end", *contact.otherObject); }
  void OnTriggerEnter(Collider& other) override {
    Tell("enter", *other.object);
    if (onEnter) onEnter(other);
  }
  void OnTriggerExit(Collider& other) override { Tell("exit", *other.object); }
  void OnJointBreak(Joint& joint) override { Tell("break", *joint.object); }
  DESCRIBE(Bystander, (Component))

 private:
  void Tell(std::string_view what, const SceneObject& other) {
    told.push_back(fmt::format("{} {} {}", object->name, what, other.name));
  }
};
REGISTER(Bystander)

class PhysicsTest : public testing::Test {
 protected:
  void SetUp() override { errors = Log::ErrorCount(); }
  void TearDown() override {
    Scenes::Close();
    Told();
    EXPECT_EQ(Log::ErrorCount(), errors) << "something was logged as an error";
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

  int errors = 0;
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
    EXPECT_THAT(Told(), Contains("block begin floor"));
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
         const int count = Physics::OverlapCircle({0, 0}, 50, {}, found);
         for (int i = 0; i < count; ++i)
           if (const Ref<Body> body = found[i]->GetBody()) body->Push({3, 9}, Force::Impulse);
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
    EXPECT_THAT(Told(), Contains("lower begin upper"));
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
    EXPECT_THAT(Told(), ElementsAre("left begin right", "right begin left"));
    Scenes::Close();
  }
}

TEST_F(PhysicsTest, WhatIsDestroyedHearsNoMore) {
  MakeFloor();
  Body& body = MakeBody("block", {0, 0.6f});
  body.object->Add<Bystander>().onBegin = [](const Contact& contact) { Destroy(*contact.own->object); };
  body.object->Add<Bystander>();
  Step(20);
  EXPECT_THAT(Told(), ElementsAre("block begin floor"));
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
    EXPECT_THAT(Told(), ElementsAre("block begin ground"));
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
        EXPECT_THAT(Told(), IsEmpty());

        for (int step = 0; step < 10; ++step) {  // its object carries it there
          zone.object->SetPosition({2 - 0.3f * float(step), 0});
          Step();
        }
        EXPECT_THAT(Told(), UnorderedElementsAre("it enter zone", "zone enter it"));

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
          EXPECT_THAT(Told(), Contains("zone exit it"));
          on();
          Step(2);
          EXPECT_THAT(Told(), UnorderedElementsAre("it enter zone", "zone enter it"));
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
        EXPECT_THAT(Told(),
                    ElementsAre("door begin wall", "door end wall", "door begin platform", "door end platform"));
        EXPECT_NEAR(witness.met.normal.x, 1, 0.01f) << "towards the door";
        EXPECT_GT(witness.met.pointCount, 0);
      } else {
        EXPECT_THAT(Told(), IsEmpty());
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
      {[&] { Layers::SetMeet(a, b, false); }, [&] { Layers::SetMeet(b, a, true); }},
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
    EXPECT_TRUE(Physics::Touching(collider, otherCollider));
    pass();  // also while they touch, and sleep
    Step(60);
    EXPECT_NEAR(other.Position().y, 0.5f, 0.02f);
    EXPECT_FALSE(Physics::Touching(collider, otherCollider));
    meet();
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
