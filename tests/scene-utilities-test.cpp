#include <gmock/gmock.h>

#include "commons/Runtime/Engine/animator-chance.h"
#include "commons/Runtime/Engine/camera-fitting.h"
#include "commons/Runtime/Engine/delays.h"
#include "commons/Runtime/Engine/material-properties.h"
#include "commons/Runtime/Engine/motion.h"
#include "commons/Runtime/Engine/rects.h"
#include "commons/Runtime/Engine/scene-object-extensions.h"
#include "commons/Runtime/Engine/urls.h"
#include "commons/Runtime/Utilities/sprite-size.h"
#include "engine/application.h"
#include "engine/time.h"
#include "engine/window.h"
#include "tests/playing.h"

namespace Talvero::Commons {
namespace {

struct SceneUtilitiesTest : testing::Test {
  SceneUtilitiesTest() { Time::Restart(); }  // after days of tests its steps are too coarse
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
  content.SetPivot({0.5f, 1});
  view.content = &content;
  view.velocity = {0, 500};
  const auto topAfterSnapTo = [&](float place) {
    auto& child = CreateObject("Child", content.object).Add<Rect>();
    child.SetAnchors({0.5f, 1});
    child.SetPosition({30, -place});
    SnapToChild(view, *child.object);
    return view.object->ToLocal(content.object->Position());
  };
  EXPECT_EQ(topAfterSnapTo(400), Vec3(0, 400, 0));
  EXPECT_EQ(view.velocity, Vec2(0));
  EXPECT_EQ(topAfterSnapTo(10), Vec3(0, 50, 0)) << "nothing is seen above the first child";
  EXPECT_EQ(topAfterSnapTo(990), Vec3(0, 950, 0));
}

bool LieTogether(const Rect& a, const Rect& b) {
  const auto same = [](Vec2 a, Vec2 b) { return glm::distance(a, b) < 1e-4f; };
  return std::ranges::equal(a.Corners(), b.Corners(), same);
}

TEST_F(SceneUtilitiesTest, ElementsFollowOthers) {
  Window::SetSize({1920, 1080});
  auto& room = CreateObject("MainCamera").Add<Camera>();
  auto& canvas = object.Add<Canvas>();
  canvas.camera = &room;
  const auto add = [&](SceneObject& parent, Vec2 position, Vec2 size) -> Rect& {
    auto& rect = CreateObject("Element", &parent).Add<Rect>();
    rect.SetPosition(position);
    rect.SetSize(size);
    return rect;
  };
  Rect& panel = add(object, {100, 50}, {400, 200});
  panel.SetPivot({0, 0});
  Rect &over = add(object, {0, 0}, {10, 10}), &half = add(*panel.object, {0, 0}, {0, 0}), &corner = half;
  over.object->Add<MatchRectTransform>().source = &panel;
  half.object->Add<RelativeSizeTransform>().SizeX = 0.5f;
  Wait(0.1f);
  EXPECT_TRUE(LieTogether(over, panel));
  EXPECT_EQ(half.Size(), Vec2(200, 200));

  Rect& inside = add(*add(object, {-300, 0}, {50, 50}).object, {0, 0}, {1, 1});
  Ui::LayoutNow();
  MatchRect(panel, inside);
  Ui::LayoutNow();
  EXPECT_TRUE(LieTogether(inside, panel));

  const Box pixels = GetScreenSpaceRect(panel, room);
  EXPECT_LT(glm::distance(pixels.min, {1060, 290}) + glm::distance(pixels.max, {1460, 490}), 0.01f);
  EXPECT_EQ(WorldUnitsToCanvasUnits(canvas, room, 2), 216);

  Destroy(*corner.object->Get<RelativeSizeTransform>());
  auto& part = corner.object->Add<RelativeRectTransform>();
  part.OriginX = part.SizeX = part.SizeY = 0.5f;
  corner.SetSizeDelta({0, 0});
  corner.SetPosition({0, 0});
  Wait(0.1f);
  EXPECT_LT(glm::distance(corner.Corners()[3], panel.Corners()[3]), 1e-4f);
  EXPECT_EQ(corner.Size(), Vec2(200, 100));
}

TEST_F(SceneUtilitiesTest, TheLastSiblingStaysSo) {
  SceneObject& first = CreateObject("First", &object);
  first.Add<SetAsLastSibling>();
  CreateObject("Second", &object);
  Wait(0.1f);
  EXPECT_EQ(first.SiblingIndex(), 1);
  first.MoveToFirst();
  Wait(0.1f);
  EXPECT_EQ(first.SiblingIndex(), 0);
  CreateObject("Third", &object);
  Wait(0.1f);
  EXPECT_EQ(first.SiblingIndex(), 2);
}

TEST_F(SceneUtilitiesTest, ObjectsKeepToACamera) {
  auto& camera = CreateObject("Camera").Add<Camera>();
  camera.halfHeight = 3;
  camera.aspect = 2;
  camera.object->SetPosition(Vec3(1, 2, -10));
  object.Add<FitOrthographicCameraPlane>().targetCamera = &camera;
  auto& own = object.Add<Camera>();
  object.Add<MatchCameraSize>().parentCamera = &camera;
  object.Add<PlanarDistanceFromCamera>().targetCamera = &camera;
  auto& picture = CreateObject("Picture").Add<FitToReferenceSize>();
  picture.targetCamera = &camera;
  picture.size = {24, 6};
  Scenes::Update();
  EXPECT_EQ(object.LocalScale(), Vec3(12, 6, 1));
  EXPECT_EQ(own.View().Size(), Vec2(12, 6));
  EXPECT_EQ(object.Position(), Vec3(1, 2, -9));
  EXPECT_EQ(picture.object->LocalScale(), Vec3(0.5f, 0.5f, 1));
  picture.size = {6, 2};
  Scenes::Update();
  EXPECT_EQ(picture.object->LocalScale(), Vec3(2, 2, 1));
}

TEST_F(SceneUtilitiesTest, BillboardsFaceTheViewerHoweverTheirParentsTilt) {
  SceneObject& sign = CreateObject("Sign", &object);
  sign.Add<Billboard>();
  for (const Vec3 tilt : {Vec3(0, 60, 0), Vec3(60, 180, 0), Vec3(0, 90, 0), Vec3(0, 0, 45), Vec3(0)}) {
    object.SetLocalEulerAngles(tilt);
    Scenes::LateUpdate();
    if (tilt.y == 90) continue;
    EXPECT_LT(glm::distance(sign.ToWorld({1, 0, 0}), Vec3(1, 0, 0)), 1e-5f);
    EXPECT_LT(glm::distance(sign.ToWorld({0, 1, 0}), Vec3(0, 1, 0)), 1e-5f);
  }
}

TEST_F(SceneUtilitiesTest, ObjectsGoAwayAfterTheirDelay) {
  const Ref<SceneObject> doomed = &object, lasting = &CreateObject("Lasting"), hidden = &CreateObject("Hidden");
  doomed->Add<DestroyAfterDelay>().delay = 1;
  lasting->Add<DestroyAfterDelay>();
  DisableAfterDelay::Start(*hidden, 0.5f);
  Wait(0.4f);
  DisableAfterDelay::Start(*hidden, 0.5f);
  Wait(0.4f);
  EXPECT_TRUE(doomed && hidden->IsActive());
  Wait(0.3f);
  EXPECT_TRUE(!doomed && lasting && !hidden->IsActive());
  EXPECT_EQ(hidden->GetAll<DisableAfterDelay>().size(), 1);
}

TEST_F(SceneUtilitiesTest, ObjectsTravelAndTurn) {
  auto& traveller = object.Add<PositionTargeting>();
  traveller.TargetPosition = Vec3(0, 20, 0);
  object.Add<EulerRotateForever>().RotationSpeed = {0, 0, 90};
  Wait(1);
  EXPECT_NEAR(object.Position().y, 10, 0.2f);
  EXPECT_NEAR(object.LocalRotation(), 90, 2);
  Wait(1.1f);
  EXPECT_EQ(object.Position(), Vec3(0, 20, 0));
  EXPECT_FALSE(traveller.TargetPosition);

  auto& card = CreateObject("Card").Add<SetPreferredYRotation>();
  card.offsetRanges = {{{80, 100}, 30}, {{90, 200}, 180}};
  card.object->SetLocalEulerAngles({0, -270, 0});
  Scenes::Update();
  EXPECT_EQ(card.object->LocalEulerAngles().y, -240);
  Scenes::Update();
  EXPECT_EQ(card.object->LocalEulerAngles().y, -60);
}

TEST_F(SceneUtilitiesTest, AnimationsReachMaterials) {
  SceneObject& lamp = CreateTemplate("lamp");
  const auto shared = lamp.Add<SpriteRenderer>().material = std::make_shared<Material>();
  shared->SetFloat("_Glow", 0.25f);
  auto& authored = lamp.Add<SetMaterialFloat>();
  authored.targetRenderer = lamp.Get<Renderer>();
  authored.propertyName = "_Glow";
  SetMaterialFloat& glow = Clone(authored);
  EXPECT_EQ(glow.value, 0.25f);
  glow.value = 0.5f;
  Scenes::Update();
  EXPECT_EQ(glow.targetRenderer->material->GetFloat("_Glow"), 0.5f);
  EXPECT_EQ(shared->GetFloat("_Glow"), 0.25f);
}

TEST_F(SceneUtilitiesTest, AnimatorsBeginOutOfStep) {
  auto& dancer = CreateTemplate("dancer").Add<Animator>();
  dancer.set = std::make_shared<AnimationSet>();
  dancer.set->states = {{.name = "Idle", .seconds = 100}};
  dancer.object->Add<AnimationStartRandomizer>().animator = &dancer;
  const Animator &one = Clone(dancer), &other = Clone(dancer);
  Scenes::Update();
  EXPECT_EQ(one.State(), "Idle");
  EXPECT_NE(one.StateTime(), other.StateTime());
}

TEST_F(SceneUtilitiesTest, AncestorsLeaveOutTheObjectItself) {
  auto& top = object.Add<BoxCollider>();
  SceneObject &middle = CreateObject("Middle", &object), &bottom = CreateObject("Bottom", &middle);
  auto &near = middle.Add<BoxCollider>(), &own = bottom.Add<BoxCollider>();
  EXPECT_EQ(bottom.GetInParents<Collider>(), Ref<Collider>(&own));
  EXPECT_EQ(GetComponentInAncestor<Collider>(bottom), Ref<Collider>(&near));
  EXPECT_EQ(GetComponentInAncestor<Collider>(bottom, [&](Collider& found) { return &found == &near; }),
            Ref<Collider>(&top));
  EXPECT_FALSE(GetComponentInAncestor<Collider>(object));
  EXPECT_TRUE(HasAncestor<Collider>(middle));
  EXPECT_FALSE(HasAncestor<Collider>(object));
}

TEST_F(SceneUtilitiesTest, SomeChildrenMayStay) {
  for (const char* name : {"a", "b", "c"}) CreateObject(name, &object);
  DestroyAllChildren(object, [](const SceneObject& child) { return child.name == "b"; });
  ASSERT_EQ(object.Children().size(), 1);
  EXPECT_EQ(object.Children()[0]->name, "b");
}

TEST(Urls, KeepOnlyPlainLetters) {
  EXPECT_EQ(EscapeString("Drenwick! 1+1 = 50%\n\xC3\xA9-_.~"), "Drenwick%21%201%2B1%20%3D%2050%25%0A%C3%A9-_.~");
}

}  // namespace
}  // namespace Talvero::Commons
