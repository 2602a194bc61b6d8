// A scene made from a list of systems that rooms have, without a run.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/application.h"
#include "gameplay/Runtime/Mechanics/bouncing.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/gameplay-scope.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

// The test compares the number of resolved systems with the length of this list, so adding or
// removing a name moves the expected count too.
const SystemList tenSystems{
    "MessageQueueConsumptionSystem",
    "CannonSystem",
    "PneumaticTubeSystem",
    "PortalSystem",
    "ShockwaveSystem",
    "SceneObjectScalingSystem",
    "GameplayRewardSystem",
    "TrackedVfxSystem",
    "MovingPlatformsSystem",
    "DelayedExecutionSystem",
};

class SmallScope : public SceneScope {
 public:
  const std::shared_ptr<EarnedResources> earned = std::make_shared<EarnedResources>();

  // Registering the existing object, not a type, gives the scope the same list that the test reads
  // afterwards through `scene.earned`.
  void Configure(Builder& builder) override {
    GameplayBindings::Systems(builder, tenSystems);
    GameplayBindings::Services(builder);
    ContextQueueBinder::Bind(builder);
    builder.RegisterInstance(earned);
  }
  DESCRIBE(SmallScope, (SceneScope))
};
REGISTER(SmallScope)

TEST(SmallScene, PlaysWithTheSystemsThatItLists) {
  Application::Close();
  Application::StartHeadless();
  CreateObject("MainCamera").Add<Camera>();
  Clone(Assets::NeedTemplate("ui"), Vec3(0, -500, 0), 0);
  Clone(Assets::NeedTemplate("tube"), Vec3(0), 0);
  SmallScope& scene = CreateObject("Scene").Add<SmallScope>();
  scene.Build(Scopes::Root());
  EXPECT_EQ(scene.GetScope()->GetAll<GameplaySystemBase>().size(), tenSystems.names.size());
  Frames(60);
  // The bumper and ball are added only after this check, so the hit is played out in a scene that
  // is already active.
  EXPECT_EQ(scene.GetScope()->Get<GameplayStateHandler>()->State(), GameplayState::Active);

  Bumper& bumper = *Clone(Assets::NeedTemplate("bumper"), Vec3(20, 0, 0), 0).Get<Bumper>();
  bumper.hitRewardId = "gold";
  SceneObject& ball = CreateObject("Ball");
  // The ball starts 2 units above the bumper at the same x and is given no velocity, so the
  // simulation alone must bring them together within 60 frames.
  ball.SetPosition(Vec2(20, 2));
  ball.Add<CircleCollider>();
  ball.Add<Body>();
  Frames(60);
  // ElementsAre wants exactly one entry, so a second reward fails the test just as a missing one
  // does.
  EXPECT_THAT(*scene.earned, testing::ElementsAre(testing::Field(&ResourceAmount::ResourceId, "gold")));
  Application::Close();
}

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
