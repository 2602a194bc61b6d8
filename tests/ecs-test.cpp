#include "commons/Runtime/Ecs/world.h"

#include <gmock/gmock.h>

namespace Talvero::Commons::Ecs {
namespace {

struct Weight {
  float kilograms;
};

TEST(Ecs, IdsComeBackUntilAllWereMade) {
  World world(3);
  EXPECT_EQ(world.Create(), 0);
  EXPECT_EQ(world.Create(), 1);
  world.Destroy(1);
  world.Destroy(0);
  EXPECT_THROW(world.Destroy(0), std::logic_error);
  EXPECT_THROW(world.Destroy(2), std::logic_error);
  EXPECT_EQ(world.Create(), 0);
  EXPECT_EQ(world.Create(), 1);
  EXPECT_EQ(world.Create(), 2);
  world.Destroy(0);
  EXPECT_THROW(world.Create(), std::logic_error);
}

TEST(Ecs, AnEntityHasOneComponentOfAType) {
  World world(2);
  const EntityId first = world.Create(), second = world.Create();
  EXPECT_FALSE(world.HasComponent(second, typeid(Weight)));
  world.AddComponent(second, Weight{5});
  EXPECT_EQ(world.GetComponent<Weight>(second).kilograms, 5);
  EXPECT_TRUE(world.HasComponent(second, typeid(Weight)));
  EXPECT_THAT(world.GetStore<Weight>().GetAll(), testing::ElementsAre(second));

  EXPECT_THROW(world.AddComponent(second, Weight{6}), std::logic_error);
  EXPECT_THROW(world.AddComponent(2, Weight{6}), std::out_of_range);
  EXPECT_THROW(world.GetComponent<Weight>(first), std::logic_error);

  world.Destroy(second);
  EXPECT_FALSE(world.HasComponent<Weight>(second));
}

TEST(Ecs, NobodyHasEmptyComponents) {
  World world(1);
  world.AddComponent(DeactivatedEntityId, Weight{5});
  EXPECT_TRUE(world.HasComponent<Weight>(DeactivatedEntityId));
  EXPECT_EQ(world.GetComponent<Weight>(DeactivatedEntityId).kilograms, 0);
}

}  // namespace
}  // namespace Talvero::Commons::Ecs
