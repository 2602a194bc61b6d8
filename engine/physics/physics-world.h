// What the sources of physics share: the simulated world, and how it follows the scene. No other source includes this.
//
// The scene leads: bodies and colliders stand where their objects were put. Only the step itself moves objects.
#pragma once

#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

#include "engine/data/describe.h"
#include "engine/physics/physics.h"

namespace Engine {

inline b2Vec2 ToBox2d(Vec2 v) { return {v.x, v.y}; }
inline Vec2 FromBox2d(b2Vec2 v) { return {v.x, v.y}; }

// A convex shape: corners turning left, rounded outwards by a radius. One corner makes a circle, two make a line.
struct Piece {
  std::array<b2Vec2, b2_maxPolygonVertices> corners;
  int count = 0;
  float radius = 0;

  Piece() = default;
  Piece(std::span<const Vec2> corners, float radius = 0);
  static Piece Box(Vec2 size, float radius = 0, Vec2 center = {0, 0});
  static Piece Capsule(Vec2 size, bool vertical, Vec2 center = {0, 0});

  Piece Placed(const Placement& place) const;
  bool IsFinite() const;
  bool IsSolid() const;         // enough to touch
  bool Shrink(float distance);  // moves the edges inwards; false, and nothing done, when that would turn one round
  b2DistanceProxy Proxy() const;
  b2AABB Bounds() const;
};

// How two shapes lie to each other. The distance is below 0 while they overlap.
struct Gap {
  float distance;
  b2Vec2 normal;  // from the first towards the second
  b2Vec2 pointA, pointB;
};
Gap Measure(const b2DistanceProxy& a, const b2Transform& placeA, const b2DistanceProxy& b, const b2Transform& placeB);
bool Overlap(const b2DistanceProxy& a, const b2Transform& placeA, const b2DistanceProxy& b, const b2Transform& placeB);

// Bit for bit, so that a place which is no number at all is still the same as itself.
bool IsSame(const Placement& a, const Placement& b);

// What a joint is made between: first what its body is joined to, then its body.
struct JointEnds {
  Joint* joint;
  b2Body *a, *b;
  b2Vec2 anchorA, anchorB;  // in the space of each
  float angle;              // between the two, in radians

  template <class Definition>
  Definition Define() const;
};

class PhysicsWorld {
 public:
  static b2World& World();
  static b2Body& Add(const b2BodyDef& definition);

  // Brings the world to where the scene is: what came, went, moved or changed its shape since the last time. Cheap when
  // nothing did, so every step and every question starts with it.
  static void Settle();
  static inline bool outdated = true;   // by a change that the scene doesn't tell of: another shape, mass or joint
  static inline bool ungrouped = true;  // something came: colliders must find their bodies anew
  static inline bool hasMoved = true;   // something has, or has changed, since triggers were last told who is inside

  // All that are active, in the order in which they became so. A destroyed one stays until the end of the frame.
  static inline std::vector<Body*> bodies;
  static inline std::vector<Collider*> colliders;
  static inline std::vector<Joint*> joints;
  static inline std::vector<SurfaceEffector*> conveyors;
  static inline std::vector<OneWayPlatform*> platforms;

  static void Step();

  // A body that hits something more slowly than this doesn't bounce. Where things fall fast it is more: what gravity
  // adds within a step or two is no impact.
  static float ImpactUnder(Vec2 gravity) { return glm::length(gravity) / 9.81f; }
  static inline float slowestImpact = ImpactUnder({0, -9.81f});  // metres a second

  // --- bodies.cpp
  static b2Body& Made(Body& body);  // its counterpart in the library
  static void Unmake(Body& body);
  static void Enable(b2Body& body, bool on);  // in the world, with its shapes
  static void Follow(Body& body);             // to where its object was put
  static void Retype(Body& body);
  static void WakeTouching(b2Body& body);  // it and what touches it, before it is moved or changed
  static void Weigh(Body& body);
  static bool HasMoved(Body& body);  // in the last step
  static void Carry(Body& body);     // its object, to where it is
  static bool CarryBack();
  static void CarryObjects();  // after a step
  static void Smooth(float t);

  // --- colliders.cpp
  static void Follow(Collider& collider);
  static void Detach(Collider& collider);
  static void Refilter(const Collider& collider);  // who may touch it has changed
  static void AddPieces(const Collider& collider, const Placement& place, std::vector<Piece>& pieces);
  static b2Body& Home(const Collider& collider);  // its body, or the ground it stands on
  static Collider& Owner(const b2Fixture& fixture) {
    return *reinterpret_cast<Collider*>(const_cast<b2Fixture&>(fixture).GetUserData().pointer);
  }
  // After changes that the library notices only at the end of a step: so it would pass through things for that long.
  static void LookAround(b2Body& body);
  static b2DistanceProxy Proxy(const b2Fixture& fixture, int child);

  // --- contacts.cpp
  static void Listen(b2World& world);
  static void Report();                          // what began, goes on and ended in this step
  static void Forget(const Collider& collider);  // it is destroyed

  // --- joints.cpp
  static void Follow(Joint& joint);
  static void Cut(Joint& joint);
  static void BreakJoints();

  // --- queries.cpp
  static const std::vector<Collider*>& FindOverlapping(const std::vector<Piece>& shape, const QueryFilter& filter,
                                                       const Collider* asker = nullptr);
  static const std::vector<Hit>& FindInWay(const std::vector<Piece>& shape, Vec2 direction, float distance,
                                           const QueryFilter& filter, const Collider* asker = nullptr);
  static bool Passes(const Collider& collider, const QueryFilter& filter, const Collider* asker = nullptr);
  static inline uint32_t search = 0;  // marks the colliders that one search has found

  // Every shape that is in the world now. Rooms have a few dozen, so looking through them all is quicker than the
  // library's search.
  struct Shape {
    const b2AABB* box;  // its bounds, wherever it goes
    Collider* collider;
    const b2Fixture* fixture;
    int child;
  };
  struct Shapes {
    std::vector<Shape> ofBodies, ofScenery;
  };
  static const Shapes& AllShapes();
  static inline bool shapesChanged = true;  // some came or went since they were listed

  // What the library calls b2TestOverlap, but mostly one comparison tells.
  static bool Meet(const b2AABB& a, const b2AABB& b) {
    return a.lowerBound.x <= b.upperBound.x && a.upperBound.x >= b.lowerBound.x && a.lowerBound.y <= b.upperBound.y &&
           a.upperBound.y >= b.lowerBound.y;
  }

  // The filling of an outline counts up to the surface, which lies a little outside its own bounds.
  static inline const b2Vec2 Slack{0.05f, 0.05f};

  // Visits every shape whose bounds meet a box.
  template <class Visit>
  static void VisitShapes(b2AABB box, const Visit& visit) {
    box = {box.lowerBound - Slack, box.upperBound + Slack};
    const Shapes& all = AllShapes();
    for (const auto* shapes : {&all.ofBodies, &all.ofScenery})
      for (const Shape& shape : *shapes)
        if (Meet(*shape.box, box)) visit(shape);
  }

 private:
  static void Regroup();
  static void FollowGround(Collider& collider);
  static void Fit(Collider& collider, const Placement& place);
};

}  // namespace Engine
