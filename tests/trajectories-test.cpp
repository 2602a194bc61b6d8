/*
 * Checks points along Bezier, Catmull-Rom and back-and-forth paths against values worked out by
 * hand, then the control point that bends a path. The inputs are small whole numbers and simple
 * fractions, so much can be compared exactly. Where the control point is drawn at random, the test
 * either gives both bounds the same value or accepts a range.
 */
#include "commons/Runtime/Trajectories/trajectories.h"

#include <gtest/gtest.h>

namespace Talvero::Commons {
namespace {

using namespace BezierExtensions;

TEST(Trajectories, StartAtTheStartAndEndAtTheEnd) {
  const Vec3 a(0, 1, 2), b(4, 8, 0), c(-3, 2, 1);
  const QuadraticBezierTrajectory quadratic(a, b, c);
  EXPECT_EQ(quadratic.GetValue(0), a);
  EXPECT_EQ(quadratic.GetValue(1), c);
  EXPECT_EQ(quadratic.GetValue(0.5f), (a + 2.0f * b + c) / 4.0f);
  // At 2 the weights (1-t)², 2t(1-t) and t² are 1, -4 and 4; clamping t to 1 would give c instead.
  EXPECT_EQ(quadratic.GetValue(2), a - 4.0f * b + 4.0f * c) << "it goes on beyond the end";

  Vec3 target = c;
  FuncCubicBezierTrajectory cubic;
  cubic.P1 = [&] { return a; };
  cubic.P2 = cubic.P3 = [&] { return b; };
  // Reads target when it is called, so the new value set below moves the end without rebuilding
  // the curve.
  cubic.P4 = [&] { return target; };
  EXPECT_EQ(cubic.GetValue(0), a);
  EXPECT_EQ(cubic.GetValue(0.5f), (a + 6.0f * b + c) / 8.0f);
  target = {9, 9, 9};
  EXPECT_EQ(cubic.GetValue(1), target);

  const CatmullRomCurve straight{{-1, 3}, {0, 0}, {2, 4}, {7, 7}, 0.5f, 1};
  EXPECT_EQ(straight.GetPoint(1), Vec2(2, 4));
  // With these last two arguments the outer points drop out: 3t² - 2t³ at 0.25 is 0.15625, which
  // gives (0.3125, 0.625).
  EXPECT_EQ(straight.GetPoint(0.25f), Vec2(2, 4) * (3 * 0.0625f - 2 * 0.015625f));
  const CatmullRomCurve onALine{{0, 0}, {1, 1}, {2, 2}, {3, 3}};
  EXPECT_NEAR(glm::distance(onALine.GetPoint(0.5f), Vec2(1.5f)), 0, 1e-5f);
}

TEST(Trajectories, GoBackAndForth) {
  AnimationCurveTrajectory patrol;
  patrol.End = {10, 0, 0};
  patrol.PingPong = true;
  // There and back takes 2: 1.75 mirrors to 0.25, and 2.75 is 0.75 into the next round.
  for (auto [t, x] : {std::pair(0.25f, 2.5f), {1.0f, 10.0f}, {1.75f, 2.5f}, {2.0f, 0.0f}, {2.75f, 7.5f}})
    EXPECT_FLOAT_EQ(patrol.GetValue(t).x, x) << t;
}

TEST(Trajectories, BendUpwards) {
  EXPECT_EQ(GetPerpendicularVector({0, 1}), Vec2(1, 0));
  EXPECT_EQ(GetPerpendicularVector({1, 0}), Vec2(0, 1));
  EXPECT_EQ(GetPerpendicularVector({-1, 0}), Vec2(0, 1));

  const RandomQuadraticBezierParameters half{Curve::Constant(0.5f), Curve::Constant(0.5f), 0.25f, 0.25f};
  EXPECT_EQ(GetBezierControlPoint(half, {1, 0}, {9, 0}), Vec2(3, 4)) << "grows with the distance";
  // A quarter of the distance 8 is 2 in both forms; this one leaves out the start, and its height
  // stays 0.5 instead of 0.5 * 8.
  EXPECT_EQ(GetBezierControlPointRelative(half, {1, 0}, {9, 0}), Vec2(2, 0.5f)) << "doesn't";
  EXPECT_EQ(GetBezierControlPointRelative(half, {1, 0}, {1, 0}), Vec2(0));

  // Drawn between both curves, read at the distance to the side.
  const RandomQuadraticBezierParameters any{Curve::Constant(0), Curve::Linear({0, 0}, {8, 1}), 0, 1};
  for (int i = 0; i < 100; ++i) {
    // The second curve reaches 1 at distance 8, so heights range from 0 to 8.
    const Vec2 point = GetBezierControlPoint(any, {9, 0}, {1, 0});
    EXPECT_TRUE((Box{{1, 0}, {9, 8}}.Contains(point))) << point.x << ", " << point.y;
  }
  const LinearQuadraticBezierParameters linear{0.5f, 0.5f, Curve::Linear(0, 2), 3, 3};
  EXPECT_EQ(GetBezierControlPointLinear(linear, {0, 0}, {4, 0}), Vec2(2, 12));
}

}  // namespace
}  // namespace Talvero::Commons
