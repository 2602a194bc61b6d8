/*
 * Makes, remakes and breaks the Box2D joints behind the Joint components. Enabling or refreshing a
 * component only marks it; Follow later cuts the old library joint and lets the component's Make
 * create a new one from two bodies and their anchors. BreakJoints destroys joints whose reaction
 * force exceeds their limit and then tells their objects.
 */
#include <tuple>

#include "engine/data/describe.h"
#include "engine/geometry.h"
#include "engine/log.h"
#include "engine/physics/physics-world.h"
#include "engine/time.h"

namespace Engine {

REGISTER(Joint)
REGISTER(HingeJoint)
REGISTER(FixedJoint)
REGISTER(SpringJoint)

// A changed joint is made anew: that is smooth, while one whose anchors are written in place swings.
void PhysicsWorld::Follow(Joint& joint) {
  if (!joint.outdated || !joint.Alive()) return;
  // Cleared before anything can fail, so that a joint that can't be made logs its error once and
  // not again until the next Refresh.
  joint.outdated = false;
  Cut(joint);
  const Ref<Body> own = joint.object->GetInParents<Body>();
  const Vec2 anchor = joint.object->World().Point(joint.anchor);
  if (!own) return Log::Error("\"{}\" has a joint but no body", joint.object->name);

  Placement otherPlace;  // the world's own
  b2Body* other;
  if (joint.connected) {
    otherPlace = joint.connected->object->World();
    other = &Made(*joint.connected);
  } else {
    other = joint.ground = &Add({});
  }
  // Lets both ends meet at one point: an anchor at (5, 2) in the world and an unturned, unscaled
  // other at (3, 2) give (2, 0). Each remake takes it anew.
  if (joint.autoAnchor) joint.connectedAnchor = otherPlace.InversePoint(anchor);
  const Vec2 otherAnchor = otherPlace.Point(joint.connectedAnchor);
  if (!IsFinite(anchor) || !IsFinite(otherAnchor) || other == own->body)
    return Log::Error("\"{}\" can't be joined like that", joint.object->name);

  b2Body& body = Made(*own);
  // Taken once after enabling, so that a remake while the joint is bent keeps its angle of rest.
  if (!joint.angle) joint.angle = body.GetAngle() - other->GetAngle();
  joint.joint = joint.Make({&joint, other, &body, other->GetLocalPoint(ToBox2d(otherAnchor)),
                            body.GetLocalPoint(ToBox2d(anchor)), *joint.angle});
  // Box2D doesn't wake bodies for a new joint.
  body.SetAwake(true);
  other->SetAwake(true);
}

void PhysicsWorld::Cut(Joint& joint) {
  // The joint goes first, since destroying the ground would destroy it too. Both pointers become
  // null, so a second Cut does nothing.
  if (joint.joint) World().DestroyJoint(std::exchange(joint.joint, nullptr));
  if (joint.ground) World().DestroyBody(std::exchange(joint.ground, nullptr));
}

void PhysicsWorld::BreakJoints() {
  // Collected first, because OnDisabled erases from the list of joints. A hook may also destroy a
  // later one, hence the check below.
  static std::vector<Joint*> broken;
  broken.clear();
  for (Joint* joint : joints)
    if (joint->joint && joint->ReactionForce() > joint->breakForce) broken.push_back(joint);
  for (Joint* joint : broken) {
    if (!joint->Alive()) continue;
    Destroy(*joint);
    Send(*joint->object, &Component::OnJointBreak, *joint);
  }
}

// --- the component

void Joint::OnEnabled() {
  PhysicsWorld::joints.push_back(this);
  object->Watch();
  angle.reset();
  Refresh();
}

void Joint::OnDisabled() {
  std::erase(PhysicsWorld::joints, this);
  PhysicsWorld::Cut(*this);
}

void Joint::Refresh() { outdated = PhysicsWorld::outdated = true; }

// The library wants the inverse of the step: an impulse of 0.2 in 0.02 seconds is a force of 10.
float Joint::ReactionForce() const { return joint ? joint->GetReactionForce(1 / Time::FixedDelta).Length() : 0; }

// --- the kinds of joints

template <class Definition>
Definition JointEnds::Define() const {
  Definition definition;
  definition.bodyA = a;
  definition.bodyB = b;
  definition.localAnchorA = anchorA;
  definition.localAnchorB = anchorB;
  definition.collideConnected = joint->collideConnected;
  definition.userData.pointer = reinterpret_cast<uintptr_t>(joint);
  return definition;
}

b2Joint* HingeJoint::Make(const JointEnds& ends) {
  auto definition = ends.Define<b2RevoluteJointDef>();
  definition.referenceAngle = ends.angle;
  definition.enableLimit = limited;
  // The lower limit must come first: 90 and -45 degrees become -45 and 90, in radians.
  std::tie(definition.lowerAngle, definition.upperAngle) = std::minmax(minAngle * ToRadians, maxAngle * ToRadians);
  return PhysicsWorld::World().CreateJoint(&definition);
}

b2Joint* FixedJoint::Make(const JointEnds& ends) {
  auto definition = ends.Define<b2WeldJointDef>();
  definition.referenceAngle = ends.angle;
  // Without a frequency the stiffness stays 0, which makes a rigid weld.
  if (frequency > 0) b2AngularStiffness(definition.stiffness, definition.damping, frequency, damping, ends.a, ends.b);
  return PhysicsWorld::World().CreateJoint(&definition);
}

b2Joint* SpringJoint::Make(const JointEnds& ends) {
  auto definition = ends.Define<b2DistanceJointDef>();
  definition.length = distance;
  definition.maxLength = 1e6f;  // an endless one between two bodies that nothing pushes gives places that are none
  // Without a frequency the least and greatest lengths are equal, which makes a rigid rod.
  if (frequency > 0)
    b2LinearStiffness(definition.stiffness, definition.damping, frequency, damping, ends.a, ends.b);
  else
    definition.minLength = definition.maxLength = distance;
  return PhysicsWorld::World().CreateJoint(&definition);
}

}  // namespace Engine
