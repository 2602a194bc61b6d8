// Bodies, colliders, joints and questions about who touches whom. Units are metres, kilograms, seconds and degrees.
//
// A Body makes its object move, with all colliders on it and below it. A collider without a body is scenery: it stands
// still, though its object may be moved. The world is stepped 50 times a second; FixedUpdate comes before each step,
// and what happened in it is told after it, by the hooks of Component (scene.h):
//
//   void Vase::OnContactBegin(const Contact& contact) {
//     if (glm::length(contact.relativeVelocity) > 5) Destroy(*object);
//   }
//
// Hooks and everybody else may destroy, move, create and change what they like at any time. Everything comes in a
// stable order, so that seeded games play the same everywhere.
#pragma once

#include <array>
#include <cmath>
#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/layers.h"
#include "engine/scene/scene.h"

class b2Body;
class b2Fixture;
class b2Joint;

namespace Engine {

class Body;
class Collider;
class OneWayPlatform;
class SurfaceEffector;
struct JointEnds;
struct Piece;

// Where two materials differ, the later rule holds.
BOOST_DEFINE_ENUM_CLASS(Combine, Average, Minimum, Multiply, Maximum)

// How a surface rubs and bounces; shared, so changing one changes all that use it.
class PhysicsMaterial : public Asset {
 public:
  std::string name;
  float friction = 0.4f, bounciness = 0;
  Combine frictionCombine = Combine::Average, bounceCombine = Combine::Average;
  DESCRIBE(PhysicsMaterial, (), name, friction, bounciness, frictionCombine, bounceCombine)
};

// What a hook is told of a contact, seen from the receiver. Two colliders begin to touch once and end once, whatever
// is rebuilt or changed meanwhile; of what was destroyed no end is told.
struct Contact {
  Collider* own;
  Collider* other;           // an earlier hook of this step may have destroyed it; it can still be read
  Body* otherBody;           // nullptr: it has none
  SceneObject* otherObject;  // the other body's object, else the other collider's
  Vec2 relativeVelocity;     // the other's minus the own, from before the solver
  Vec2 normal;               // from the other towards the receiver
  std::array<Vec2, 2> points;
  int pointCount;  // may be 0
};

// Dynamic bodies fall and are pushed; kinematic ones go their way at the speed they were given, whatever is in it.
BOOST_DEFINE_ENUM_CLASS(BodyType, Dynamic, Kinematic, Static)

// Continuous forces, in newtons, act for one step: give them anew in every FixedUpdate. An impulse, in newton seconds,
// changes the speed at once.
enum class Force { Continuous, Impulse };

// Speeds, forces and the like are checked: a value that isn't finite is an error that names the object.
class Body : public Component {
 public:
  ~Body() override;

  BodyType Type() const { return type; }
  void SetType(BodyType type);
  bool Simulated() const { return simulated; }
  void SetSimulated(bool on);  // off: out of the world with its colliders; its object stays and follows its parent

  float Mass() const { return mass; }
  void SetMass(float kilograms);  // whatever its shapes are; inertia follows
  float Inertia() const;
  Vec2 CenterOfMass() const;  // in the world
  void SetCenterOfMass(Vec2 local);
  float GravityScale() const { return gravityScale; }
  void SetGravityScale(float scale);
  bool FixedRotation() const { return fixedRotation; }
  void SetFixedRotation(bool on);
  bool ReportsAllContacts() const { return reportsAllContacts; }
  void SetReportsAllContacts(bool on) { reportsAllContacts = on; }  // a kinematic one also tells of what stands still
  const std::shared_ptr<PhysicsMaterial>& Material() const { return material; }
  // For its colliders without one of their own.
  void SetMaterial(std::shared_ptr<PhysicsMaterial> material) { this->material = std::move(material); }

  // The place of its object: setting it there is the same. The next drawn frame shows it there, without a way between,
  // and what stands there is pushed aside, not thrown: to carry or hit things, give a kinematic body a speed.
  Vec2 Position() const { return Flat(object->Position()); }
  void SetPosition(Vec2 position) { object->SetPosition(position); }
  float Rotation() const { return object->Rotation(); }
  void SetRotation(float degrees) { object->SetRotation(degrees); }

  Vec2 Velocity() const;                   // of its centre of mass
  void SetVelocity(Vec2 metresPerSecond);  // no body gets faster than 100
  float AngularVelocity() const;
  void SetAngularVelocity(float degreesPerSecond);

  void Push(Vec2 force, Force mode = Force::Continuous);
  void PushAt(Vec2 force, Vec2 worldPoint, Force mode = Force::Continuous);
  void Turn(float torque, Force mode = Force::Continuous);
  bool Asleep() const;

  std::vector<Ref<Collider>> Colliders() const;  // also of objects below it that have no body of their own
  Vec2 ClosestPoint(Vec2 point) const;           // over all its colliders; a point inside is its own answer

  void OnEnabled() override;
  void OnDisabled() override;

  DESCRIBE(Body, (Component), type, simulated, mass, gravityScale, drag, angularDrag, fixedRotation, fastMoving,
           reportsAllContacts, centerOfMass, material)

 private:
  friend class PhysicsWorld;
  friend class Contacts;
  BodyType type = BodyType::Dynamic;
  bool simulated = true;
  float mass = 1, gravityScale = 1, drag = 0, angularDrag = 0.05f;
  bool fixedRotation = false;
  bool fastMoving = false;  // swept through the step, so that it can't pass through other moving things
  bool reportsAllContacts = false;
  std::optional<Vec2> centerOfMass;  // when it isn't where its shapes have it
  std::shared_ptr<PhysicsMaterial> material;

  // What the world knows of it.
  b2Body* body = nullptr;
  Placement seen;                     // where its object was last found or put
  Vec2 position{0}, lastPosition{0};  // after the last two steps
  float angle = 0, lastAngle = 0;
  Placement smoothing;
  Vec2 incoming{0};  // its velocity before the last step
  bool massOutdated = true, isMoving = false;
};

// The base of all shapes. Shapes follow the scale of their object, also when it is negative, 0 or changes every frame.
class Collider : public Component {
 public:
  ~Collider() override;
  bool IsTrigger() const { return trigger; }
  void SetTrigger(bool on);  // a trigger lets everything through, and is told who comes and goes
  LayerMask Passes() const { return passes; }
  void SetPasses(LayerMask layers);  // it flies through what is on these, as if one of the two weren't there
  Vec2 Offset() const { return offset; }
  void SetOffset(Vec2 offset);
  const std::shared_ptr<PhysicsMaterial>& Material() const { return material; }
  void SetMaterial(std::shared_ptr<PhysicsMaterial> material) { this->material = std::move(material); }
  float Bounciness() const;  // of its material, else its body's

  Ref<Body> GetBody() const;            // the nearest one at or above its object; none for scenery
  Box Bounds() const;                   // in the world
  Vec2 ClosestPoint(Vec2 point) const;  // a point inside is its own answer
  bool Contains(Vec2 point) const;
  virtual Paths Outline() const = 0;  // closed paths in its object's space, for drawing

  void OnEnabled() override;
  void OnDisabled() override;

  DESCRIBE(Collider, (Component), trigger, offset, material)

 protected:
  friend class PhysicsWorld;
  friend class Contacts;
  virtual void AddPieces(std::vector<Piece>& pieces) const = 0;  // that fill it, in its object's space
  // Smooth surfaces that bodies slide along, as seen from its body.
  virtual Paths Lines(const Placement& place) const { return {}; }
  void Demand(bool sound, std::string_view what) const;
  void Changed();  // its shape is built anew before the next step or question

  bool trigger = false;
  LayerMask passes;
  Vec2 offset{0};
  std::shared_ptr<PhysicsMaterial> material;

 private:
  // What the world knows of it.
  std::vector<b2Fixture*> fixtures;
  Body* body = nullptr;      // the one it belongs to
  b2Body* ground = nullptr;  // without a body it has a place of its own
  Placement fitted;          // from its object's space to the body's, as its shape was built
  Placement seen;            // where its object was last found or put
  int layer = 0;
  LayerMask meets;     // what isn't on one of these can't touch it
  uint32_t hooks = 0;  // of all components that are told of its contacts
  uint32_t found = 0;  // by which search
  bool outdated = true;
  bool lined = false;  // it has lines, and its pieces only fill them
  const SurfaceEffector* conveyor = nullptr;
  const OneWayPlatform* platform = nullptr;
};

class CircleCollider : public Collider {
 public:
  float Radius() const { return radius; }
  void SetRadius(float radius);
  Paths Outline() const override;
  DESCRIBE(CircleCollider, (Collider), radius)

 private:
  void AddPieces(std::vector<Piece>& pieces) const override;
  float radius = 0.5f;
};

class BoxCollider : public Collider {
 public:
  Vec2 Size() const { return size; }
  void SetSize(Vec2 size);
  float EdgeRadius() const { return edgeRadius; }  // rounds the corners outwards
  void SetEdgeRadius(float radius);
  Paths Outline() const override;
  DESCRIBE(BoxCollider, (Collider), size, edgeRadius)

 private:
  void AddPieces(std::vector<Piece>& pieces) const override;
  Vec2 size{1, 1};
  float edgeRadius = 0;
};

class CapsuleCollider : public Collider {
 public:
  Vec2 Size() const { return size; }  // whole width and height
  void SetSize(Vec2 size);
  bool Vertical() const { return vertical; }
  void SetVertical(bool on);
  Paths Outline() const override;
  DESCRIBE(CapsuleCollider, (Collider), size, vertical)

 private:
  void AddPieces(std::vector<Piece>& pieces) const override;
  Vec2 size{2, 1};
  bool vertical = false;
};

// Any outlines, also concave ones; solid inside. Outlines within others are holes.
class PolygonCollider : public Collider {
 public:
  const Paths& GetPaths() const { return paths; }
  void SetPaths(Paths paths);  // bodies resting on it wake
  Paths Outline() const override;
  DESCRIBE(PolygonCollider, (Collider), paths)

 private:
  void AddPieces(std::vector<Piece>& pieces) const override;
  Paths Lines(const Placement& place) const override;
  void Cut() const;
  Paths paths{{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}}};

  // Made from the paths when first needed.
  mutable Paths solid, convex;
  mutable bool cut = false;
};

// An open line that is solid from both sides.
class EdgeCollider : public Collider {
 public:
  const std::vector<Vec2>& Points() const { return points; }
  void SetPoints(std::vector<Vec2> points);
  Paths Outline() const override;
  DESCRIBE(EdgeCollider, (Collider), points)

 private:
  void AddPieces(std::vector<Piece>& pieces) const override;
  Paths Lines(const Placement& place) const override;
  std::vector<Vec2> points{{-0.5f, 0}, {0.5f, 0}};
};

// --- joints: between the body of their object and another one, or the world when there is none
class Joint : public Component {
 public:
  Ref<Body> connected;                 // when it is destroyed, so is the joint
  Vec2 anchor{0}, connectedAnchor{0};  // each in the space of its own object; of the world, when nothing is connected
  bool autoAnchor = true;              // the connected anchor is where the two meet when the joint is made
  float breakForce = INFINITY;         // the joint is destroyed when it has to hold more
  bool collideConnected = false;

  void Refresh();  // to be called after changing a field; cheap enough for every step
  float ReactionForce() const;
  void OnEnabled() override;
  void OnDisabled() override;
  DESCRIBE(Joint, (Component), connected, anchor, connectedAnchor, autoAnchor, breakForce, collideConnected)

 protected:
  friend class PhysicsWorld;
  friend class Contacts;
  virtual b2Joint* Make(const JointEnds& ends) = 0;

 private:
  b2Joint* joint = nullptr;
  b2Body* ground = nullptr;    // what holds it when it is joined to the world
  std::optional<float> angle;  // between the two when they were joined
  bool outdated = true;
};

class HingeJoint : public Joint {
 public:
  bool limited = false;
  float minAngle = 0, maxAngle = 0;  // from how the two stood when joined
  DESCRIBE(HingeJoint, (Joint), limited, minAngle, maxAngle)

 protected:
  b2Joint* Make(const JointEnds& ends) override;
};

class FixedJoint : public Joint {
 public:
  float frequency = 0, damping = 0;  // 0: stiff
  DESCRIBE(FixedJoint, (Joint), frequency, damping)

 protected:
  b2Joint* Make(const JointEnds& ends) override;
};

class SpringJoint : public Joint {
 public:
  float distance = 1, frequency = 1, damping = 0;
  DESCRIBE(SpringJoint, (Joint), distance, frequency, damping)

 protected:
  b2Joint* Make(const JointEnds& ends) override;
};

// --- effectors: on the object of a trigger or collider
class AreaEffector : public Component {  // wind: pushes every body inside its trigger
 public:
  float force = 0, angle = 0;
  bool globalAngle = true;  // off: the angle turns with the object
  LayerMask layers = AllLayers;
  Vec2 ForceVector() const;
  void FixedUpdate() override;
  DESCRIBE(AreaEffector, (Component), force, angle, globalAngle, layers)
};

class SurfaceEffector : public Component {  // a conveyor: touching bodies are carried along
 public:
  float speed = 1;  // clockwise around its collider: to the right on top of it
  void OnEnabled() override;
  void OnDisabled() override;
  DESCRIBE(SurfaceEffector, (Component), speed)
};

class OneWayPlatform : public Component {  // solid only from the side its object's up axis points to
 public:
  float arc = 180;
  void OnEnabled() override;
  void OnDisabled() override;
  DESCRIBE(OneWayPlatform, (Component), arc)
};

// --- questions
//
// Those with several answers fill a buffer of yours and give back the filled part. Each collider is found once, however
// many pieces it has; what doesn't fit is left out.
//
//   std::array<Ref<Collider>, 50> buffer;
//   for (const Ref<Collider>& near : Physics::OverlapCircle(center, 3, {Layers::Mask({"Blocks"})}, buffer))
//     if (const Ref<Body> body = near->GetBody()) body->Push(away, Force::Impulse);

struct QueryFilter {
  LayerMask layers = AllLayers;
  bool triggers = false;  // whether triggers count
  // For what is only seen: as the last step left everything. Other questions bring the world to where the scene is now,
  // and each time that may change the last bits of how the room goes on.
  bool forShow = false;
};

struct Hit {
  Ref<Collider> collider;
  Vec2 point, normal;
  float distance = 0;
};

struct Separation {
  bool valid = false;
  float distance = 0;  // negative while overlapping
  Vec2 normal{0};      // from the first towards the second
  Vec2 pointA{0}, pointB{0};
};

// A collider as it would stand somewhere else.
struct Pose {
  Vec2 position;
  float rotation;
};

namespace Physics {

Vec2 Gravity();
void SetGravity(Vec2 gravity);

using Colliders = std::span<Ref<Collider>>;
Colliders OverlapCircle(Vec2 center, float radius, QueryFilter filter, Colliders buffer);
Colliders OverlapBox(Vec2 center, Vec2 size, float rotation, QueryFilter filter, Colliders buffer);
Colliders OverlapCapsule(Vec2 center, Vec2 size, bool vertical, float rotation, QueryFilter filter, Colliders buffer);

std::optional<Hit> Raycast(Vec2 from, Vec2 direction, float distance, QueryFilter filter = {});  // the nearest

// Where something solid begins below a point, for what is only seen and asks in every step, like a shadow. It doesn't
// see what the point itself is in.
std::optional<Vec2> GroundBelow(Vec2 point, float depth, LayerMask layers);

// The same with a collider's own shape, where it is or somewhere else; the colliders of its own body are left out. It
// needn't be in the world: a template's will do.
Colliders Overlap(const Collider& collider, QueryFilter filter, Colliders buffer);
Colliders Overlap(const Collider& collider, Pose pose, QueryFilter filter, Colliders buffer);
std::span<Hit> Cast(const Collider& collider, Vec2 direction, float distance, QueryFilter filter,
                    std::span<Hit> buffer);  // nearest first

Separation Separate(const Collider& a, const Collider& b);
Separation Separate(const Collider& a, Pose poseA, const Collider& b, Pose poseB);

void IgnoreContacts(const Collider& a, const Collider& b, bool ignore);

// For the main loop. Hooks have run before; contacts and triggers are delivered before it returns.
void Step();
void Smooth(float t);  // how far between the last two steps this frame is drawn: 0..1

// What is solid in an area after the last step, for many quick questions: where do all these crumbs come to lie?
class SolidGround {
 public:
  SolidGround(Box area, LayerMask layers);
  bool Covers(Vec2 place) const;

 private:
  std::array<const b2Fixture*, 32> shapes;
  size_t count = 0;
};

}  // namespace Physics
}  // namespace Engine
