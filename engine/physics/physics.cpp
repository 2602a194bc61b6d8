/*
 * Keeps gravity and the one simulated world, brings that world in line with the scene, and runs
 * the step. Settle compares the scene's change and move counters with those it last stored, and
 * returns early when neither they nor its flags call for work. Step settles first, lets the
 * library move the bodies, carries the objects after them, and only then breaks joints and reports
 * contacts.
 */
#include "engine/geometry.h"
#include "engine/physics/physics-world.h"
#include "engine/time.h"

namespace Engine {

REGISTER(PhysicsMaterial)

static b2Vec2 gravity(0, -9.81f);
static std::unique_ptr<b2World> world;

Vec2 Physics::Gravity() { return FromBox2d(gravity); }
void Physics::SetGravity(Vec2 newGravity) {
  if (!IsFinite(newGravity)) throw std::invalid_argument("Gravity can't be infinite.");
  gravity = ToBox2d(newGravity);
  PhysicsWorld::World().SetGravity(gravity);
  PhysicsWorld::slowestImpact = PhysicsWorld::ImpactUnder(newGravity);
}

b2World& PhysicsWorld::World() {
  if (!world) {
    world = std::make_unique<b2World>(gravity);
    Listen(*world);
  }
  return *world;
}

b2Body& PhysicsWorld::Add(const b2BodyDef& definition) {
  // An empty world is made anew: so a room plays the same, to the last bit, after any other.
  if (World().GetBodyCount() == 0) world.reset();
  // After a reset, World() makes the new world here, with the current gravity and its listener.
  return *World().CreateBody(&definition);
}

// --- following the scene

static uint32_t changes = 0, moves = 0;  // of the scene, as the world last followed it

void PhysicsWorld::Settle() {
  if (std::exchange(ungrouped, false) || changes != Scenes::Changes())
    Regroup();
  else if (moves == Scenes::Moves() && !outdated)
    return;
  outdated = false;
  hasMoved = true;
  for (Body* body : bodies) Follow(*body);
  for (Collider* collider : colliders) Follow(*collider);
  // Weighed after the colliders have followed, so that shapes built anew in this pass are already
  // there.
  for (Body* body : bodies)
    if (body->massOutdated) Weigh(*body);
  for (Joint* joint : joints) Follow(*joint);
  changes = Scenes::Changes();
  moves = Scenes::Moves();
}

// After the hierarchy changed: who is gone, and what belongs to whom.
void PhysicsWorld::Regroup() {
  for (Body* body : bodies)
    if (!body->Alive()) Enable(*body->body, false);

  for (Collider* collider : colliders) {
    SceneObject& object = *collider->object;
    // A living body on the collider's own object is the nearest there can be, which saves the
    // search upwards.
    const bool atHome = collider->body && collider->body->object == &object && collider->body->Alive();
    Body* body = atHome ? collider->body : collider->GetBody().TryGet();
    if (!collider->Alive() || body != collider->body) Detach(*collider);
    collider->body = body;
    if (body) Made(*body);  // one that was never switched on has none yet
    const int layer = object.Layer() & 31;
    if (layer != collider->layer) {
      collider->layer = layer;
      Refilter(*collider);
    }
    collider->meets = Layers::MetBy(layer) & ~collider->passes;
    collider->hooks = Scenes::HooksOf(object) | (body && body->object != &object ? Scenes::HooksOf(*body->object) : 0);
    // Cleared for all colliders first and set again from the lists below, so that no pointer to a
    // switched-off effector stays behind.
    collider->conveyor = nullptr;
    collider->platform = nullptr;
  }
  for (SurfaceEffector* conveyor : conveyors)
    for (Ref<Collider> collider : conveyor->object->GetAll<Collider>()) collider->conveyor = conveyor;
  for (OneWayPlatform* platform : platforms)
    for (Ref<Collider> collider : platform->object->GetAll<Collider>()) collider->platform = platform;

  for (Joint* joint : joints) {
    // An id that leads nowhere means the other body is gone; no id at all means the joint holds to
    // the world.
    const bool lost = joint->connected.GetId() != Id{} && !joint->connected;
    if (lost) Destroy(*joint);
    if (!joint->Alive()) Cut(*joint);
  }
}

// --- the step

void Physics::Step() { PhysicsWorld::Step(); }

void PhysicsWorld::Step() {
  Settle();
  for (Body* body : bodies) body->incoming = FromBox2d(body->body->GetLinearVelocity());
  World().Step(Time::FixedDelta, 8, 3);
  CarryObjects();
  // Carrying the objects counts as moves of the scene, which the next Settle mustn't follow. Taken
  // before the hooks run, so that what they move still counts.
  moves = Scenes::Moves();
  BreakJoints();
  Report();
}

}  // namespace Engine
