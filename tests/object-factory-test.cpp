#include "commons/Runtime/Engine/object-factory.h"

#include <gmock/gmock.h>

#include "engine/data/describe.h"

namespace Talvero::Commons {
namespace {

class Bubble : public Component {
 public:
  DESCRIBE(Bubble, (Component))
};
REGISTER(Bubble)

TEST(ObjectFactory, HandsOutWhatCameBack) {
  SceneObject& graveyard = CreateObject("Graveyard");
  TemplateObjectFactory<Bubble> bubbles(CreateTemplate("bubble").Add<Bubble>(), graveyard);
  const Ref<Bubble> first = bubbles.Spawn(), second = bubbles.Spawn();
  EXPECT_NE(first, second);
  EXPECT_EQ(first->object->Parent(), nullptr);
  EXPECT_EQ(first->object->Get<SpawnSource>()->source, "Bubble");

  first->object->SetPosition(Vec2(1, 2));
  graveyard.SetPosition(Vec2(5, 5));
  bubbles.Return(first);
  EXPECT_FALSE(first->object->IsActive());
  EXPECT_EQ(first->object->Parent(), &graveyard);
  EXPECT_EQ(first->object->Position(), Vec3(1, 2, 0));
  EXPECT_THROW(bubbles.Return(first), std::logic_error);

  EXPECT_EQ(bubbles.Spawn(), first);
  EXPECT_TRUE(first->object->IsActive());
  EXPECT_EQ(first->object->GetAll<SpawnSource>().size(), 1);
  EXPECT_NE(bubbles.Spawn(), second);
  Scenes::Close();
}

}  // namespace
}  // namespace Talvero::Commons
