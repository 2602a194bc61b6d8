#include "engine/math.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Numbers, HalvesRoundToEven) {
  const std::pair<float, int> cases[] = {{0.5f, 0}, {1.5f, 2}, {2.5f, 2}, {-0.5f, 0}, {-1.5f, -2}, {2.6f, 3}};
  for (const auto& [value, rounded] : cases) EXPECT_EQ(RoundToInt(value), rounded) << value;
}

TEST(Numbers, AnglesTakeTheShortWay) {
  EXPECT_FLOAT_EQ(AngleBetween(350, 10), 20);
  EXPECT_FLOAT_EQ(AngleBetween(10, 350), -20);
  EXPECT_FLOAT_EQ(AngleBetween(-720, 90), 90);
}

TEST(Placements, FindTheWayBack) {
  const Placement inner = Placement::At({3, -1}, 30, {2, 0.5f}), outer = Placement::At({-5, 2}, 200, {-1, 3});
  const Placement both = outer * inner;
  EXPECT_TRUE(Same(both.Point({1, 2}), outer.Point(inner.Point({1, 2}))));
  EXPECT_LT(glm::length(both.InversePoint(both.Point({1, 2})) - Vec2(1, 2)), 1e-4f);

  const Placement flat = Placement::At({1, 1}, 90, {2, 0});
  EXPECT_TRUE(Same(flat.InversePoint(flat.Point({3, 7})), {3, 0}));
}
