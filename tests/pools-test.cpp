/*
 * Runs a pool of scene objects that are copied from templates and told apart by their ids. Two
 * providers bring the templates, the pool parks some copies of each under an inactive parent, and
 * the tests take them out and give them back. Unlike a plain stack, it hands out first what was
 * parked first.
 */
#include "game-commons/Runtime/Pools/scene-object-pool.h"

#include <gmock/gmock.h>

#include "engine/data/describe.h"
#include "tests/errors.h"
#include "tests/make.h"

namespace Talvero::Ottrel::Commons {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class Bird : public Component, public IStringPoolableObject {
 public:
  std::string id;
  int resets = 0;
  std::string Id() const override { return id; }
  void OnReset() override { ++resets; }
  DESCRIBE(Bird, (Component), id, resets)
};
REGISTER(Bird)

class Stone : public Component {
 public:
  DESCRIBE(Stone, (Component))
};
REGISTER(Stone)

struct Nest final : IPoolableTemplateProvider<Bird> {
  explicit Nest(std::vector<std::string> ids) {
    for (const std::string& id : ids) {
      // The template's bird carries the id, which is how the pool later finds the right copies for
      // Get.
      Bird& bird = CreateTemplate(id).Add<Bird>();
      bird.id = id;
      birds.push_back(&bird);
    }
  }
  std::vector<Bird*> GetTemplates() override { return birds; }
  std::vector<Bird*> birds;
};
using Birds = PoolableTemplatePool<Bird>;

struct PoolsTest : testing::Test {
  // Parks the first copies, so each test begins with a filled pool.
  PoolsTest() { birds->Initialize(); }
  ~PoolsTest() override { Scenes::Close(); }

  // Two of them bring a robin: the first one counts.
  std::shared_ptr<Birds> birds = Make<Birds>(std::make_shared<Nest>(std::vector<std::string>{"robin", "crow", "robin"}),
                                             std::make_shared<Nest>(std::vector<std::string>{"robin"}));
};

TEST_F(PoolsTest, ParksSomeOfEachTemplate) {
  const SceneObject* parked = Scenes::Roots()[0];
  EXPECT_EQ(parked->name, "InactiveBirdParent");
  // Four templates were brought but only two ids, robin and crow, so two lots are parked.
  EXPECT_EQ(parked->Children().size(), 2 * Birds::Prewarm);
}

TEST_F(PoolsTest, HandsOutWhatWasParkedFirst) {
  const Ref<Bird> crow = birds->Get("crow");
  EXPECT_TRUE(crow->object->IsActive());
  EXPECT_EQ(crow->object->Parent(), nullptr);
  EXPECT_EQ(crow->resets, 1);
  birds->Discard(crow);
  EXPECT_FALSE(crow->object->IsActive());
  // The crow that came back stands behind the Prewarm - 1 others, which all have to go out before
  // it.
  for (int i = 1; i < Birds::Prewarm; ++i) EXPECT_NE(birds->Get("crow"), crow);
  EXPECT_EQ(birds->Get("crow"), crow) << "it was parked last";
  // All parked ones are out by now, so this one is made on demand.
  const Ref<Bird> fresh = birds->Get("crow");
  EXPECT_EQ(fresh->resets, 0) << "a new one isn't reset";
  EXPECT_TRUE(birds->TryDiscard(*fresh));
  EXPECT_THROW(birds->Get("eagle"), std::out_of_range);
}

TEST_F(PoolsTest, SomethingReturnedTwiceStaysWhereItIs) {
  const Ref<Bird> robin = birds->Get("robin");
  birds->Discard(robin);
  // Parking it twice would hand the same bird to two takers. The second return changes nothing and
  // is reported as an error instead of thrown.
  birds->Discard(robin);
  EXPECT_EQ(TakeErrors(), 1);
  // A component that this pool has no template for is refused with false, without an error.
  EXPECT_FALSE(birds->TryDiscard(CreateObject("stone").Add<Stone>()));
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
