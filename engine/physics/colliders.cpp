#include "engine/geometry.h"
#include "engine/physics/physics-world.h"

namespace Engine {

REGISTER(Collider)
REGISTER(CircleCollider)
REGISTER(BoxCollider)
REGISTER(CapsuleCollider)
REGISTER(PolygonCollider)
REGISTER(EdgeCollider)

// Shapes touch at a skin of this depth, which lies within them: so what rests on each other leaves no gap to be seen.
constexpr float Skin = b2_polygonRadius;
// The filling of an outline lies this far below its surface, so that only what has sunk in meets the filling's seams.
constexpr float FillingDepth = 0.03f;

// --- convex pieces

Piece::Piece(std::span<const Vec2> corners, float radius) : count(int(corners.size())), radius(radius) {
  std::transform(corners.begin(), corners.end(), this->corners.begin(), ToBox2d);
}

// The corners of an upright box, counter-clockwise.
static std::array<Vec2, 4> Corners(Vec2 center, Vec2 size) {
  const Box box = Box::Around(center, glm::abs(size));
  return {box.min, Vec2(box.max.x, box.min.y), box.max, Vec2(box.min.x, box.max.y)};
}

Piece Piece::Box(Vec2 size, float radius, Vec2 center) { return Piece(Corners(center, size), radius); }

// The library needs ends that have a direction, so a capsule is a thin box with a wide edge.
Piece Piece::Capsule(Vec2 size, bool vertical, Vec2 center) {
  size = glm::abs(size);
  const float length = vertical ? size.y : size.x, thickness = vertical ? size.x : size.y;
  if (length <= thickness) return Piece(std::span(&center, 1), thickness / 2);
  const float thin = thickness * 0.02f, core = length - thickness + thin;
  return Box(vertical ? Vec2(thin, core) : Vec2(core, thin), (thickness - thin) / 2, center);
}

Piece Piece::Placed(const Placement& place) const {
  Piece placed;
  placed.count = count;
  placed.radius = radius * std::max(glm::length(place.x), glm::length(place.y));
  const bool mirrored = Cross(place.x, place.y) < 0;
  for (int i = 0; i < count; ++i)
    placed.corners[mirrored ? count - 1 - i : i] = ToBox2d(place.Point(FromBox2d(corners[i])));
  return placed;
}

bool Piece::IsFinite() const {
  return std::abs(radius) < INFINITY &&
         std::all_of(corners.begin(), corners.begin() + count, [](b2Vec2 corner) { return corner.IsValid(); });
}

bool Piece::IsSolid() const {
  if (count == 1) return radius > 0.001f;
  float area = 0, around = 0;
  for (int i = 0; i < count; ++i) {
    const b2Vec2 a = corners[i] - corners[0], b = corners[(i + 1) % count] - corners[0];
    area += b2Cross(a, b) / 2;
    around += b2Distance(a, b);
  }
  // The core of a rounded shape may be thin, but it needs a direction.
  return count == 2 ? around > 0.001f : area > around * (radius > 0 ? 1e-5f : 5e-4f);
}

bool Piece::Shrink(float distance) {
  if (count < 3) return false;
  Piece shrunk = *this;
  b2Vec2 along = corners[0] - corners[count - 1];
  along.Normalize();
  for (int i = 0; i < count; ++i) {
    b2Vec2 next = corners[(i + 1) % count] - corners[i];
    next.Normalize();
    // Where the two edges meet once both have moved to their left.
    shrunk.corners[i] += distance / (1 + b2Dot(along, next)) * (b2Cross(1, along) + b2Cross(1, next));
    along = next;
  }
  for (int i = 0; i < count; ++i) {
    const int next = (i + 1) % count;
    if (!(b2Dot(corners[next] - corners[i], shrunk.corners[next] - shrunk.corners[i]) > 0)) return false;
  }
  *this = shrunk;
  return true;
}

b2DistanceProxy Piece::Proxy() const {
  b2DistanceProxy proxy;
  proxy.Set(corners.data(), count, radius);
  return proxy;
}

b2AABB Piece::Bounds() const {
  b2AABB box{corners[0], corners[0]};
  for (int i = 1; i < count; ++i) box.Combine({corners[i], corners[i]});
  box.lowerBound -= b2Vec2(radius, radius);
  box.upperBound += b2Vec2(radius, radius);
  return box;
}

// --- in the world

b2Body& PhysicsWorld::Home(const Collider& collider) { return collider.body ? *collider.body->body : *collider.ground; }

void PhysicsWorld::AddPieces(const Collider& collider, const Placement& place, std::vector<Piece>& pieces) {
  const size_t first = pieces.size();
  collider.AddPieces(pieces);
  for (size_t i = first; i < pieces.size(); ++i) pieces[i] = pieces[i].Placed(place);
  std::erase_if(pieces, [](const Piece& piece) { return !piece.IsFinite() || !piece.IsSolid(); });
}

const PhysicsWorld::Shapes& PhysicsWorld::AllShapes() {
  static Shapes all;
  if (!std::exchange(shapesChanged, false)) return all;
  all.ofBodies.clear();
  all.ofScenery.clear();
  for (Collider* collider : colliders) {
    if (collider->fixtures.empty() || !Home(*collider).IsEnabled()) continue;
    std::vector<Shape>& shapes = collider->body ? all.ofBodies : all.ofScenery;
    for (const b2Fixture* fixture : collider->fixtures)
      for (int child = 0; child < fixture->GetShape()->GetChildCount(); ++child)
        shapes.push_back({&fixture->GetAABB(child), collider, fixture, child});
  }
  return all;
}

// The last one first: that is where the library finds it at once.
static void DestroyFixtures(std::vector<b2Fixture*>& fixtures) {
  PhysicsWorld::shapesChanged = true;
  for (; !fixtures.empty(); fixtures.pop_back()) fixtures.back()->GetBody()->DestroyFixture(fixtures.back());
}

void PhysicsWorld::Detach(Collider& collider) {
  if (!collider.fixtures.empty()) {
    DestroyFixtures(collider.fixtures);
    if (collider.body) collider.body->massOutdated = outdated = true;
  }
  if (collider.ground) World().DestroyBody(std::exchange(collider.ground, nullptr));
  collider.body = nullptr;
  collider.outdated = true;
}

static bool IsNear(const Placement& a, const Placement& b) {
  const auto near = [](Vec2 a, Vec2 b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) < 5e-4f; };
  return near(a.x, b.x) && near(a.y, b.y) && near(a.origin, b.origin);
}

// Without a body above it, a collider stands on ground of its own, which its object carries about.
void PhysicsWorld::FollowGround(Collider& collider) {
  const Placement& place = collider.object->World();
  const float angle = collider.object->Rotation() * ToRadians;
  const b2Vec2 position = ToBox2d(place.origin);
  if (!position.IsValid() || !b2IsValid(angle)) return;
  if (!collider.ground) collider.ground = &Add({});
  WakeTouching(*collider.ground);
  collider.ground->SetTransform(position, angle);
}

void PhysicsWorld::Follow(Collider& collider) {
  if (!collider.Alive()) return;
  const bool hangsBelowBody = collider.body && collider.body->object != collider.object;  // either may move alone
  const bool stands = !hangsBelowBody && IsSame(collider.object->World(), collider.seen);
  if (stands && !collider.outdated) return;
  collider.seen = collider.object->World();
  if (!collider.body && !(stands && collider.ground)) FollowGround(collider);
  if (!collider.body && !collider.ground) return;
  // Seen from the body, a collider only moves when it is scaled, or moved about on the body.
  const b2Transform& home = Home(collider).GetTransform();
  const Placement& world = collider.object->World();
  const Placement place{FromBox2d(b2MulT(home.q, ToBox2d(world.x))), FromBox2d(b2MulT(home.q, ToBox2d(world.y))),
                        FromBox2d(b2MulT(home, ToBox2d(world.origin)))};
  if (collider.outdated || !IsNear(place, collider.fitted)) Fit(collider, place);
}

static void Set(b2PolygonShape& shape, const Piece& piece) {
  shape.m_count = piece.count;
  shape.m_radius = piece.radius;
  shape.m_centroid = {0, 0};
  for (int i = 0; i < piece.count; ++i) {
    shape.m_vertices[i] = piece.corners[i];
    shape.m_normals[i] = b2Cross(piece.corners[(i + 1) % piece.count] - piece.corners[i], 1);
    shape.m_normals[i].Normalize();
    shape.m_centroid += 1.0f / float(piece.count) * piece.corners[i];
  }
}

static void Set(b2CircleShape& shape, const Piece& piece) {
  shape.m_p = piece.corners[0];
  shape.m_radius = piece.radius;
}

// Gives the fixtures their new shapes in place, if they are of the same kinds: so their contacts go on.
static bool Reshape(const std::vector<b2Fixture*>& fixtures, const std::vector<Piece>& pieces) {
  if (fixtures.size() != pieces.size()) return false;
  for (size_t i = 0; i < pieces.size(); ++i)
    if (fixtures[i]->GetType() != (pieces[i].count == 1 ? b2Shape::e_circle : b2Shape::e_polygon)) return false;
  for (size_t i = 0; i < pieces.size(); ++i) {
    b2Shape* shape = fixtures[i]->GetShape();
    if (pieces[i].count == 1)
      Set(*static_cast<b2CircleShape*>(shape), pieces[i]);
    else
      Set(*static_cast<b2PolygonShape*>(shape), pieces[i]);
    fixtures[i]->Refilter();
  }
  return true;
}

static void Set(b2ChainShape& shape, const Path& line, bool closed) {
  static std::vector<b2Vec2> points;
  points.resize(line.size());
  std::transform(line.begin(), line.end(), points.begin(), ToBox2d);
  const int count = int(points.size());
  if (closed)
    shape.CreateLoop(points.data(), count);
  else  // goes on straight beyond its ends
    shape.CreateChain(points.data(), count, 2 * points[0] - points[1], 2 * points[count - 1] - points[count - 2]);
  shape.m_radius = b2_linearSlop;  // as deep as bodies sink in; on a thinner line they would never come to rest
}

static b2Fixture* AddFixture(Collider& collider, const b2Shape& shape) {
  PhysicsWorld::shapesChanged = true;
  b2FixtureDef definition;
  definition.shape = &shape;
  definition.userData.pointer = reinterpret_cast<uintptr_t>(&collider);
  b2Fixture* fixture = PhysicsWorld::Home(collider).CreateFixture(&definition);
  fixture->GetShape()->m_radius = shape.m_radius;  // the library's copy of a line forgets it
  return fixture;
}

void PhysicsWorld::Fit(Collider& collider, const Placement& place) {
  collider.outdated = false;
  collider.fitted = place;
  static std::vector<Piece> pieces;
  pieces.clear();
  AddPieces(collider, place, pieces);

  // A surface of several pieces catches what slides over its seams. What doesn't fall gets smooth lines instead, and
  // the pieces only fill them. What falls needs weight, which lines haven't.
  std::erase_if(pieces, [](const Piece& piece) { return piece.count == 2; });  // those of a line without an inside
  const bool filled = !pieces.empty(), falls = collider.body && collider.body->type == BodyType::Dynamic;
  Paths lines;
  if (!filled || !(falls || collider.trigger)) lines = collider.Lines(place);
  if (!lines.empty()) std::erase_if(pieces, [](Piece& piece) { return !piece.Shrink(FillingDepth); });
  for (Piece& piece : pieces) {
    if (piece.count == 1 || piece.radius >= Skin) continue;
    piece.Shrink(Skin - piece.radius);
    piece.radius = Skin;
  }

  b2Body& home = Home(collider);
  if (!collider.trigger) WakeTouching(home);
  if (lines.empty() && !collider.lined && Reshape(collider.fixtures, pieces)) {
    LookAround(home);
  } else {
    DestroyFixtures(collider.fixtures);
    for (const Path& line : lines) {
      b2ChainShape shape;
      Set(shape, line, filled);
      collider.fixtures.push_back(AddFixture(collider, shape));
    }
    for (const Piece& piece : pieces) {
      b2CircleShape circle;
      b2PolygonShape polygon;
      piece.count == 1 ? Set(circle, piece) : Set(polygon, piece);
      collider.fixtures.push_back(AddFixture(collider, piece.count == 1 ? static_cast<b2Shape&>(circle) : polygon));
    }
    collider.lined = !lines.empty();
  }
  if (collider.body) collider.body->massOutdated = true;
}

b2DistanceProxy PhysicsWorld::Proxy(const b2Fixture& fixture, int child) {
  b2DistanceProxy proxy;
  if (fixture.GetType() == b2Shape::e_chain)
    proxy.Set(static_cast<const b2ChainShape*>(fixture.GetShape())->m_vertices + child, 2, b2_linearSlop);
  else
    proxy.Set(fixture.GetShape(), 0);
  if (Owner(fixture).lined && fixture.GetType() == b2Shape::e_polygon)
    proxy.m_radius += FillingDepth;  // up to the surface
  return proxy;
}

void PhysicsWorld::Refilter(const Collider& collider) {
  outdated = true;
  for (b2Fixture* fixture : collider.fixtures) fixture->Refilter();
  if (!collider.fixtures.empty()) LookAround(Home(collider));
}

void PhysicsWorld::LookAround(b2Body& body) { body.SetTransform(body.GetPosition(), body.GetAngle()); }

// --- the component

void Collider::OnEnabled() {
  PhysicsWorld::colliders.push_back(this);
  PhysicsWorld::ungrouped = true;
  object->Watch();
  Changed();
}

void Collider::OnDisabled() {
  std::erase(PhysicsWorld::colliders, this);
  PhysicsWorld::Detach(*this);
  PhysicsWorld::outdated = true;
}

Collider::~Collider() { PhysicsWorld::Forget(*this); }

void Collider::Changed() { outdated = PhysicsWorld::outdated = true; }

void Collider::Demand(bool sound, std::string_view what) const {
  if (!sound)
    throw std::invalid_argument(fmt::format("The collider of \"{}\" can't have such a {}", object->name, what));
}

void Collider::SetTrigger(bool on) {
  if (trigger == on) return;
  trigger = on;
  Changed();
}

void Collider::SetPasses(LayerMask layers) {
  if (passes == layers) return;
  passes = layers;
  PhysicsWorld::ungrouped = true;
  PhysicsWorld::Refilter(*this);
}

void Collider::SetOffset(Vec2 newOffset) {
  Demand(IsFinite(newOffset), "offset");
  offset = newOffset;
  Changed();
}

float Collider::Bounciness() const {
  if (material) return material->bounciness;
  const Ref<Body> owner = GetBody();
  return owner && owner->Material() ? owner->Material()->bounciness : 0;
}

Ref<Body> Collider::GetBody() const { return object->GetInParents<Body>(); }

static const std::vector<Piece>& PiecesInWorld(const Collider& collider) {
  static std::vector<Piece> pieces;
  pieces.clear();
  PhysicsWorld::AddPieces(collider, collider.object->World(), pieces);
  return pieces;
}

Box Collider::Bounds() const {
  const std::vector<Piece>& pieces = PiecesInWorld(*this);
  if (pieces.empty()) return Box::Around(object->World().Point(offset), Vec2(0));
  b2AABB box = pieces[0].Bounds();
  for (const Piece& piece : pieces) box.Combine(piece.Bounds());
  return {FromBox2d(box.lowerBound), FromBox2d(box.upperBound)};
}

Vec2 Collider::ClosestPoint(Vec2 point) const {
  const Piece target({&point, 1});
  const b2Transform here(b2Vec2(0, 0), b2Rot(0));
  Vec2 closest = object->World().Point(offset);
  float nearest = INFINITY;
  for (const Piece& piece : PiecesInWorld(*this)) {
    const Gap gap = Measure(piece.Proxy(), here, target.Proxy(), here);
    if (gap.distance <= 0) return point;
    if (gap.distance >= nearest) continue;
    nearest = gap.distance;
    closest = FromBox2d(gap.pointA);
  }
  return closest;
}

bool Collider::Contains(Vec2 point) const { return ClosestPoint(point) == point; }

// --- the kinds of colliders

constexpr int QuarterSteps = 8;  // of a circle's outline, as it is drawn

void CircleCollider::SetRadius(float newRadius) {
  Demand(IsFinite({newRadius, 0}) && newRadius >= 0, "radius");
  radius = newRadius;
  Changed();
}

void CircleCollider::AddPieces(std::vector<Piece>& pieces) const { pieces.emplace_back(std::span(&offset, 1), radius); }

Paths CircleCollider::Outline() const {
  Path path;
  AddArc(path, offset, radius, 0, 360, 4 * QuarterSteps);
  path.pop_back();
  return {path};
}

static Path RoundedBox(Vec2 center, Vec2 size, float radius) {
  const auto corners = Corners(center, size);
  if (radius <= 0) return {corners.begin(), corners.end()};
  Path path;
  for (int i = 0; i < 4; ++i) AddArc(path, corners[i], radius, 180 + 90 * float(i), 270 + 90 * float(i), QuarterSteps);
  return path;
}

void BoxCollider::SetSize(Vec2 newSize) {
  Demand(IsFinite(newSize), "size");
  size = newSize;
  Changed();
}

void BoxCollider::SetEdgeRadius(float newRadius) {
  Demand(IsFinite({newRadius, 0}) && newRadius >= 0, "edge radius");
  edgeRadius = newRadius;
  Changed();
}

void BoxCollider::AddPieces(std::vector<Piece>& pieces) const {
  pieces.push_back(Piece::Box(size, edgeRadius, offset));
}

Paths BoxCollider::Outline() const { return {RoundedBox(offset, size, edgeRadius)}; }

void CapsuleCollider::SetSize(Vec2 newSize) {
  Demand(IsFinite(newSize), "size");
  size = newSize;
  Changed();
}

void CapsuleCollider::SetVertical(bool on) {
  vertical = on;
  Changed();
}

void CapsuleCollider::AddPieces(std::vector<Piece>& pieces) const {
  pieces.push_back(Piece::Capsule(size, vertical, offset));
}

Paths CapsuleCollider::Outline() const {
  const Vec2 whole = glm::abs(size);
  const float radius = std::min(vertical ? whole.x : whole.y, std::max(whole.x, whole.y)) / 2;
  return {RoundedBox(offset, glm::max(whole - 2 * radius, Vec2(0)), radius)};
}

void PolygonCollider::SetPaths(Paths newPaths) {
  for (const Path& path : newPaths) Demand(std::ranges::all_of(path, IsFinite), "point");
  paths = std::move(newPaths);
  cut = false;
  Changed();
}

void PolygonCollider::Cut() const {
  if (std::exchange(cut, true)) return;
  solid.clear();
  for (const Path& path : paths)
    if (Path cleaned = Cleaned(path, 0.001f); !cleaned.empty()) solid.push_back(std::move(cleaned));
  solid = Wound(std::move(solid));
  convex = ConvexPieces(solid, b2_maxPolygonVertices);
}

void PolygonCollider::AddPieces(std::vector<Piece>& pieces) const {
  Cut();
  static std::vector<Vec2> corners;
  for (const Path& piece : convex) {
    corners = piece;
    for (Vec2& corner : corners) corner += offset;
    pieces.emplace_back(corners);
  }
}

Paths PolygonCollider::Lines(const Placement& place) const {
  Cut();
  Paths lines;
  if (convex.size() < 2) return lines;
  for (Path line : solid) {
    for (Vec2& point : line) point = place.Point(point + offset);
    if (Cross(place.x, place.y) < 0) std::ranges::reverse(line);
    if (line = Cleaned(line); !line.empty()) lines.push_back(std::move(line));
  }
  return lines;
}

Paths PolygonCollider::Outline() const {
  Paths outline = paths;
  for (Path& path : outline)
    for (Vec2& point : path) point += offset;
  return outline;
}

void EdgeCollider::SetPoints(std::vector<Vec2> newPoints) {
  Demand(std::ranges::all_of(newPoints, IsFinite), "point");
  points = std::move(newPoints);
  Changed();
}

void EdgeCollider::AddPieces(std::vector<Piece>& pieces) const {
  for (size_t i = 1; i < points.size(); ++i)
    pieces.emplace_back(std::array{points[i - 1] + offset, points[i] + offset});
}

// The library's lines are solid from one side, so there is one for each way.
Paths EdgeCollider::Lines(const Placement& place) const {
  Path line;
  for (Vec2 point : points)
    if (point = place.Point(point + offset); line.empty() || glm::distance(line.back(), point) > 0.01f)
      line.push_back(point);
  if (line.size() < 2) return {};
  return {line, Path(line.rbegin(), line.rend())};
}

Paths EdgeCollider::Outline() const {
  Path path;
  for (Vec2 point : points) path.push_back(point + offset);
  return {path};
}

}  // namespace Engine
