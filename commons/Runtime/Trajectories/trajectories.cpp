/*
 * Computes points on flight paths, picks the control points that bend them, and draws paths for
 * debugging. A trajectory turns t into a position without clamping t itself. The control point
 * helpers go part of the way from start to end, then aside along a perpendicular vector; they
 * differ in what is drawn by chance and in whether the bend grows with the distance.
 */
#include "commons/Runtime/Trajectories/trajectories.h"

#include <cmath>

#include "commons/Runtime/Utilities/math.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/geometry.h"
#include "engine/random.h"

namespace Talvero::Commons::inline Trajectories {

REGISTER(QuadraticBezierParameters)
REGISTER(RandomQuadraticBezierParameters)
REGISTER(LinearQuadraticBezierParameters)

static float Folded(float t) {
  // Odd whole parts run backwards: 1.25 gives 0.75, while 2.25 gives 0.25 again. At 1 both
  // directions meet in 1, so there is no jump.
  const float whole = std::trunc(t), part = t - whole;
  return std::fmod(whole, 2.0f) == 1 ? 1 - part : part;
}

Vec3 AnimationCurveTrajectory::GetValue(float t) const {
  // The curve's value is the share of the way, so a curve that rises above 1 overshoots End.
  return Start + (End - Start) * Curve(PingPong ? Folded(t) : t);
}

Vec3 QuadraticBezierTrajectory::GetValue(float t) const { return Utilities::Bezier::Quadratic(P1, P2, P3, t); }

static Vec3 Cubic(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, float t) {
  // The four weights add up to 1 at any t; at 0.5 they are 1/8, 3/8, 3/8 and 1/8.
  const float left = 1 - t;
  return left * left * left * p1 + 3 * left * left * t * p2 + 3 * left * t * t * p3 + t * t * t * p4;
}

Vec3 CubicBezierTrajectory::GetValue(float t) const { return Cubic(P1, P2, P3, P4, t); }
// The points are asked for anew on each call, so the path follows them in mid-flight.
Vec3 FuncCubicBezierTrajectory::GetValue(float t) const { return Cubic(P1(), P2(), P3(), P4(), t); }

Vec2 CatmullRomCurve::GetPoint(float t) const {
  // With alpha 0 each interval is 1. Above 0, neighbouring points must lie apart, because the
  // intervals are divisors below.
  const auto interval = [&](Vec2 a, Vec2 b) { return std::pow(glm::distance(a, b), alpha); };
  const float first = interval(p0, p1), middle = interval(p1, p2), last = interval(p2, p3);
  // Scales both tangents. Tension 1 makes them zero, which leaves a straight way from p1 to p2
  // that starts and ends slowly.
  const float pull = (1 - tension) * middle;
  // The tangent at p1. With equal intervals and no tension it comes to (p2 - p0) / 2; the one at
  // p2 comes to (p3 - p1) / 2.
  const Vec2 leaving = pull * ((p1 - p0) / first - (p2 - p0) / (first + middle) + (p2 - p1) / middle);
  const Vec2 arriving = pull * ((p2 - p1) / middle - (p3 - p1) / (middle + last) + (p3 - p2) / last);
  // The cubic that passes p1 at 0 and p2 at 1 with these tangents, so that curves sharing points
  // and settings join smoothly.
  return (2.0f * (p1 - p2) + leaving + arriving) * t * t * t + (3.0f * (p2 - p1) - 2.0f * leaving - arriving) * t * t +
         leaving * t + p1;
}

// Keeps the length of v, and y is never negative: (3, 1) gives (-1, 3), and (-3, 1) gives (1, 3).
// A vertical v gives a vector that points sideways.
Vec2 BezierExtensions::GetPerpendicularVector(Vec2 v) { return v.x > 0 ? Vec2(-v.y, v.x) : Vec2(v.y, -v.x); }

Vec2 BezierExtensions::GetBezierControlPoint(const QuadraticBezierParameters& parameters, Vec2 from, Vec2 to) {
  const Vec2 aside = GetPerpendicularVector(to - from);
  // Since aside.y equals the horizontal distance, that is where the curve is read. From (0, 0) to
  // (4, 2), aside is (-2, 4); with a range of 0.5 and a curve value of 0.25 at 4, the point is (2,
  // 1) + (-0.5, 1) = (1.5, 2).
  return from + (to - from) * parameters.ControlPointRange + aside * parameters.ControlPointOffsetCurve(aside.y);
}

// From the start to the control point: some way along, and aside by as much as the curves say. Of each, chance draws a
// part between the least and the most.
static Vec2 Offset(const RandomQuadraticBezierParameters& parameters, Vec2 way, Vec2 aside, float bendPart,
                   float wayPart) {
  const auto between = [](float least, float most, float part) { return least + (most - least) * part; };
  const float bend =
      between(parameters.ControlPointOffsetCurve1(aside.y), parameters.ControlPointOffsetCurve2(aside.y), bendPart);
  return aside * bend + way * between(parameters.ControlPointRangeMin, parameters.ControlPointRangeMax, wayPart);
}

Vec2 BezierExtensions::GetBezierControlPoint(const RandomQuadraticBezierParameters& parameters, Vec2 from, Vec2 to) {
  // Two separate draws, so that bend and position along the way vary independently.
  const float bendPart = Random::Value(), wayPart = Random::Value();
  return from + Offset(parameters, to - from, GetPerpendicularVector(to - from), bendPart, wayPart);
}

Vec2 BezierExtensions::GetBezierControlPointRelative(const RandomQuadraticBezierParameters& parameters, Vec2 from,
                                                     Vec2 to) {
  const float bendPart = Random::ForShow().Value(), wayPart = Random::ForShow().Value();
  // Only the perpendicular is normalized; the way keeps its full length. For a way of (6, 8),
  // aside is (-0.8, 0.6) and the curves are read at 0.6, so they need values between 0 and 1. The
  // start isn't added.
  return Offset(parameters, to - from, GetPerpendicularVector(Normalized(to - from)), bendPart, wayPart);
}

Vec2 BezierExtensions::GetBezierControlPointLinear(const LinearQuadraticBezierParameters& parameters, Vec2 from,
                                                   Vec2 to) {
  const Vec2 way = to - from;
  // Drawn first, because the curve below is read at this factor.
  const float factor = Random::Range(parameters.factorMin, parameters.factorMax);
  const float bend =
      parameters.factorDistanceMultipler(factor) * Random::Range(parameters.distanceMin, parameters.distanceMax);
  // The perpendicular is as long as the way, so the bend is a share of that length: 0.2 on a way
  // of 10 moves the point 2 aside.
  return from + way * factor + GetPerpendicularVector(way) * bend;
}

static void DrawLine(const Path& points, Color color, float seconds, const Placement& place) {
  // Starts at the second point, so a path of fewer than two draws nothing.
  for (size_t i = 1; i < points.size(); ++i)
    Graphics::DebugLine(place.Point(points[i - 1]), place.Point(points[i]), color, seconds);
}

static void DrawBezier(const ITrajectory<Vec3>& trajectory, const Path& controls, int segments, float seconds,
                       const Placement& place) {
  Path way;
  // Both ends count, so 20 segments take 21 points. The number divides and must be at least 1.
  for (int i = 0; i <= segments; ++i) way.push_back(Flat(trajectory.GetValue(float(i) / float(segments))));
  DrawLine(way, {0, 1, 0}, seconds, place);
  DrawLine(controls, {1, 0.92f, 0.016f}, seconds, place);
}

void DrawDebug(const QuadraticBezierTrajectory& trajectory, int segments, float seconds, const Placement& place) {
  DrawBezier(trajectory, {Flat(trajectory.P1), Flat(trajectory.P2), Flat(trajectory.P3)}, segments, seconds, place);
}

void DrawDebug(const CubicBezierTrajectory& trajectory, int segments, float seconds, const Placement& place) {
  DrawBezier(trajectory, {Flat(trajectory.P1), Flat(trajectory.P2), Flat(trajectory.P3), Flat(trajectory.P4)}, segments,
             seconds, place);
}

}  // namespace Talvero::Commons::inline Trajectories
