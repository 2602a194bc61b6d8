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

TEST(Colors, SurviveTheWayOverHue) {
  for (const Color color : {Color{1, 0, 0}, Color{0, 1, 0}, Color{0.2f, 0.4f, 0.9f}, Color{0.9f, 0.1f, 0.5f},
                            Color{0.5f, 0.5f, 0.5f}, Color{0, 0, 0}, Color{0.3f, 0.8f, 0.7f}}) {
    const Vec3 hsv = ToHsv(color);
    const Color back = FromHsv(hsv.x, hsv.y, hsv.z);
    EXPECT_NEAR(back.r, color.r, 1e-5);
    EXPECT_NEAR(back.g, color.g, 1e-5);
    EXPECT_NEAR(back.b, color.b, 1e-5);
  }
}

TEST(Placements, FindTheWayBack) {
  const Placement inner = Placement::At({3, -1}, 30, {2, 0.5f}), outer = Placement::At({-5, 2}, 200, {-1, 3});
  const Placement both = outer * inner;
  EXPECT_TRUE(Same(both.Point({1, 2}), outer.Point(inner.Point({1, 2}))));
  EXPECT_LT(glm::length(both.InversePoint(both.Point({1, 2})) - Vec2(1, 2)), 1e-4f);

  const Placement flat = Placement::At({1, 1}, 90, {2, 0});
  EXPECT_TRUE(Same(flat.InversePoint(flat.Point({3, 7})), {3, 0}));
}
