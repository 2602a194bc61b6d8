#include <cstring>

#include "engine/log.h"
#include "engine/physics/physics-world.h"

namespace Engine {

REGISTER(Body)

static b2BodyType KindOfBody(BodyType type) {
  return type == BodyType::Dynamic ? b2_dynamicBody : type == BodyType::Kinematic ? b2_kinematicBody : b2_staticBody;
}

// The library would take the whole program down with a value like this, or spread it to everything that touches.
static bool IsSound(float value) { return std::abs(value) < 1e12f; }
static bool IsSound(Vec2 value) { return IsSound(value.x) && IsSound(value.y); }

template <class Value>
static void Demand(bool sound, const Body& body, std::string_view what, Value value) {
  if (sound) return;
  if constexpr (std::is_same_v<Value, Vec2>)
    throw std::invalid_argument(
        fmt::format("\"{}\" can't have a {} of {}, {}", body.object->name, what, value.x, value.y));
  else
    throw std::invalid_argument(fmt::format("\"{}\" can't have a {} of {}", body.object->name, what, value));
}

bool IsSame(const Placement& a, const Placement& b) { return std::memcmp(&a, &b, sizeof a) == 0; }

static std::vector<Body*> moving;  // those that the last step moved

// --- in the world

b2Body& PhysicsWorld::Made(Body& body) {
  if (body.body) return *body.body;
  for (float* value : {&body.mass, &body.gravityScale, &body.drag, &body.angularDrag}) {
    if (IsSound(*value) && (value != &body.mass || *value > 0)) continue;
    Log::Error("The body of \"{}\" is authored with a value of {}; it gets 1 instead", body.object->name, *value);
    *value = 1;
  }
  b2BodyDef definition;
  definition.type = KindOfBody(body.type);
  definition.gravityScale = body.gravityScale;
  definition.linearDamping = body.drag;
  definition.angularDamping = body.angularDrag;
  definition.fixedRotation = body.fixedRotation;
  definition.bullet = body.fastMoving;
  definition.enabled = false;
  definition.userData.pointer = reinterpret_cast<uintptr_t>(&body);
  body.body = &Add(definition);
  body.seen.x = Vec2(NAN);  // nowhere yet
  Follow(body);
  return *body.body;
}

void PhysicsWorld::Unmake(Body& body) {
  for (Collider* collider : colliders)
    if (collider->body == &body) Detach(*collider);
  for (b2JointEdge* edge = body.body->GetJointList(); edge; edge = edge->next)
    reinterpret_cast<Joint*>(edge->joint->GetUserData().pointer)->joint = nullptr;
  World().DestroyBody(body.body);
}

void PhysicsWorld::Enable(b2Body& body, bool on) {
  body.SetEnabled(on);
  shapesChanged = true;
}

void PhysicsWorld::WakeTouching(b2Body& body) {
  body.SetAwake(true);
  for (b2ContactEdge* edge = body.GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
}

void PhysicsWorld::Follow(Body& body) {
  const Placement& place = body.object->World();
  if (IsSame(place, body.seen)) return;
  const float angle = body.object->Rotation() * ToRadians;
  if (!IsSound(place.origin) || !IsSound(angle)) {
    Log::Error("\"{}\" can't be put at {}, {}; it stays where it was", body.object->name, place.origin.x,
               place.origin.y);
    body.object->SetPlace(body.position, body.angle * ToDegrees);
  } else if (place.origin != body.position || angle != body.angle) {
    WakeTouching(*body.body);
    body.position = body.lastPosition = place.origin;
    body.angle = body.lastAngle = angle;
    body.body->SetTransform(ToBox2d(body.position), angle);
  }
  body.seen = body.object->World();
}

void PhysicsWorld::Retype(Body& body) {
  body.body->SetType(KindOfBody(body.type));
  LookAround(*body.body);
  for (Collider* collider : colliders)
    if (collider->body == &body) collider->Changed();  // outlines are built differently for what falls
  body.massOutdated = outdated = true;
}

// What shapes weigh where: their area, and its first and second moment about the body's origin.
struct Moments {
  float area = 0, inertia = 0;
  Vec2 center{0};

  void Add(const b2CircleShape& circle) {
    const float own = Pi * circle.m_radius * circle.m_radius;
    area += own;
    center += FromBox2d(circle.m_p) * own;
    inertia += own * (circle.m_radius * circle.m_radius / 2 + b2Dot(circle.m_p, circle.m_p));
  }

  void Add(const b2PolygonShape& polygon) {
    Piece piece;
    piece.count = polygon.m_count;
    std::copy_n(polygon.m_vertices, piece.count, piece.corners.begin());
    piece.Shrink(-polygon.m_radius);
    for (int i = 0; i < piece.count; ++i) {
      const b2Vec2 a = piece.corners[i], b = piece.corners[(i + 1) % piece.count];
      const float twice = b2Cross(a, b);
      area += twice / 2;
      center += FromBox2d(a + b) * (twice / 6);
      inertia += twice / 12 * (b2Dot(a, a) + b2Dot(a, b) + b2Dot(b, b));
    }
  }

  void AddShapes(const b2Body& body, bool triggers) {
    for (const b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
      if (PhysicsWorld::Owner(*fixture).IsTrigger() != triggers) continue;
      const b2Shape& shape = *fixture->GetShape();
      if (shape.GetType() == b2Shape::e_circle) Add(static_cast<const b2CircleShape&>(shape));
      if (shape.GetType() == b2Shape::e_polygon) Add(static_cast<const b2PolygonShape&>(shape));
    }
  }
};

// The library forgets an explicit mass whenever shapes or the type change, so this follows every such change.
void PhysicsWorld::Weigh(Body& body) {
  body.massOutdated = false;
  if (body.type != BodyType::Dynamic) return;
  Moments shapes;
  shapes.AddShapes(*body.body, false);
  if (shapes.area == 0) shapes.AddShapes(*body.body, true);

  Vec2 center(0);
  float spread = 0.1f;  // mean square distance from the centre; so much for a body without a shape
  if (shapes.area > 0) {
    center = shapes.center / shapes.area;
    spread = std::max(shapes.inertia / shapes.area - glm::dot(center, center), 1e-6f);
  }
  b2MassData data{body.mass, ToBox2d(body.centerOfMass.value_or(center)), 0};
  const float offset = b2Dot(data.center, data.center);
  spread = std::max(spread, offset * 1e-5f);  // or rounding would leave nothing of it far off the origin
  data.I = body.mass * (spread + offset);
  const b2Vec2 velocity = body.body->GetLinearVelocity();
  body.body->SetMassData(&data);
  if (velocity != body.body->GetLinearVelocity()) body.body->SetLinearVelocity(velocity);
}

bool PhysicsWorld::HasMoved(Body& body) {
  body.lastPosition = body.position;
  body.lastAngle = body.angle;
  body.position = FromBox2d(body.body->GetPosition());
  body.angle = body.body->GetAngle();
  return body.position != body.lastPosition || body.angle != body.lastAngle;
}

void PhysicsWorld::Carry(Body& body) {
  hasMoved = true;
  if (!std::exchange(body.isMoving, true)) moving.push_back(&body);
  body.object->SetPlace(body.position, body.angle * ToDegrees);
  body.seen = body.object->World();
}

// Bodies that hang below others were dragged along. Those that go their own way are put back, and drag others in turn.
bool PhysicsWorld::CarryBack() {
  bool any = false;
  for (Body* body : bodies) {
    if (IsSame(body->object->World(), body->seen)) continue;
    const bool goesItsWay = body->body->IsEnabled() && (body->isMoving || body->type == BodyType::Dynamic);
    if (goesItsWay) Carry(*body);
    any |= goesItsWay;
    outdated |= !goesItsWay;
  }
  return any;
}

void PhysicsWorld::CarryObjects() {
  static std::vector<Body*> before;
  before.swap(moving);
  moving.clear();
  for (Body* body : before) body->isMoving = false;

  for (Body* body : bodies)
    if (HasMoved(*body)) Carry(*body);
  while (CarryBack()) {
  }
  for (Collider* collider : colliders) {
    const Placement& place = collider->object->World();  // asked for: so its next move counts
    if (collider->body && collider->body->isMoving) collider->seen = place;
  }
  for (Body* body : before)
    if (!body->isMoving) body->object->SetSmoothing(nullptr);
}

void Physics::Smooth(float t) { PhysicsWorld::Smooth(t); }

void PhysicsWorld::Smooth(float t) {
  for (Body* body : moving) {
    Placement& way = body->smoothing;
    way = {};
    if (IsSame(body->object->World(), body->seen)) {  // or it was put somewhere else since
      way = Placement::At({0, 0}, (1 - t) * (body->lastAngle - body->angle) * ToDegrees);
      way.origin = Lerp(body->lastPosition, body->position, t) - way.Direction(body->position);
    }
    body->object->SetSmoothing(&way);
  }
}

// --- the component

void Body::OnEnabled() {
  PhysicsWorld::Made(*this);
  PhysicsWorld::bodies.push_back(this);
  PhysicsWorld::ungrouped = true;
  object->Watch();
  PhysicsWorld::Follow(*this);
  PhysicsWorld::Enable(*body, simulated);
}

void Body::OnDisabled() {
  std::erase(PhysicsWorld::bodies, this);
  if (std::exchange(isMoving, false)) std::erase(moving, this);
  object->SetSmoothing(nullptr);
  PhysicsWorld::Enable(*body, false);
  PhysicsWorld::outdated = true;
}

Body::~Body() {
  if (body) PhysicsWorld::Unmake(*this);
}

void Body::SetType(BodyType newType) {
  if (type == newType) return;
  type = newType;
  if (body) PhysicsWorld::Retype(*this);
}

void Body::SetSimulated(bool on) {
  simulated = on;
  if (!body || !IsActive()) return;
  PhysicsWorld::Follow(*this);
  PhysicsWorld::Enable(*body, on);
  PhysicsWorld::outdated = true;
}

void Body::SetMass(float kilograms) {
  Demand(IsSound(kilograms) && kilograms > 0, *this, "mass", kilograms);
  mass = kilograms;
  massOutdated = PhysicsWorld::outdated = true;
}

void Body::SetCenterOfMass(Vec2 local) {
  Demand(IsSound(local), *this, "centre of mass", local);
  centerOfMass = local;
  massOutdated = PhysicsWorld::outdated = true;
}

void Body::SetFixedRotation(bool on) {
  fixedRotation = on;
  if (body && body->IsFixedRotation() != on) body->SetFixedRotation(on);
  massOutdated = PhysicsWorld::outdated = true;
}

void Body::SetGravityScale(float scale) {
  Demand(IsSound(scale), *this, "gravity scale", scale);
  gravityScale = scale;
  if (!body) return;
  body->SetGravityScale(scale);
  body->SetAwake(true);
}

float Body::Inertia() const {
  if (!body) return 0;
  PhysicsWorld::Settle();
  return body->GetInertia() - mass * b2Dot(body->GetLocalCenter(), body->GetLocalCenter());
}

Vec2 Body::CenterOfMass() const {
  if (!body) return Position();
  PhysicsWorld::Settle();
  return FromBox2d(body->GetWorldCenter());
}

Vec2 Body::Velocity() const { return body ? FromBox2d(body->GetLinearVelocity()) : Vec2(0); }

void Body::SetVelocity(Vec2 metresPerSecond) {
  Demand(IsSound(metresPerSecond), *this, "velocity", metresPerSecond);
  PhysicsWorld::Made(*this).SetLinearVelocity(ToBox2d(metresPerSecond));
}

float Body::AngularVelocity() const { return body ? body->GetAngularVelocity() * ToDegrees : 0; }

void Body::SetAngularVelocity(float degreesPerSecond) {
  Demand(IsSound(degreesPerSecond), *this, "angular velocity", degreesPerSecond);
  PhysicsWorld::Made(*this).SetAngularVelocity(degreesPerSecond * ToRadians);
}

void Body::Push(Vec2 force, Force mode) { PushAt(force, CenterOfMass(), mode); }

void Body::PushAt(Vec2 force, Vec2 worldPoint, Force mode) {
  Demand(IsSound(force), *this, "push", force);
  Demand(IsSound(worldPoint), *this, "push at", worldPoint);
  PhysicsWorld::Settle();
  if (!body || !body->IsEnabled()) return;
  if (mode == Force::Impulse)
    body->ApplyLinearImpulse(ToBox2d(force), ToBox2d(worldPoint), true);
  else
    body->ApplyForce(ToBox2d(force), ToBox2d(worldPoint), true);
}

void Body::Turn(float torque, Force mode) {
  Demand(IsSound(torque), *this, "torque", torque);
  PhysicsWorld::Settle();
  if (!body || !body->IsEnabled()) return;
  if (mode == Force::Impulse)
    body->ApplyAngularImpulse(torque, true);
  else
    body->ApplyTorque(torque, true);
}

bool Body::Asleep() const { return body && !body->IsAwake(); }

std::vector<Ref<Collider>> Body::Colliders() const {
  std::vector<Ref<Collider>> colliders = object->GetAllInChildren<Collider>();
  std::erase_if(colliders, [&](Ref<Collider> collider) { return collider->GetBody().TryGet() != this; });
  return colliders;
}

Vec2 Body::ClosestPoint(Vec2 point) const {
  Vec2 closest = Position();
  float nearest = INFINITY;
  for (Ref<Collider> collider : Colliders()) {
    const Vec2 candidate = collider->ClosestPoint(point);
    if (glm::distance(candidate, point) >= nearest) continue;
    nearest = glm::distance(candidate, point);
    closest = candidate;
  }
  return closest;
}

}  // namespace Engine
