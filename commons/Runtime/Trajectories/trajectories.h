// Ways along which things fly: coins, icons, rockets, cards. From 0 to 1 they go from start to end; beyond that they
// simply go on.
#pragma once

#include <functional>

#include "commons/talvero.h"
#include "engine/data/curve.h"

namespace Talvero::Commons::inline Trajectories {

template <class T>
struct ITrajectory {
  virtual ~ITrajectory() = default;
  virtual T GetValue(float t) const = 0;
};

struct ConstantTrajectory final : ITrajectory<Vec3> {
  Vec3 Value{0};
  Vec3 GetValue(float t) const override { return Value; }
};

// One whose ends may be moved.
struct IMutableVectorTrajectory : ITrajectory<Vec3> {
  Vec3 Start{0}, End{0};
};

// Straight, at the pace of a curve.
struct AnimationCurveTrajectory final : IMutableVectorTrajectory {
  Engine::Curve Curve = Engine::Curve::Linear(0, 1);
  bool PingPong = false;  // beyond 1 it goes back, beyond 2 there again
  Vec3 GetValue(float t) const override;
};

// Bends towards one control point.
struct QuadraticBezierTrajectory final : ITrajectory<Vec3> {
  Vec3 P1{0}, P2{0}, P3{0};  // start, control point, end
  QuadraticBezierTrajectory() = default;
  QuadraticBezierTrajectory(Vec3 start, Vec3 control, Vec3 end) : P1(start), P2(control), P3(end) {}
  Vec3 GetValue(float t) const override;
};

// Leaves towards one control point and arrives from another one.
struct CubicBezierTrajectory final : ITrajectory<Vec3> {
  Vec3 P1{0}, P2{0}, P3{0}, P4{0};
  Vec3 GetValue(float t) const override;
};
// The same between points that move while something flies.
struct FuncCubicBezierTrajectory final : ITrajectory<Vec3> {
  std::function<Vec3()> P1, P2, P3, P4;
  Vec3 GetValue(float t) const override;
};

// A smooth way from p1 to p2 that began at p0 and goes on to p3.
struct CatmullRomCurve {
  Vec2 p0, p1, p2, p3;
  float alpha = 0.5f;  // how much the distances between the points count: 0 not at all, 1 in full
  float tension = 0;   // 1: straight
  Vec2 GetPoint(float t) const;
};

// --- how control points are drawn: authored, and by chance

// The bend grows with the distance. The curves are read at the distance to the side.
struct QuadraticBezierParameters {
  Curve ControlPointOffsetCurve;
  float Speed = 0;
  float ControlPointRange = 0;  // where along the way, 0 to 1
  DESCRIBE(QuadraticBezierParameters, (), ControlPointOffsetCurve, Speed, ControlPointRange)
};

struct RandomQuadraticBezierParameters {
  Curve ControlPointOffsetCurve1, ControlPointOffsetCurve2;  // the bend lies between the two
  float ControlPointRangeMin = 0, ControlPointRangeMax = 0;
  DESCRIBE(RandomQuadraticBezierParameters, (), ControlPointOffsetCurve1, ControlPointOffsetCurve2,
           ControlPointRangeMin, ControlPointRangeMax)
};

struct LinearQuadraticBezierParameters {
  float factorMin = 0, factorMax = 0;  // where along the way
  Curve factorDistanceMultipler;       // read there
  float distanceMin = 0, distanceMax = 0;
  DESCRIBE(LinearQuadraticBezierParameters, (), factorMin, factorMax, factorDistanceMultipler, distanceMin, distanceMax)
};

namespace BezierExtensions {

Vec2 GetPerpendicularVector(Vec2 v);  // the one of the two that points up

Vec2 GetBezierControlPoint(const QuadraticBezierParameters& parameters, Vec2 from, Vec2 to);
Vec2 GetBezierControlPoint(const RandomQuadraticBezierParameters& parameters, Vec2 from, Vec2 to);
Vec2 GetBezierControlPointLinear(const LinearQuadraticBezierParameters& parameters, Vec2 from, Vec2 to);

// Seen from the start, for icons that fly over the screen. Here the bend is the same at any distance.
Vec2 GetBezierControlPointRelative(const RandomQuadraticBezierParameters& parameters, Vec2 from, Vec2 to);

}  // namespace BezierExtensions

// For developers: the way in green, and its control points joined in yellow. The place is where it is seen.
void DrawDebug(const QuadraticBezierTrajectory& trajectory, int segments = 20, float seconds = 0,
               const Placement& place = {});
void DrawDebug(const CubicBezierTrajectory& trajectory, int segments = 20, float seconds = 0,
               const Placement& place = {});

}  // namespace Talvero::Commons::inline Trajectories
