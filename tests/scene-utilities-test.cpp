#include <gmock/gmock.h>

#include "commons/Runtime/Engine/rects.h"
#include "commons/Runtime/Engine/urls.h"
#include "commons/Runtime/Utilities/sprite-size.h"
#include "engine/application.h"

namespace Talvero::Commons {
namespace {

struct SceneUtilitiesTest : testing::Test {
  ~SceneUtilitiesTest() override { Scenes::Close(); }
  SceneObject& object = CreateObject("Object");
};

TEST_F(SceneUtilitiesTest, SpritesGrowByTheirFirstSize) {
  auto& renderer = object.Add<SpriteRenderer>();
  object.SetLocalScale({2, 3, 1});
  auto& scaler = object.Add<Utilities::SpriteScaler>();
  scaler.GrowRelative({0.5f, 1});
  scaler.GrowRelative({0.5f, 1});
  EXPECT_EQ(object.LocalScale(), Vec3(4, 9, 1));
  EXPECT_EQ(scaler.Size(), Vec2(4, 9));

  renderer.mode = DrawMode::Tiled;
  renderer.size = {10, 20};
  SceneObject& copy = Clone(object);
  copy.Get<Utilities::SpriteScaler>()->GrowRelative({0.1f, -0.1f});
  EXPECT_EQ(copy.Get<SpriteRenderer>()->size, Vec2(11, 18));
  EXPECT_EQ(copy.LocalScale(), Vec3(4, 9, 1));
}

TEST_F(SceneUtilitiesTest, SpritesAreAsLargeAsAuthored) {
  auto& renderer = object.Add<SpriteRenderer>();
  renderer.sprite = std::make_shared<Sprite>();
  renderer.sprite->size = {2, 4};
  auto& sprite = object.Add<Utilities::WorldSpaceSprite>();
  sprite.Renderer = &renderer;
  sprite.SetSize({3, 2});
  EXPECT_EQ(renderer.Bounds().Size(), Vec2(3, 2));
  renderer.mode = DrawMode::Sliced;
  Scenes::Update();
  EXPECT_EQ(renderer.Bounds().Size(), Vec2(3, 2));
  EXPECT_EQ(renderer.size, Vec2(3, 2));
}

TEST_F(SceneUtilitiesTest, AScrollViewSnapsToAChildAsFarAsItCan) {
  object.Add<Canvas>();
  auto& view = CreateObject("View", &object).Add<ScrollView>();
  view.object->Add<Rect>().SetSize({100, 100});
  auto& content = CreateObject("Content", view.object).Add<Rect>();
  content.SetSize({100, 1000});
  content.pivot = {0.5f, 1};
  view.content = &content;
  view.velocity = {0, 500};
  const auto topAfterSnapTo = [&](float place) {
    auto& child = CreateObject("Child", content.object).Add<Rect>();
    child.anchorMin = child.anchorMax = {0.5f, 1};
    child.position = {30, -place};
    SnapToChild(view, *child.object);
    return view.object->ToLocal(content.object->Position());
  };
  EXPECT_EQ(topAfterSnapTo(400), Vec3(0, 400, 0));
  EXPECT_EQ(view.velocity, Vec2(0));
  EXPECT_EQ(topAfterSnapTo(10), Vec3(0, 50, 0)) << "nothing is seen above the first child";
  EXPECT_EQ(topAfterSnapTo(990), Vec3(0, 950, 0));
}

TEST(Urls, KeepOnlyPlainLetters) {
  EXPECT_EQ(EscapeString("Drenwick! 1+1 = 50%\n\xC3\xA9-_.~"),
            "Drenwick%21%201%2B1%20%3D%2050%25%0A%C3%A9-_.~");
}

}  // namespace
}  // namespace Talvero::Commons
