#include "engine/physics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/describe.h"
#include "engine/log.h"
#include "engine/time.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> told;
std::vector<std::string> Told() { return std::exchange(told, {}); }

// Tells what it is told: "ball begin floor" when a body called "ball" met the floor.
class Bystander : public Component {
 public:
  std::function<void(const Contact&)> onBegin;
  std::function<void(Collider&)> onEnter;
  Contact met{};  // the first contact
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
    EXPECT_THAT(Told(), testing::Contains("block begin floor"));
    EXPECT_FLOAT_EQ(witness.met.relativeVelocity.x, -1);
    EXPECT_FLOAT_EQ(witness.met.relativeVelocity.y, speed);
    EXPECT_EQ(witness.met.otherBody, nullptr);
    EXPECT_GT(witness.met.pointCount, 0);
    EXPECT_NEAR(witness.met.points[0].y, 0, 0.05f);
    EXPECT_NEAR(witness.met.normal.y, 1, 0.01f) << "towards the receiver";
    Destroy(*body.object);
  }
}

}  // namespace
}  // namespace Engine
