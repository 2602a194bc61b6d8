#include "commons/Runtime/Geometry/colliders.h"

#include <gtest/gtest.h>

#include "commons/Runtime/Geometry/geometry-utils.h"
#include "engine/drawing/render.h"
#include "tests/errors.h"

namespace Talvero::Commons {
namespace {

struct CollidersTest : testing::Test {
  ~CollidersTest() override { Scenes::Close(); }

  SceneObject& object = CreateObject("Thing");
};

void ExpectNear(const Path& path, const Path& expected) {
  ASSERT_EQ(path.size(), expected.size());
  for (size_t i = 0; i < path.size(); ++i) EXPECT_LT(glm::distance(path[i], expected[i]), 1e-5f) << i;
}

TEST_F(CollidersTest, BoxesHaveRoundedEdgesToo) {
  auto& box = object.Add<BoxCollider>();
  box.SetEdgeRadius(0.1f);
  object.SetPosition(Vec2(10, 0));
  EXPECT_FLOAT_EQ(GetArea(box), 1.44f);
  ExpectNear(GetPolygon(box), {{9.4f, -0.6f}, {10.6f, -0.6f}, {10.6f, 0.6f}, {9.4f, 0.6f}});

  box.SetEdgeRadius(0);
  GrowRelative(box, {1, 0}, {0, 0}, {1, 1});
  EXPECT_EQ(box.Size(), Vec2(2, 1));
  EXPECT_EQ(box.Offset(), Vec2(0.5f, 0)) << "its left side stays";
}

TEST_F(CollidersTest, RoundOnesHaveManyCorners) {
  auto& circle = object.Add<CircleCollider>();
  GrowRelative(circle, {0.5f, 7}, {}, {});
  EXPECT_FLOAT_EQ(GetArea(circle), Pi);
  EXPECT_EQ(GetPolygon(circle).size(), 20u);
  EXPECT_EQ(GetPolygon(circle)[0], Vec2(1, 0));

  auto& capsule = object.Add<CapsuleCollider>();
  capsule.SetSize({3, 1});
  capsule.SetOffset({1, 0});
  const Path path = GetPolygon(capsule);
  EXPECT_EQ(path.size(), 19u);
  const auto [left, right] = std::minmax_element(path.begin(), path.end(), [](Vec2 a, Vec2 b) { return a.x < b.x; });
  EXPECT_NEAR(left->x, -0.5f, 0.01f);
  EXPECT_NEAR(right->x, 2.5f, 0.01f);
  EXPECT_THROW(GetArea(capsule), std::invalid_argument);

  GrowRelative(capsule, {1, 1}, {}, {});
  EXPECT_EQ(TakeErrors(), 1);
  EXPECT_EQ(capsule.Size(), Vec2(3, 1));
}

TEST_F(CollidersTest, PolygonsAreMeasuredInTheWorld) {
  auto& polygon = object.Add<PolygonCollider>();
  polygon.SetPaths({{{0, 0}, {0, 1}, {1, 1}, {1, 0}}});
  object.SetLocalScale(2);
  EXPECT_FLOAT_EQ(GetArea(polygon), -4) << "it turns clockwise";
}

TEST(Plane, TrianglesAndCentres) {
  EXPECT_EQ(GetCenterOfMass({{0, 0}, {2, 0}, {2, 4}, {0, 4}}), Vec2(1, 2));
  EXPECT_EQ(GetCenterOfMass({{0, 4}, {2, 4}, {2, 0}, {0, 0}}), Vec2(1, 2));
  EXPECT_EQ(GetCenterOfMass({{0, 0}, {1, 1}, {2, 2}}), Vec2(0));
  EXPECT_TRUE(IsParallel({1, 0}, {-2, 0}));
  EXPECT_FALSE(IsParallel({1, 0}, {1, 0.01f}));
  EXPECT_FALSE(IsParallel({0, 0}, {1, 0}));
  EXPECT_EQ(TryGetBarycentricCoords({1, 1}, {0, 0}, {4, 0}, {0, 4}), Vec3(0.5f, 0.25f, 0.25f));
  EXPECT_FALSE(TryGetBarycentricCoords({3, 3}, {0, 0}, {4, 0}, {0, 4}));
  EXPECT_FALSE(TryGetBarycentricCoords({1, 1}, {0, 0}, {2, 2}, {4, 4}));

  Mesh mesh;
  mesh.paths = {{{0, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}}};
  for (int i = 0; i < 100; ++i) EXPECT_TRUE(Contains(mesh.paths[0], GetRandomPointIn2dMesh(mesh)));
}

TEST(Plane, LinesMeetLinesAndCircles) {
  const Line2D along{{0, 0}, {4, 0}};
  EXPECT_EQ(TryGetIntersection(along, {{1, -1}, {1, 1}}), Vec2(1, 0));
  EXPECT_EQ(TryGetIntersection(along, {{4, 0}, {4, 1}}), Vec2(4, 0)) << "touching counts";
  EXPECT_FALSE(TryGetIntersection(along, {{1, 1}, {1, 2}}));
  EXPECT_FALSE(TryGetIntersection(along, {{1, 0}, {2, 0}})) << "nowhere in particular";

  EXPECT_EQ(GetClosestPointOnLine(along, {3, 5}), Vec2(3, 0));
  EXPECT_EQ(GetClosestPointOnLine(along, {9, 5}), Vec2(4, 0));
  EXPECT_EQ(GetClosestPointOnLine({{1, 2}, {1, 2}}, {9, 5}), Vec2(1, 2));

  using Points = std::vector<Vec2>;
  EXPECT_EQ(GetIntersections(along, {2, 0}, 1), (Points{{1, 0}, {3, 0}}));
  EXPECT_EQ(GetIntersections(along, {0, 0}, 1), (Points{{1, 0}}));
  EXPECT_EQ(GetIntersections(along, {2, 1}, 1), (Points{{2, 0}, {2, 0}})) << "it only touches";
  EXPECT_EQ(GetIntersections(along, {2, 2}, 1), Points());
  EXPECT_EQ(GetIntersections(along, {2, 0}, 3), Points()) << "it lies within";
  EXPECT_TRUE(Intersects(along, {2, 0}, 3));
  EXPECT_FALSE(Intersects(along, {2, 0}, 3, false));
}

}  // namespace
}  // namespace Talvero::Commons
