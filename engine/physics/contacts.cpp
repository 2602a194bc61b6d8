/*
 * Finds out which colliders touch or overlap around a Box2D step and tells the components that ask
 * for it. During the step the library calls one shared Contacts object, which filters pairs, sets
 * friction and bounce and notes meetings as they begin. Report has to follow the step: it brings
 * the sorted lists of pairs up to date, compares them with the previous ones and turns the
 * differences into News for the hooks. The list of overlaps is kept after that, for AreaEffector
 * pushes what it holds. Surface effectors and platforms only enter themselves in lists of
 * PhysicsWorld.
 */
#include <tuple>

#include "engine/lists.h"
#include "engine/physics/physics-world.h"

namespace Engine {

REGISTER(AreaEffector)
REGISTER(SurfaceEffector)
REGISTER(OneWayPlatform)

// Which colliders touch: found during a step, told after it, so that hooks may do what they like.
class Contacts final : public b2ContactFilter, public b2ContactListener {
 public:
  // Has to stay sorted, for Allowed searches it by halving. IgnoreContacts inserts at the right
  // place, and erasing keeps the order.
  static inline std::vector<uint64_t> ignored;  // pairs that are to pass each other, in order

  static uint64_t KeyOf(const Collider& a, const Collider& b) {
    const auto [first, second] = std::minmax(a.InstanceId(), b.InstanceId());
    return uint64_t(first) << 32 | uint32_t(second);
  }

  // Both must accept the other's layer; one side alone isn't enough. FindOverlaps asks this as
  // well as the library's filter, so ignored pairs are missing from triggers too.
  static bool Allowed(const Collider& a, const Collider& b) {
    if (!a.meets.Has(b.layer) || !b.meets.Has(a.layer)) return false;
    return ignored.empty() || !std::ranges::binary_search(ignored, KeyOf(a, b));
  }

  // Takes the collider's pairs out of the lists that the next Report compares with, so that no end
  // is told for them. What remains keeps its order, on which Compare depends.
  void Forget(uint32_t collider) {
    // A key holds one id in its upper 32 bits and the other in its lower ones, so both halves are
    // looked at.
    const auto isOf = [=](uint64_t key) { return key >> 32 == collider || uint32_t(key) == collider; };
    std::erase_if(ignored, isOf);
    for (std::vector<Touch>* touches : {&contacts, &overlaps})
      std::erase_if(*touches, [&](const Touch& touch) { return isOf(touch.key); });
  }

  // Calls back with each trigger's own collider and the one inside it.
  template <class Visit>
  void VisitInside(const SceneObject& trigger, const Visit& visit) const {
    for (const Touch& touch : overlaps) {
      // The list dates from the last gathering, and either of the two may have been destroyed
      // since.
      if (!touch.a->Alive() || !touch.b->Alive()) continue;
      // Both sides are tried, because the ids decide which of the two is a, not which one is the
      // trigger.
      if (touch.a->object == &trigger) visit(*touch.b);
      if (touch.b->object == &trigger) visit(*touch.a);
    }
  }

  // --- what the library asks and tells during the step

  bool ShouldCollide(b2Fixture* fixtureA, b2Fixture* fixtureB) override {
    const Collider &a = PhysicsWorld::Owner(*fixtureA), &b = PhysicsWorld::Owner(*fixtureB);
    // Triggers get no contact from the library; GatherOverlaps looks for what is in them.
    if (a.trigger || b.trigger || !Allowed(a, b)) return false;
    // What sleeps is woken by what moves there, but not by what is put there.
    b2Body &bodyA = *fixtureA->GetBody(), &bodyB = *fixtureB->GetBody();
    if (!IsMoving(bodyA) && !IsMoving(bodyB)) {
      bodyA.SetAwake(true);
      bodyB.SetAwake(true);
    }
    return true;
  }

  // The manifold is read now, while it still shows how the two met. Whether a platform lets the
  // pair through is decided here once and holds until EndContact, so that a body coming up from
  // below isn't caught halfway when the normal turns.
  void BeginContact(b2Contact* contact) override {
    changed = true;
    const Meeting meeting = MeetingOf(*contact);
    // The normal points towards a, so the way out of a is its opposite, and the way out of b is
    // the normal itself.
    if (LetsThrough(*meeting.a, -meeting.normal) || LetsThrough(*meeting.b, meeting.normal))
      passing.push_back(contact);
    else
      begun.push_back(meeting);
  }

  // The library may free the contact after this call, so its pointer must leave the list now. The
  // call can also come between steps, when a body is destroyed; the flag then makes the next
  // Report gather anew before it reads a contact.
  void EndContact(b2Contact* contact) override {
    changed = true;
    std::erase(passing, contact);
  }

  // The library keeps what is set on a contact, so everything is written again at each call, and a
  // changed material or conveyor takes effect in the next step. Conveyors add up: speeds of 2 and
  // 3 give 5.
  void PreSolve(b2Contact* contact, const b2Manifold*) override {
    const Collider& a = PhysicsWorld::Owner(*contact->GetFixtureA());
    const Collider& b = PhysicsWorld::Owner(*contact->GetFixtureB());
    const PhysicsMaterial &one = MaterialOf(a), &other = MaterialOf(b);
    // If the two materials name different rules, the one with the higher value in Combine wins,
    // whichever collider is a.
    contact->SetFriction(Combined(std::max(one.frictionCombine, other.frictionCombine), one.friction, other.friction));
    contact->SetRestitution(
        Combined(std::max(one.bounceCombine, other.bounceCombine), one.bounciness, other.bounciness));
    contact->SetRestitutionThreshold(PhysicsWorld::slowestImpact);
    contact->SetTangentSpeed((a.conveyor ? a.conveyor->speed : 0) + (b.conveyor ? b.conveyor->speed : 0));
    // Box2D enables a contact again before each of these calls, so one that passes must be
    // disabled every time. GatherContacts skips disabled ones, so no contact hook hears of them.
    if (IsIn(contact, passing)) contact->SetEnabled(false);
  }

  // --- after the step

  void Report() {
    news.clear();
    // Find searches this list by halving. A pair may be in it more than once, if several of its
    // shapes have met.
    std::ranges::sort(begun, [](const Meeting& a, const Meeting& b) { return a.key < b.key; });
    // If no contact has begun or ended, the old list still holds. Between things that stand, the
    // library reports neither, so a body that wants all contacts forces a new search each time.
    if (changed || AnyReportsAll()) {
      before.swap(contacts);
      GatherContacts();
      Compare(before, contacts, HookContactBegin, HookContactStay, HookContactEnd);
    } else {
      // With the same list on both sides every pair is known, so nothing but stays can come out.
      Compare(contacts, contacts, HookContactBegin, HookContactStay, HookContactEnd);
    }
    begun.clear();

    // Cleared before the hooks run, so that a move they cause can set it again for the next
    // Report.
    if (std::exchange(PhysicsWorld::hasMoved, false)) {
      before.swap(overlaps);
      GatherOverlaps();
      Compare(before, overlaps, HookTriggerEnter, Hook(0), HookTriggerExit);
    }

    // The lists are finished by now, so a hook that leads to Forget doesn't disturb a loop over
    // them. The colliders named in the news must stay readable until the end, for Tell still asks
    // whether they are alive.
    for (const News& told : news) {
      Tell(told, true);
      Tell(told, false);
    }
  }

 private:
  // Two colliders that touch, the one that was made first in front.
  struct Touch {
    uint64_t key;  // tells the pair, and gives the order in which things are told
    Collider *a, *b;
    b2Contact* contact;  // none between things that the library doesn't bring together

    // Of two with the same key, the one with a library contact comes first, and Sort keeps the
    // first. From 5 without, 5 with and 8 with a contact, the last two remain.
    bool operator<(const Touch& other) const { return key != other.key ? key < other.key : contact && !other.contact; }
  };

  // Where two colliders met.
  struct Meeting {
    uint64_t key;
    Collider *a, *b;  // in order
    Vec2 normal;      // towards the first
    std::array<Vec2, 2> points;
    int pointCount;
  };

  using Shape = PhysicsWorld::Shape;

  struct News {
    Hook hook;
    Collider *a, *b;
    Body *bodyA, *bodyB;  // none for scenery
    Vec2 velocity;        // the second's minus the first's, from before the solver
    Meeting meeting;
  };

  std::vector<Touch> contacts, overlaps;  // as of the last step, in order
  // The previous list while Compare runs. Its contacts may be gone already, so only keys and
  // colliders may be read from it.
  std::vector<Touch> before;
  std::vector<Meeting> begun;       // in this step
  std::vector<b2Contact*> passing;  // through a platform from its open side
  b2AABB aroundBodies;              // all of them, after this step
  std::vector<News> news;
  bool changed = false;

  template <class Item>
  static const Item* Find(const std::vector<Item>& items, uint64_t key) {
    const auto earlier = [](const Item& item, uint64_t key) { return item.key < key; };
    const auto found = std::lower_bound(items.begin(), items.end(), key, earlier);
    return found != items.end() && found->key == key ? &*found : nullptr;
  }

  // --- surfaces

  static inline const PhysicsMaterial plain;
  // The collider's own material goes before its body's; the default one serves when neither has
  // any.
  static const PhysicsMaterial& MaterialOf(const Collider& collider) {
    if (collider.material) return *collider.material;
    return collider.body && collider.body->material ? *collider.body->material : plain;
  }

  // For 0.2 and 0.6, the average is 0.4, the minimum 0.2, the product 0.12 and the maximum 0.6.
  static float Combined(Combine rule, float a, float b) {
    switch (rule) {
      case Combine::Average:
        return (a + b) / 2;
      case Combine::Minimum:
        return std::min(a, b);
      case Combine::Multiply:
        return a * b;
      case Combine::Maximum:
        return std::max(a, b);
    }
    return a;
  }

  // Solid only if the way out lies within half the arc of the object's up. For an arc of 180
  // degrees the limit is cos 90 + 0.001 = 0.001: something on top gives 1 and is held, something
  // below gives -1 and passes. At the side it is 0, which passes thanks to the small margin.
  static bool LetsThrough(const Collider& collider, Vec2 outwards) {
    if (!collider.platform) return false;
    return glm::dot(outwards, collider.object->Up()) < std::cos(collider.platform->arc / 2 * ToRadians) + 1e-3f;
  }

  // --- gathering

  static Touch MakeTouch(Collider& a, Collider& b, b2Contact* contact) {
    const bool inOrder = a.InstanceId() < b.InstanceId();
    return {KeyOf(a, b), inOrder ? &a : &b, inOrder ? &b : &a, contact};
  }

  // Box2D's normal runs from fixture A to fixture B. If A's collider has the lower id, it comes
  // first and the normal is turned round; otherwise B comes first and the normal points there
  // already. Only as many points as the count says are filled in.
  static Meeting MeetingOf(const b2Contact& contact) {
    Collider& a = PhysicsWorld::Owner(*contact.GetFixtureA());
    Collider& b = PhysicsWorld::Owner(*contact.GetFixtureB());
    b2WorldManifold manifold;
    contact.GetWorldManifold(&manifold);
    const Vec2 normal = FromBox2d(manifold.normal);  // from a to b
    const std::array points{FromBox2d(manifold.points[0]), FromBox2d(manifold.points[1])};
    const int count = contact.GetManifold()->pointCount;
    if (a.InstanceId() < b.InstanceId()) return {KeyOf(a, b), &a, &b, -normal, points, count};
    return {KeyOf(a, b), &b, &a, normal, points, count};
  }

  // The same for two that the library doesn't bring together.
  static Meeting MeetingOf(Collider& a, Collider& b) {
    const Separation separation = Physics::Separate(a, b);
    const Vec2 middle = (separation.pointA + separation.pointB) * 0.5f;
    // Puts a first without looking at the ids, so the caller must pass the two in order, as
    // AddNews does with a Touch.
    return {KeyOf(a, b), &a, &b, -separation.normal, {middle, middle}, separation.valid ? 1 : 0};
  }

  // In order, each pair once.
  static void Sort(std::vector<Touch>& touches) {
    if (!std::is_sorted(touches.begin(), touches.end())) std::sort(touches.begin(), touches.end());
    const auto samePair = [](const Touch& a, const Touch& b) { return a.key == b.key; };
    touches.erase(std::unique(touches.begin(), touches.end(), samePair), touches.end());
  }

  void GatherContacts() {
    contacts.clear();
    for (b2Contact* contact = PhysicsWorld::World().GetContactList(); contact; contact = contact->GetNext())
      if (contact->IsTouching() && contact->IsEnabled())
        contacts.push_back(MakeTouch(PhysicsWorld::Owner(*contact->GetFixtureA()),
                                     PhysicsWorld::Owner(*contact->GetFixtureB()), contact));
    // A fast one may be gone again already.
    for (const Meeting& meeting : begun) contacts.push_back({meeting.key, meeting.a, meeting.b, nullptr});

    // Box2D makes no contacts between bodies of which neither is dynamic, so such pairs are
    // searched for here. Pairs with a dynamic one are left to its own list.
    const auto stands = [](const Collider& collider) {
      return !collider.trigger && (!collider.body || collider.body->type != BodyType::Dynamic);
    };
    for (Collider* collider : PhysicsWorld::colliders)
      if (collider->body && collider->body->reportsAllContacts && stands(*collider))
        FindOverlaps(*collider, contacts, stands);

    Sort(contacts);
    // No EndContact will come for these, so the next Report has to gather again to notice their
    // end. A hit that came and went within one step thus begins now and ends in the next.
    changed = std::ranges::any_of(contacts, [](const Touch& touch) { return !touch.contact; });
  }

  void GatherOverlaps() {
    overlaps.clear();
    // Starts inside out, so that the first box combined with it is taken over as it is.
    aroundBodies = {{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
    for (const Shape& shape : PhysicsWorld::AllShapes().ofBodies) aroundBodies.Combine(*shape.box);
    for (Collider* trigger : PhysicsWorld::colliders)
      if (trigger->trigger)
        FindOverlaps(*trigger, overlaps, [&](const Collider& other) {
          return !other.trigger || trigger->InstanceId() < other.InstanceId();  // two triggers find each other once
        });
    Sort(overlaps);
  }

  static bool AnyReportsAll() {
    const auto& bodies = PhysicsWorld::bodies;
    return std::ranges::any_of(bodies, [](const Body* body) { return body->reportsAllContacts; });
  }

  // Everything acceptable that a collider overlaps now. The library itself takes no notice of what stands still, sleeps
  // or is moved by its object, nor of two triggers.
  template <class Accept>
  void FindOverlaps(Collider& own, std::vector<Touch>& touches, const Accept& accept) {
    if (own.fixtures.empty() || !PhysicsWorld::Home(own).IsEnabled()) return;
    // A new number makes all earlier marks in found stale at once, with nothing to reset.
    ++PhysicsWorld::search;
    for (const b2Fixture* fixture : own.fixtures)
      for (int child = 0; child < fixture->GetShape()->GetChildCount(); ++child) {
        const Shape shape{&fixture->GetAABB(child), &own, fixture, child};
        const bool isBox = IsUprightBox(*fixture);
        VisitNear(own, *shape.box, [&](const Shape& found) {
          Collider& other = *found.collider;
          // Several shapes of the same two colliders make one touch. Colliders of one body are
          // skipped, and so are two without any, as both pointers are null.
          if (other.found == PhysicsWorld::search || own.body == other.body) return;
          if (!accept(other) || !Allowed(own, other)) return;
          // If an upright box holds the other's bounds entirely, they must overlap, and the
          // costlier exact test can be spared.
          const bool isInside = isBox && shape.box->Contains(*found.box);  // as most things in a room's large areas
          if (!isInside && !Overlap(shape, found)) return;
          other.found = PhysicsWorld::search;
          touches.push_back(MakeTouch(own, other, nullptr));
        });
      }
  }

  // Knows just one order of corners, starting with a level edge, and no rotation at all. A box
  // that it misses merely takes the exact test.
  static bool IsUprightBox(const b2Fixture& fixture) {
    if (fixture.GetType() != b2Shape::e_polygon || fixture.GetBody()->GetAngle() != 0) return false;
    const auto& shape = static_cast<const b2PolygonShape&>(*fixture.GetShape());
    const b2Vec2* corners = shape.m_vertices;
    return shape.m_count == 4 && corners[0].y == corners[1].y && corners[1].x == corners[2].x &&
           corners[2].y == corners[3].y && corners[3].x == corners[0].x;
  }

  static bool Overlap(const Shape& a, const Shape& b) {
    return Engine::Overlap(PhysicsWorld::Proxy(*a.fixture, a.child), a.fixture->GetBody()->GetTransform(),
                           PhysicsWorld::Proxy(*b.fixture, b.child), b.fixture->GetBody()->GetTransform());
  }

  // Scenery doesn't meet scenery.
  template <class Visit>
  void VisitNear(const Collider& own, const b2AABB& box, const Visit& visit) const {
    if (own.body) return PhysicsWorld::VisitShapes(box, visit);
    // These bounds are filled by GatherOverlaps before it searches. GatherContacts doesn't need
    // them, as it searches only for colliders with a body.
    if (!PhysicsWorld::Meet(aroundBodies, box)) return;
    for (const Shape& shape : PhysicsWorld::AllShapes().ofBodies)
      if (PhysicsWorld::Meet(*shape.box, box)) visit(shape);
  }

  // --- telling

  // What is new since the last step. Rebuilt shapes, or others of the same two colliders, change nothing.
  void Compare(const std::vector<Touch>& before, const std::vector<Touch>& now, Hook begin, Hook stay, Hook end) {
    // Walks both lists side by side, so both must be sorted with each key once. With 3, 5, 9
    // before and 5, 7 now, 3 ends, 5 stays, 7 begins and 9 ends.
    auto old = before.begin();
    for (const Touch& touch : now) {
      for (; old != before.end() && old->key < touch.key; ++old) AddNews(end, *old);
      const bool known = old != before.end() && old->key == touch.key;
      if (known) ++old;
      if (!known || stay) AddNews(known ? stay : begin, touch);
    }
    for (; old != before.end(); ++old) AddNews(end, *old);
  }

  void AddNews(Hook hook, const Touch& touch) {
    Collider &a = *touch.a, &b = *touch.b;
    // One interested side is enough here; Tell asks each side again. Sleeping pairs get no stay,
    // but pairs without a library contact are never taken for asleep.
    if (!((a.hooks | b.hooks) & hook) || (hook == HookContactStay && IsAsleep(touch))) return;
    if (!a.Alive() || !b.Alive()) return;
    const auto bodyOf = [](const Collider& collider) {
      return collider.body || collider.ground ? collider.body
                                              : collider.GetBody().TryGet();  // it may have been taken out
    };
    News& told = news.emplace_back(News{hook, &a, &b, bodyOf(a), bodyOf(b), Vec2(0), {}});
    // With 3 for the first and -1 for the second along an axis, this gives -4. Tell turns the sign
    // for the second, so that each hears how the other moves relative to itself.
    if (told.bodyA) told.velocity -= told.bodyA->incoming;
    if (told.bodyB) told.velocity += told.bodyB->incoming;
    // A begin prefers the meeting noted during the step, as the solver may have parted the two
    // since. An end gets an empty one, with no points.
    const Meeting* meeting = hook == HookContactBegin ? Find(begun, touch.key) : nullptr;
    if (meeting)
      told.meeting = *meeting;
    else if (hook == HookContactBegin || hook == HookContactStay)
      told.meeting = touch.contact ? MeetingOf(*touch.contact) : MeetingOf(a, b);
  }

  static bool IsMoving(const b2Body& body) { return body.GetType() != b2_staticBody && body.IsAwake(); }
  static bool IsAsleep(const Touch& touch) {
    return touch.contact && !IsMoving(*touch.contact->GetFixtureA()->GetBody()) &&
           !IsMoving(*touch.contact->GetFixtureB()->GetBody());
  }

  // Tells one of the two: the components on its collider's object, then those on its body's. It hears of the other also
  // when an earlier hook has destroyed that one: or who hits harder would depend on who is told first.
  static void Tell(const News& told, bool first) {
    Collider &own = first ? *told.a : *told.b, &other = first ? *told.b : *told.a;
    const Body* ownBody = first ? told.bodyA : told.bodyB;
    Body* otherBody = first ? told.bodyB : told.bodyA;
    if (!(own.hooks & told.hook)) return;
    const float side = first ? 1 : -1;
    const auto send = [&](SceneObject& object) {
      // Asked before each object, because a hook on the first may have destroyed the collider.
      if (!own.Alive()) return;
      if (told.hook == HookTriggerEnter) return Send(object, &Component::OnTriggerEnter, other);
      if (told.hook == HookTriggerExit) return Send(object, &Component::OnTriggerExit, other);
      const Contact contact{&own,
                            &other,
                            otherBody,
                            otherBody ? otherBody->object : other.object,
                            told.velocity * side,
                            told.meeting.normal * side,
                            told.meeting.points,
                            told.meeting.pointCount};
      if (told.hook == HookContactBegin) return Send(object, &Component::OnContactBegin, contact);
      if (told.hook == HookContactStay) return Send(object, &Component::OnContactStay, contact);
      Send(object, &Component::OnContactEnd, contact);
    };
    SceneObject& object = *own.object;
    send(object);
    // When the body sits on the collider's own object, that one has been told already.
    if (ownBody && ownBody->object != &object) send(*ownBody->object);
  }
};

static Contacts& TheContacts() {
  static Contacts contacts;
  return contacts;
}

// The world keeps bare pointers to the object, which is static and so outlives the step.
void PhysicsWorld::Listen(b2World& world) {
  world.SetContactFilter(&TheContacts());
  world.SetContactListener(&TheContacts());
}

void PhysicsWorld::Report() { TheContacts().Report(); }

void Physics::IgnoreContacts(const Collider& a, const Collider& b, bool ignore) {
  const uint64_t key = Contacts::KeyOf(a, b);
  const auto place = std::lower_bound(Contacts::ignored.begin(), Contacts::ignored.end(), key);
  const bool known = place != Contacts::ignored.end() && *place == key;
  // Leaves early if nothing would change, which also keeps a key from being entered twice.
  if (known == ignore) return;
  if (ignore)
    Contacts::ignored.insert(place, key);
  else
    Contacts::ignored.erase(place);
  // The library asks its filter only about new or flagged pairs, so a pair that is already near
  // has to be looked at again.
  PhysicsWorld::Refilter(a);
}

void PhysicsWorld::Forget(const Collider& collider) { TheContacts().Forget(uint32_t(collider.InstanceId())); }

// --- effectors

Vec2 AreaEffector::ForceVector() const { return Rotated({force, 0}, globalAngle ? angle : angle + object->Rotation()); }

void AreaEffector::FixedUpdate() {
  static std::vector<Ref<Body>> pushed;  // once each, however many colliders it has
  // The list is shared by all effectors, so each must start with an empty one.
  pushed.clear();
  TheContacts().VisitInside(*object, [&](const Collider& other) {
    const Ref<Body> body = other.GetBody();
    // The layer is that of the collider's object, so a body is pushed as soon as one of its
    // colliders inside fits.
    if (!body || !layers.Has(other.object->Layer()) || IsIn(body, pushed)) return;
    pushed.push_back(body);
    // With a force of 10, an angle of 30 and the object turned by 60, the push points to 90, or to
    // 30 if globalAngle is set.
    body->Push(ForceVector());
  });
}

void SurfaceEffector::OnEnabled() { PhysicsWorld::conveyors.push_back(this); }
void SurfaceEffector::OnDisabled() { std::erase(PhysicsWorld::conveyors, this); }
void OneWayPlatform::OnEnabled() { PhysicsWorld::platforms.push_back(this); }
void OneWayPlatform::OnDisabled() { std::erase(PhysicsWorld::platforms, this); }

}  // namespace Engine
