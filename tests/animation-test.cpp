#include <gtest/gtest.h>

#include "engine/curve.h"

using namespace Engine;

TEST(Curve, GoesThroughItsKeysAndIsHeldOutside) {
  const Curve curve{{{1, 10, 0, 0}, {3, 20, 0, -4}, {4, 5, -4, 0}}};
  const std::vector<Vec2> expected = {{-5, 10}, {1, 10}, {2, 15}, {3, 20}, {4, 5}, {99, 5}};
  for (Vec2 point : expected) EXPECT_FLOAT_EQ(curve(point.x), point.y) << "at " << point.x;
  EXPECT_NEAR((curve(3.001f) - curve(3)) / 0.001f, -4, 0.1f);  // leaves the middle key by its own slope
  EXPECT_FLOAT_EQ(curve.Duration(), 4);
}

TEST(Curve, PresetsAreWhatTheirNamesSay) {
  EXPECT_FLOAT_EQ(Curve()(0.5f), 0);
  EXPECT_FLOAT_EQ(Curve::Constant(3)(7), 3);
  EXPECT_FLOAT_EQ(Curve::Linear({2, 10}, {6, 30})(3), 15);
  EXPECT_FLOAT_EQ(Curve::Linear({2, 10}, {2, 30})(2), 30);  // a jump
  EXPECT_FLOAT_EQ(Curve::EaseInOut()(0.5f), 0.5f);
  EXPECT_LT(Curve::EaseInOut()(0.1f), 0.05f);
}

TEST(Gradient, ColorAndAlphaChangeApart) {
  const Gradient gradient{{{0, {1, 0, 0}}, {1, {0, 0, 1}}}, {{0.5f, 1}, {1, 0}}};
  EXPECT_EQ(gradient(0.25f), Color(0.75f, 0, 0.25f, 1));
  EXPECT_EQ(gradient(0.75f), Color(0.25f, 0, 0.75f, 0.5f));
  EXPECT_EQ(Gradient()(0.5f), Color());
}
