/*
 * Answers who overlaps a shape, what lies in its way, and how two colliders lie to each other. A
 * question is turned into convex pieces placed in the world; FindOverlapping and FindInWay compare
 * these with the shapes whose bounds they meet, filter and sort what they find, and Give copies it
 * into the caller's buffer. Measure and Overlap do the geometry underneath. The lists in between
 * are static and used again, so each result has to be copied out before the next question.
 */
#include "engine/geometry.h"
#include "engine/physics/physics-world.h"

namespace Engine {

// --- how two shapes lie to each other

// How far the corners of one shape lie outside the edge of another that separates them best; below 0 when none does.
static float FarthestEdge(const b2DistanceProxy& shape, const b2Transform& place, const b2DistanceProxy& other,
                          const b2Transform& otherPlace, b2Vec2& normal) {
  // Stays like this for a single corner, which has no edges; Measure looks for this value. Two
  // corners give the same line once in each direction, and so both of its sides.
  float farthest = -b2_maxFloat;
  for (int i = 0; i < shape.m_count && shape.m_count > 1; ++i) {
    const b2Vec2 from = b2Mul(place, shape.m_vertices[i]), to = b2Mul(place, shape.m_vertices[(i + 1) % shape.m_count]);
    // The edge turned right by 90 degrees. As corners turn left, that is outwards: a lower edge
    // along (1, 0) gives (0, -1).
    b2Vec2 outwards = b2Cross(to - from, 1);
    outwards.Normalize();
    // The other shape's corner that reaches deepest past this edge. Its distance is below 0 when
    // it lies behind the edge.
    const int nearest = other.GetSupport(b2MulT(otherPlace.q, -outwards));
    const float distance = b2Dot(outwards, b2Mul(otherPlace, other.m_vertices[nearest]) - from);
    if (distance <= farthest) continue;
    farthest = distance;
    normal = outwards;
  }
  return farthest;
}

static b2DistanceOutput MeasureCores(const b2DistanceProxy& a, const b2Transform& placeA, const b2DistanceProxy& b,
                                     const b2Transform& placeB) {
  // The last value leaves the radii out: the distance is between the cores, and callers take the
  // radii off themselves.
  b2DistanceInput input{a, b, placeA, placeB, false};
  b2SimplexCache cache{};
  b2DistanceOutput output;
  b2Distance(&output, &cache, &input);
  return output;
}

// Takes the point in the shape's own space. It is inside when it lies to the right of no edge, so
// one on an edge counts. Circles and lines have no inside here, whatever their radius.
static bool Contains(const b2DistanceProxy& shape, b2Vec2 point) {
  for (int i = 0; i < shape.m_count; ++i) {
    const b2Vec2 from = shape.m_vertices[i], to = shape.m_vertices[(i + 1) % shape.m_count];
    if (b2Cross(to - from, point - from) < 0) return false;
  }
  return shape.m_count > 2;
}

bool Overlap(const b2DistanceProxy& a, const b2Transform& placeA, const b2DistanceProxy& b, const b2Transform& placeB) {
  // Most of what lies in large areas lies well inside.
  if (Contains(a, b2MulT(placeA, b2Mul(placeB, b.m_vertices[0])))) return true;
  // Touching counts: circles of radius 1 and 0.5 with their centres 1.5 apart overlap. This also
  // settles what the quick test misses, as that looks at only one corner of b.
  return MeasureCores(a, placeA, b, placeB).distance <= a.m_radius + b.m_radius;
}

Gap Measure(const b2DistanceProxy& a, const b2Transform& placeA, const b2DistanceProxy& b, const b2Transform& placeB) {
  const b2DistanceOutput output = MeasureCores(a, placeA, b, placeB);
  // The normal isn't of length 1 yet; below, it is either divided by the distance or replaced,
  // since a distance near 0 gives no usable direction.
  Gap gap{output.distance, output.pointB - output.pointA, output.pointA, output.pointB};
  if (output.distance > 1e-4f) {
    gap.normal *= 1 / output.distance;
  } else {  // their cores overlap: the way out is through the nearest edge
    b2Vec2 fromA(0, 1), fromB(0, 1);
    const float outsideA = FarthestEdge(a, placeA, b, placeB, fromA),
                outsideB = FarthestEdge(b, placeB, a, placeA, fromB);
    // The larger value is the shorter way out. For two unit boxes whose centres are 0.8 apart
    // along x, the facing edges give -0.2 and the upper and lower ones -1, so -0.2 holds, with a
    // normal along x.
    gap.distance = std::max(outsideA, outsideB);
    if (gap.distance == -b2_maxFloat) gap.distance = 0;  // two circles around the same point
    // The normal must point from a to b, but b's edges face outwards from b, so theirs is turned
    // round.
    gap.normal = outsideA >= outsideB ? fromA : -fromB;
  }
  // From cores to surfaces: cores 2 apart with radii 0.5 and 0.25 leave a gap of 1.25, and each
  // point moves out by its own radius.
  gap.distance -= a.m_radius + b.m_radius;
  gap.pointA += a.m_radius * gap.normal;
  gap.pointB -= b.m_radius * gap.normal;
  return gap;
}

static const b2Transform Here(b2Vec2(0, 0), b2Rot(0));  // the place of pieces that are given in the world

// Everything found comes in the order in which the colliders were made.
static bool IsEarlier(const Collider* a, const Collider* b) { return a->InstanceId() < b->InstanceId(); }

bool PhysicsWorld::Passes(const Collider& collider, const QueryFilter& filter, const Collider* asker) {
  if (!collider.Alive()) return false;
  // Without the check for a body, an asker that has none would leave out all scenery, as there
  // both pointers are null.
  if (asker && (&collider == asker || (asker->body && collider.body == asker->body))) return false;
  return filter.layers.Has(collider.object->Layer()) && (filter.triggers || !collider.IsTrigger());
}

static void Demand(const Piece& piece) {
  if (!piece.IsFinite()) throw std::invalid_argument("Physics was asked about a place or size that isn't finite.");
}

// --- what is found

const std::vector<Collider*>& PhysicsWorld::FindOverlapping(const std::vector<Piece>& shape, const QueryFilter& filter,
                                                            const Collider* asker) {
  if (!filter.forShow) Settle();
  static std::vector<Collider*> results;
  results.clear();
  // A new number makes the marks of earlier searches stale at once, with nothing to reset. A
  // collider that carries the current one is already in the results, so further pieces of it are
  // skipped.
  ++search;
  for (const Piece& piece : shape) {
    Demand(piece);
    VisitShapes(piece.Bounds(), [&](const Shape& shape) {
      Collider& collider = *shape.collider;
      if (collider.found == search || !Passes(collider, filter, asker)) return;
      const b2DistanceProxy other = Proxy(*shape.fixture, shape.child);
      if (!Overlap(piece.Proxy(), Here, other, shape.fixture->GetBody()->GetTransform())) return;
      collider.found = search;
      results.push_back(&collider);
    });
  }
  std::ranges::sort(results, IsEarlier);
  return results;
}

// How far a shape can go before it meets another one; farther than it is to go when it doesn't.
static float Sweep(const Piece& piece, b2Vec2 direction, float distance, const b2DistanceProxy& other,
                   const b2Transform& otherPlace, Gap& gap) {
  // Moves the piece forward by as much as is sure to be free, then measures again. A circle of
  // radius 0.5 whose centre is 3 before a wall has a gap of 2.5 and heads straight for it, so it
  // goes 2.5 and then finds no gap. One that overlaps from the start returns 0. If 30 rounds
  // aren't enough, the way gone so far is the answer.
  float way = 0;
  for (int i = 0; i < 30; ++i) {
    gap = Measure(piece.Proxy(), b2Transform(way * direction, b2Rot(0)), other, otherPlace);
    if (gap.distance <= 1e-4f) break;
    const float approach = b2Dot(direction, gap.normal);
    // Even the rest of the way can't close the gap. An approach of 0 ends here too, so the
    // division below never meets it.
    if (approach * (distance - way) < gap.distance) return INFINITY;
    way += gap.distance / approach;  // they can't touch before
  }
  return way;
}

const std::vector<Hit>& PhysicsWorld::FindInWay(const std::vector<Piece>& shape, Vec2 direction, float distance,
                                                const QueryFilter& filter, const Collider* asker) {
  if (!filter.forShow) Settle();
  static std::vector<Hit> hits;
  hits.clear();
  // Only NaN is refused as a distance: an infinite one is allowed and cut to 10000 metres below.
  if (!IsFinite(direction) || std::isnan(distance))
    throw std::invalid_argument("Physics was asked about a way that isn't finite.");
  direction = Normalized(direction);
  distance = std::min(distance, 1e4f);
  for (const Piece& piece : shape) {
    Demand(piece);
    const b2Vec2 way = ToBox2d(direction * distance);
    b2AABB box = piece.Bounds();
    // Bounds of the start and the end together, so that nothing in between is missed. On a slanted
    // way they also take in much that is beside it, which Sweep then rules out.
    box.Combine({box.lowerBound + way, box.upperBound + way});
    VisitShapes(box, [&](const Shape& shape) {
      Collider& collider = *shape.collider;
      if (!Passes(collider, filter, asker)) return;
      Gap gap;
      const b2Transform& place = shape.fixture->GetBody()->GetTransform();
      const float way = Sweep(piece, ToBox2d(direction), distance, Proxy(*shape.fixture, shape.child), place, gap);
      if (way > distance) return;
      // The point is on the surface of what was found, and the normal is turned to point from
      // there back to the moving shape.
      const Hit hit{&collider, FromBox2d(gap.pointB), -FromBox2d(gap.normal), way};
      // The mark that FindOverlapping uses wouldn't do here: a later piece may meet the same
      // collider sooner, and then its hit replaces the known one.
      const auto known = std::ranges::find_if(hits, [&](Hit& hit) { return hit.collider == &collider; });
      if (known == hits.end())
        hits.push_back(hit);
      else if (way < known->distance)
        *known = hit;
    });
  }
  // Equal distances are common, such as several at 0, so the order of making decides and the
  // result stays stable.
  std::ranges::sort(hits, [](const Hit& a, const Hit& b) {
    return a.distance != b.distance ? a.distance < b.distance : IsEarlier(&*a.collider, &*b.collider);
  });
  return hits;
}

// --- the questions

namespace {

// The shape that is asked about. One is enough, as no question is asked within another.
std::vector<Piece>& Shape() {
  static std::vector<Piece> pieces;
  pieces.clear();
  return pieces;
}

const std::vector<Piece>& Shape(const Collider& collider, const Placement& place) {
  std::vector<Piece>& pieces = Shape();
  PhysicsWorld::AddPieces(collider, place, pieces);
  return pieces;
}

// A pose has no scale, so the collider keeps that of its object.
Placement At(const Collider& collider, const Pose& pose) {
  return Placement::At(pose.position, pose.rotation, collider.object->Scale());
}

template <class Found, class Result>
std::span<Result> Give(const std::vector<Found>& found, std::span<Result> buffer) {
  // What doesn't fit is cut from the end. As the results are sorted, the earliest made or the
  // nearest remain.
  const size_t count = std::min(found.size(), buffer.size());
  std::copy_n(found.begin(), count, buffer.begin());
  return buffer.first(count);
}

// Compares every piece of one with every piece of the other and keeps the smallest distance, which
// is the deepest overlap if there is one. Works from the places given, without settling the world.
// The result stays invalid when either has no pieces.
Separation Separate(const Collider& a, const Placement& placeA, const Collider& b, const Placement& placeB) {
  static std::vector<Piece> first, second;
  first.clear();
  second.clear();
  PhysicsWorld::AddPieces(a, placeA, first);
  PhysicsWorld::AddPieces(b, placeB, second);
  Separation separation;
  for (const Piece& one : first)
    for (const Piece& other : second) {
      const Gap gap = Measure(one.Proxy(), Here, other.Proxy(), Here);
      if (separation.valid && gap.distance >= separation.distance) continue;
      separation = {true, gap.distance, FromBox2d(gap.normal), FromBox2d(gap.pointA), FromBox2d(gap.pointB)};
    }
  return separation;
}

}  // namespace

Physics::Colliders Physics::OverlapCircle(Vec2 center, float radius, QueryFilter filter, Colliders buffer) {
  std::vector<Piece>& shape = Shape();
  shape.emplace_back(std::span(&center, 1), radius);
  return Give(PhysicsWorld::FindOverlapping(shape, filter), buffer);
}

Physics::Colliders Physics::OverlapBox(Vec2 center, Vec2 size, float rotation, QueryFilter filter, Colliders buffer) {
  std::vector<Piece>& shape = Shape();
  // Built around the origin and only then placed, so that it turns around its own centre.
  shape.push_back(Piece::Box(size).Placed(Placement::At(center, rotation)));
  return Give(PhysicsWorld::FindOverlapping(shape, filter), buffer);
}

Physics::Colliders Physics::OverlapCapsule(Vec2 center, Vec2 size, bool vertical, float rotation, QueryFilter filter,
                                           Colliders buffer) {
  std::vector<Piece>& shape = Shape();
  shape.push_back(Piece::Capsule(size, vertical).Placed(Placement::At(center, rotation)));
  return Give(PhysicsWorld::FindOverlapping(shape, filter), buffer);
}

Physics::Colliders Physics::Overlap(const Collider& collider, QueryFilter filter, Colliders buffer) {
  return Give(PhysicsWorld::FindOverlapping(Shape(collider, collider.object->World()), filter, &collider), buffer);
}

Physics::Colliders Physics::Overlap(const Collider& collider, Pose pose, QueryFilter filter, Colliders buffer) {
  return Give(PhysicsWorld::FindOverlapping(Shape(collider, At(collider, pose)), filter, &collider), buffer);
}

std::optional<Hit> Physics::Raycast(Vec2 from, Vec2 direction, float distance, QueryFilter filter) {
  std::vector<Piece>& shape = Shape();
  // A ray is a single corner without radius, swept like any other shape. If it starts inside
  // something solid, that is hit at distance 0.
  shape.emplace_back(std::span(&from, 1));
  const std::vector<Hit>& hits = PhysicsWorld::FindInWay(shape, direction, distance, filter);
  return hits.empty() ? std::nullopt : std::optional(hits[0]);
}

// Doesn't settle the world first. Depth must not be negative, as the deepest point serves as the
// lower bound of the box.
std::optional<Vec2> Physics::GroundBelow(Vec2 point, float depth, LayerMask layers) {
  const Vec2 deepest = point - Vec2(0, depth);
  b2RayCastInput ray{ToBox2d(point), ToBox2d(deepest), 1};
  std::optional<Vec2> ground;
  PhysicsWorld::VisitShapes({ray.p2, ray.p1}, [&](const PhysicsWorld::Shape& shape) {
    b2RayCastOutput hit;
    if (!PhysicsWorld::Passes(*shape.collider, {layers}) || !shape.fixture->RayCast(&hit, ray, shape.child)) return;
    // Hits are fractions of the depth: 0.25 of 4 metres is 1 metre below the point. A later shape
    // must be hit within this shortened ray, so the last one written is the highest.
    ray.maxFraction = hit.fraction;  // from now on only higher ones count
    ground = Lerp(point, deepest, hit.fraction);
  });
  return ground;
}

std::span<Hit> Physics::Cast(const Collider& collider, Vec2 direction, float distance, QueryFilter filter,
                             std::span<Hit> buffer) {
  const std::vector<Piece>& shape = Shape(collider, collider.object->World());
  return Give(PhysicsWorld::FindInWay(shape, direction, distance, filter, &collider), buffer);
}

Separation Physics::Separate(const Collider& a, const Collider& b) {
  return Engine::Separate(a, a.object->World(), b, b.object->World());
}

Separation Physics::Separate(const Collider& a, Pose poseA, const Collider& b, Pose poseB) {
  return Engine::Separate(a, At(a, poseA), b, At(b, poseB));
}

// Keeps pointers to at most 32 shapes and leaves out the rest. They are only good while those
// shapes exist, so it is for use at once, not for keeping.
Physics::SolidGround::SolidGround(Box area, LayerMask layers) {
  const b2AABB box{ToBox2d(area.min), ToBox2d(area.max)};
  PhysicsWorld::VisitShapes(box, [&](const PhysicsWorld::Shape& shape) {
    const bool isLine = shape.fixture->GetType() == b2Shape::e_chain;  // nothing is in one
    if (!isLine && PhysicsWorld::Passes(*shape.collider, {layers}) && count < shapes.size())
      shapes[count++] = shape.fixture;
  });
}

bool Physics::SolidGround::Covers(Vec2 place) const {
  // Only the first count entries were ever set. Places outside the area may be missed, as shapes
  // there weren't gathered.
  return std::any_of(shapes.begin(), shapes.begin() + count,
                     [&](const b2Fixture* shape) { return shape->TestPoint(ToBox2d(place)); });
}

}  // namespace Engine
