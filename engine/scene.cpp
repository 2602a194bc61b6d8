/*
 * Keeps the tree of scene objects, runs the hooks of their components and searches among them.
 * Most public functions check their input and hand over to Stage, which holds the shared lists of
 * what runs, waits to start or is doomed. Attaching or switching on an object leads through
 * RefreshActive to OnCreated and OnEnabled, and the next Run calls OnStart before any update.
 * Destroying only marks and queues; RemoveDestroyed frees the memory at the end of the frame, so
 * hooks can destroy what is just being walked over. World places are worked out on demand and
 * dropped by Moved.
 */
#include "engine/scene.h"

#include <fmt/format.h>

#include <cmath>
#include <cstring>
#include <stdexcept>
#include <unordered_map>

#include "engine/assets.h"
#include "engine/describe.h"
#include "engine/log.h"

namespace Engine {

REGISTER(Component)

// What the scene has found out about a class of components.
struct ComponentClass {
  const Type& type;
  int number;

  // How to copy one: the fields of its records, neighbours that are plain bytes taken together.
  struct Step {
    uint32_t offset, size;
    const Type* type;  // nullptr: plain bytes
  };
  std::vector<Step> steps;

  ComponentClass(const Type& type, int number) : type(type), number(number) {
    for (const Field& field : type.Fields()) Plan(*field.type, field.offset);
  }

  // Made once for each type and kept until the program ends, so the kind pointer in a component
  // stays good.
  static ComponentClass& Of(const Type& type) {
    static std::unordered_map<const Type*, std::unique_ptr<ComponentClass>> classes;
    auto& found = classes[&type];
    if (!found) {
      if (type.IsAbstract()) throw std::logic_error(fmt::format("{} can't be added: it is abstract", type.name));
      // The map entry exists before the size is taken, so numbers start at 1. They are unique, and
      // Wanted uses them as indices.
      found = std::make_unique<ComponentClass>(type, int(classes.size()));
    }
    return *found;
  }

 private:
  void Plan(const Type& field, uint32_t offset) {
    switch (field.kind) {
      case Kind::Record:
        for (const Field& inner : field.Fields()) Plan(*inner.type, offset + inner.offset);
        break;
      case Kind::Bool:
      case Kind::Whole:
      case Kind::Float:
      case Kind::Double:
      case Kind::Enum:
        // Joins a field to the step before it only if it begins exactly where that one ends. A
        // float at 8 and a bool at 12 become one step of 5 bytes at 8; a whole number at 16 starts
        // a new one, because 13 is not 16.
        if (!steps.empty() && !steps.back().type && steps.back().offset + steps.back().size == offset)
          steps.back().size += field.size;
        else
          steps.push_back({offset, field.size, nullptr});
        break;
      default:
        steps.push_back({offset, field.size, &field});
    }
  }
};

// Everything that lives, and what happens to it. The whole scene hangs below one hidden object, all templates below
// another, which is never active: so nothing of theirs ever runs.
class Stage {
 public:
  static SceneObject& Scene() {
    static SceneObject& scene = MakeRoot("Scene", true);
    return scene;
  }
  static SceneObject& Templates() {
    static SceneObject& templates = MakeRoot("Templates", false);
    return templates;
  }
  static SceneObject& Create(std::string_view name, SceneObject& parent) {
    SceneObject& object = *new SceneObject;
    object.name = name;
    Attach(object, parent);
    return object;
  }

  // --- family
  static void Attach(SceneObject& object, SceneObject& parent) {
    ++changes;
    object.parent = &parent;
    // The object must be in the tree before RefreshActive runs, since hooks called from there may
    // look at its family. Below a parent that is already destroyed it is doomed as well; nothing
    // else would ever free it.
    parent.children.Insert(parent.children.items.size(), &object);
    object.Moved();
    if (!parent.Alive()) return Doom(object);
    RefreshActive(object);
  }

  // Leaves object.parent as it is. KeepPlace still needs the old parent to tell where the object
  // stands, and so do the last hooks of a destroyed object.
  static void Detach(SceneObject& object) {
    ++changes;
    object.parent->children.Remove(&object);
  }

  // Gives it the local place that puts it there once it hangs below the parent.
  static void PutAt(SceneObject& object, SceneObject& parent, Vec3 position, float rotation) {
    // The parent comes first, because SetPosition and SetRotation convert through it. It doesn't
    // list the object as a child yet; that is left to Attach.
    object.parent = &parent;
    object.Moved();
    object.SetPosition(position);
    object.SetRotation(rotation);
  }

  // The same for where it stands now.
  static void KeepPlace(SceneObject& object, SceneObject& parent) {
    const Vec2 scale = object.Scale();
    PutAt(object, parent, object.Position(), object.Rotation());
    // Where the new parent has no extent, there is no scale to keep.
    const Vec2 now = object.Scale();
    // Under a parent of scale 4, an object with local scale 2 now has 8; if it had 2 before, the
    // factor 2 / 8 makes the local scale 0.5. This bypasses SetLocalScale, so the placement that
    // Scale() has just stored is out of date until the caller goes on to Attach, which calls
    // Moved.
    if (now.x != 0) object.localScale.x *= scale.x / now.x;
    if (now.y != 0) object.localScale.y *= scale.y / now.y;
  }

  // Visits components in hierarchy order until one is accepted.
  template <class Accept>
  static bool VisitOne(const SceneObject& object, const Accept& accept) {
    for (Component* component : object.components.items)
      if (accept(*component)) return true;
    return false;
  }
  template <class Accept>
  static bool Visit(const SceneObject& object, Inactive inactive, const Accept& accept) {
    if (VisitOne(object, accept)) return true;
    // Asks for the child's own switch, not for activeInTree, so a search inside a template finds
    // things too. The object where the search starts is visited whatever its switch says.
    for (SceneObject* child : object.children.items)
      if ((child->active || inactive == Inactive::Include) && Visit(*child, inactive, accept)) return true;
    return false;
  }

  static uint32_t HooksOf(const SceneObject& object) {
    uint32_t hooks = 0;
    for (Component* component : object.components.items) hooks |= component->kind->type.hooks;
    return hooks;
  }

  // Goes depth first: a grandchild below the first child is found before the second child.
  static SceneObject* FindChild(const SceneObject& object, std::string_view name) {
    for (SceneObject* child : object.children.items) {
      if (child->name == name) return child;
      if (SceneObject* found = FindChild(*child, name)) return found;
    }
    return nullptr;
  }

  // --- life cycle
  static Component& Add(SceneObject& object, ComponentClass& kind) {
    // On an inactive object nothing runs yet; RefreshActive catches up once it is switched on. A
    // component added to a destroyed object is doomed at once, so that it is freed along with the
    // others.
    Component& component = New(object, kind);
    if (!object.Alive())
      Doom(component);
    else if (object.activeInTree)
      Begin(component), Enable(component);
    return component;
  }

  // After a change to the object's own switch or to its family.
  static void RefreshActive(SceneObject& object) {
    const bool now = object.active && object.parent->activeInTree;
    if (object.activeInTree == now) return;
    // The list serves as a stack for nested calls: a hook that switches something appends behind
    // last and cuts back to its own first. The list may be moved in memory meanwhile, hence
    // indices instead of iterators.
    const size_t first = switched.size();
    Switch(object, now);
    const size_t last = switched.size();
    // A hook may switch, move or destroy any of them, so each is looked at anew.
    if (now)
      for (size_t i = first; i < last; ++i) Begin(*switched[i]);
    for (size_t i = first; i < last; ++i) RefreshEnabled(*switched[i]);
    switched.resize(first);
  }

  static void RefreshEnabled(Component& component) {
    if (component.running == component.IsActive()) return;
    if (component.running)
      Disable(component);
    else if (component.created)
      Enable(component);
  }

  static void Destroy(SceneObject& object) {
    if (!object.Alive()) return;
    if (!object.parent) throw std::logic_error("The root of all objects can't be destroyed");
    Detach(object);
    Doom(object);
  }

  static void Destroy(Component& component) {
    if (!component.Alive()) return;
    ++changes;
    component.object->components.Remove(&component);
    Doom(component);
  }

  // --- cloning
  static SceneObject& Copy(const SceneObject& original) {
    // First the whole tree is built, each original noting its copy, and only then are fields
    // copied. A reference may point to a part further on in the tree, whose copy must exist by
    // then. Forgetting the notes at the end keeps a later clone from being wired to this one.
    SceneObject& copy = CopyObjects(original);
    copy.parent = original.parent;  // tells where it stands until it is attached
    CopyFields(original);
    ForgetCopies(original);
    return copy;
  }

  // --- the frame
  static void Run(std::vector<Component*>& list, void (Component::*hook)()) {
    // OnStart may enable others, which join this list and are started in the same loop. One that
    // was switched off and on again can be listed twice; the started mark skips it the second
    // time.
    for (size_t i = 0; i < starting.size(); ++i) {
      Component& component = *starting[i];
      if (!component.running || component.started || !component.Alive()) continue;
      component.started = true;
      Call(component, &Component::OnStart);
    }
    starting.clear();
    // Those that join meanwhile take part from the next time on.
    for (size_t i = 0, count = list.size(); i < count; ++i)
      if (list[i]->running && list[i]->started && list[i]->Alive()) Call(*list[i], hook);
  }

  static void RemoveDestroyed() {
    // Three positions in one growing list, as hooks may doom more at any time. Before each
    // OnDestroyed, everything doomed so far gets its OnDisabled. Then what the components own is
    // ended, and if that or the sweep destroyed more, the outer loop goes round again from where
    // each position stands.
    size_t disabled = 0, destroyed = 0, ended = 0;
    do {
      while (destroyed < doomedComponents.size()) {
        while (disabled < doomedComponents.size()) {
          Component& component = *doomedComponents[disabled++];
          if (component.running) Disable(component);
        }
        Component& component = *doomedComponents[destroyed++];
        if (component.created) Call(component, &Component::OnDestroyed);
      }
      while (ended < doomedComponents.size()) doomedComponents[ended++]->EndOwned();
      Flows::Sweep();  // may destroy more
    } while (destroyed < doomedComponents.size());

    // Must come before the deletion: the update lists still point to the doomed components, which
    // Disable has marked as stopped.
    Tidy();
    for (Component* component : std::exchange(doomedComponents, {})) delete component;
    for (SceneObject* object : std::exchange(doomedObjects, {})) delete object;
    Members<SceneObject>::outdated.clear();
    Members<Component>::outdated.clear();
  }

  static void Keep(SceneObject& object) { object.kept = true; }

  // Another scene, asked for in this frame.
  struct Change {
    std::string address;
    const SceneObject& scene;
    Source<> done;

    void Make() const {
      // Hooks may have put new objects into the old scene, which go too.
      for (int rounds = 0; rounds < 3; ++rounds) {
        for (SceneObject* object : Scene().Children())
          if (!object->kept) Stage::Destroy(*object);
        RemoveDestroyed();
      }
      current = address;
      Clone(scene);
      done.Complete();
    }
  };

  static inline std::vector<Change> requests;
  static inline std::string current;  // the scene's address
  static inline uint32_t changes = 1, moves = 1;
  static inline std::vector<Component*> updated, lateUpdated, fixedUpdated;

 private:
  // A root has no parent to take its state from, so activeInTree is set directly. Everything below
  // derives its own from here.
  static SceneObject& MakeRoot(std::string_view name, bool active) {
    SceneObject& root = *new SceneObject;
    root.name = name;
    root.activeInTree = active;
    return root;
  }

  static Component& New(SceneObject& object, ComponentClass& kind) {
    auto& component = static_cast<Component&>(*kind.type.asObject(kind.type.New()));
    component.object = &object;
    component.kind = &kind;
    object.components.Insert(object.components.items.size(), &component);
    return component;
  }

  // Links children directly instead of through Attach, so no hook runs while the copy is half
  // made. That happens when the caller attaches the finished top object.
  static SceneObject& CopyObjects(const SceneObject& original) {
    SceneObject& copy = *new SceneObject;
    original.copy = &copy;
    copy.name = original.name;
    copy.layer = original.layer;
    copy.active = original.active;
    copy.localPosition = original.localPosition;
    copy.localAngles = original.localAngles;
    copy.localScale = original.localScale;
    copy.components.items.reserve(original.components.items.size());
    for (Component* component : original.components.items) component->copy = &New(copy, *component->kind);
    copy.children.items.reserve(original.children.items.size());
    for (SceneObject* child : original.children.items) {
      SceneObject& childCopy = CopyObjects(*child);
      childCopy.parent = &copy;
      copy.children.items.push_back(&childCopy);
    }
    return copy;
  }

  static void CopyFields(const SceneObject& original) {
    for (Component* component : original.components.items) {
      // Offsets count from the start of the complete object. The cast to void* finds it even where
      // Component is not the first base class.
      auto* from = static_cast<char*>(dynamic_cast<void*>(component));
      auto* to = static_cast<char*>(dynamic_cast<void*>(component->copy));
      for (const auto& step : component->kind->steps) {
        if (!step.type) {
          std::memcpy(to + step.offset, from + step.offset, step.size);
        } else {
          Engine::Copy(*step.type, to + step.offset, from + step.offset);
          EachReference(*step.type, to + step.offset, ReferToCopy);
        }
      }
    }
    for (SceneObject* child : original.children.items) CopyFields(*child);
  }

  // A reference to something within the copied tree is turned to its copy; one that points
  // outside, or nowhere, stays as it was copied.
  static void ReferToCopy(const Type& type, void* reference) {
    Object* target = type.target(reference);
    if (auto* object = dynamic_cast<SceneObject*>(target)) {
      if (object->copy) type.refer(reference, object->copy);
    } else if (auto* component = dynamic_cast<Component*>(target)) {
      if (component->copy) type.refer(reference, component->copy);
    }
  }

  static void ForgetCopies(const SceneObject& original) {
    original.copy = nullptr;
    for (Component* component : original.components.items) component->copy = nullptr;
    for (SceneObject* child : original.children.items) ForgetCopies(*child);
  }

  static void Switch(SceneObject& object, bool on) {
    object.activeInTree = on;
    for (Component* component : object.components.items) switched.push_back(component);
    for (SceneObject* child : object.children.items)
      if (child->active) Switch(*child, on);
  }

  // A hook that throws is logged and the others go on. Callers set created, started or running
  // beforehand, so a failed hook isn't repeated.
  static void Call(Component& component, void (Component::*hook)()) {
    try {
      (component.*hook)();
    } catch (...) {
      LogFailure(component);
    }
  }

  static void Begin(Component& component) {
    // Asks the object, not the component: one that is itself disabled still gets OnCreated, just
    // no OnEnabled.
    if (component.created || !component.object->IsActive() || !component.Alive()) return;
    component.created = true;
    Call(component, &Component::OnCreated);
  }

  static void Enable(Component& component) {
    if (component.running || !component.IsActive()) return;
    component.running = true;
    ++changes;
    const uint32_t hooks = component.kind->type.hooks;
    // One that was disabled and enabled again before Tidy ran is still in the lists. The mark
    // keeps it from being entered, and updated, twice.
    if (!component.listed) {
      if (hooks & HookUpdate) updated.push_back(&component);
      if (hooks & HookLateUpdate) lateUpdated.push_back(&component);
      if (hooks & HookFixedUpdate) fixedUpdated.push_back(&component);
      component.listed = true;
    }
    if (hooks & HookStart) {
      // Disabled before its start, it may be passed over by Run and dropped from this list, so
      // each enabling enters it again until it has started.
      if (!component.started) starting.push_back(&component);
    } else {
      component.started = true;
    }
    Call(component, &Component::OnEnabled);
  }

  static void Disable(Component& component) {
    component.running = false;
    untidy = true;
    ++changes;
    Call(component, &Component::OnDisabled);
  }

  static void Doom(Component& component) {
    component.MarkDestroyed();
    doomedComponents.push_back(&component);
  }

  // Destroy removes a thing from its owner's list before dooming it, so a later walk from further
  // up doesn't meet it again. That way nothing is queued, and deleted, twice.
  static void Doom(SceneObject& object) {
    object.MarkDestroyed();
    doomedObjects.push_back(&object);
    for (Component* component : object.components.items) Doom(*component);
    for (SceneObject* child : object.children.items) Doom(*child);
  }

  // Takes those that stopped running out of the lists.
  static void Tidy() {
    if (!std::exchange(untidy, false)) return;
    const auto stopped = [](Component* component) {
      // Clears the mark while saying yes to removal, so that Enable enters the component afresh if
      // it runs again.
      return component->running ? false : (component->listed = false, true);
    };
    for (auto* list : {&updated, &lateUpdated, &fixedUpdated}) std::erase_if(*list, stopped);
    std::erase_if(starting, [](Component* component) { return !component->running; });
  }

  static inline std::vector<Component*> switched;  // by the calls of RefreshActive that are under way
  static inline std::vector<Component*> starting;  // until the next run of any kind
  static inline std::vector<Component*> doomedComponents;
  static inline std::vector<SceneObject*> doomedObjects;
  static inline bool untidy = false;
};

// --- components

void Component::SetEnabled(bool on) {
  enabled = on;
  Stage::RefreshEnabled(*this);
}

bool Component::IsActive() const { return enabled && object->IsActive() && Alive(); }

void LogFailure(const Component& component) {
  const std::string& name = component.object->name;
  Log::Caught(fmt::format("{} of \"{}\"", SimpleNameOf(typeid(component)), name));
}

// --- place

namespace {

// How much is left of an axis of an object that is tilted out of the plane; edge-on it is exactly nothing.
float Flattened(float degrees) {
  if (degrees == 0) return 1;
  const float left = std::cos(degrees * ToRadians);
  // In floats the cosine of 90 degrees is about -0.00000004. KeepPlace tests for exactly 0 before
  // it divides, so such a remainder must not survive.
  return std::abs(left) < 1e-6f ? 0 : left;
}

bool Mirrored(const Placement& placement) { return Cross(placement.x, placement.y) < 0; }

}  // namespace

void SceneObject::Place() const {
  // Tilting about one axis shortens the other: 60 degrees about y halve the width, and 180 turn it
  // round.
  const Vec2 scale(localScale.x * Flattened(localAngles.y), localScale.y * Flattened(localAngles.x));
  world = Placement::At(Flat(localPosition), localAngles.z, scale);
  worldZ = localPosition.z;
  worldRotation = localAngles.z;
  worldSmoothing = smoothing;
  if (parent) {
    // World() brings the parent up to date first, and the lines below read its other fields
    // directly. It also ensures that nothing is placed below an unplaced parent, on which Moved
    // relies.
    const Placement& outer = parent->World();
    world = outer * world;
    worldZ += parent->worldZ;
    // Inside a mirrored parent, turns go the other way round: with the parent at 30 degrees, a
    // local 10 gives 20.
    worldRotation = parent->worldRotation + (Mirrored(outer) ? -localAngles.z : localAngles.z);
    if (!smoothing) worldSmoothing = parent->worldSmoothing;
  }
  placed = true;
}

// What hangs below something unplaced is unplaced too, so this stops early.
void SceneObject::Moved() {
  if (!placed) return;
  placed = false;
  ++Stage::moves;
  for (SceneObject* child : children.items) child->Moved();
}

Placement SceneObject::Drawn() const {
  const Placement& stepped = World();
  return worldSmoothing ? *worldSmoothing * stepped : stepped;
}

void SceneObject::SetSmoothing(const Placement* correction) {
  if (smoothing == correction) return;
  smoothing = correction;
  Moved();
}

// Braces are evaluated from left to right, so World() has refreshed worldZ by the time it is read.
// ToLocal and Position depend on this order too.
Vec3 SceneObject::ToWorld(Vec3 local) const { return {World().Point(Flat(local)), worldZ + local.z}; }
Vec3 SceneObject::ToLocal(Vec3 point) const { return {World().InversePoint(Flat(point)), point.z - worldZ}; }

Vec3 SceneObject::Position() const { return {World().origin, worldZ}; }
void SceneObject::SetPosition(Vec3 position) { SetLocalPosition(parent->ToLocal(position)); }
void SceneObject::SetPosition(Vec2 position) { SetLocalPosition(parent->World().InversePoint(position)); }

void SceneObject::SetLocalPosition(Vec3 position) {
  localPosition = position;
  Moved();
}
void SceneObject::SetLocalPosition(Vec2 position) { SetLocalPosition(Vec3(position, localPosition.z)); }

float SceneObject::Rotation() const {
  World();
  return worldRotation;
}
void SceneObject::SetRotation(float degrees) {
  const float turn = degrees - parent->Rotation();
  // Undoes what Place does: for 20 degrees below a mirrored parent at 30, the turn is -10, so the
  // local angle becomes 10.
  SetLocalRotation(Mirrored(parent->World()) ? -turn : turn);
}

void SceneObject::SetLocalEulerAngles(Vec3 degrees) {
  localAngles = degrees;
  Moved();
}
void SceneObject::SetLocalRotation(float degrees) { SetLocalEulerAngles({localAngles.x, localAngles.y, degrees}); }

void SceneObject::SetLocalScale(Vec3 scale) {
  localScale = scale;
  Moved();
}
void SceneObject::SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }

// Measured along the object's own directions, so a mirrored axis comes out negative and a tilted
// one shortened.
Vec2 SceneObject::Scale() const { return {glm::dot(World().x, Right()), glm::dot(World().y, Up())}; }

Vec2 SceneObject::Right() const { return Rotated({1, 0}, Rotation()); }
Vec2 SceneObject::Up() const { return Rotated({0, 1}, Rotation()); }
void SceneObject::SetRight(Vec2 direction) {
  if (direction != Vec2(0)) SetRotation(std::atan2(direction.y, direction.x) * ToDegrees);
}
// Right is up turned clockwise by a quarter: (0, 1) gives (1, 0).
void SceneObject::SetUp(Vec2 direction) { SetRight({direction.y, -direction.x}); }

// --- family

SceneObject* SceneObject::Parent() const { return parent->parent ? parent : nullptr; }

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
  // All checks come before Detach, so a refused move leaves the tree untouched. The second one
  // climbs from the new parent to the root and also catches an object moved below itself directly.
  SceneObject& next = newParent ? *newParent : Stage::Scene();
  if (&next == parent || !Alive()) return;
  if (IsTemplate() != next.IsTemplate())
    throw std::logic_error(fmt::format("\"{}\" can't move to \"{}\": a template stays one; clone it", name, next.name));
  for (const SceneObject* above = &next; above; above = above->parent)
    if (above == this) throw std::logic_error(fmt::format("\"{}\" can't move below itself", name));

  Stage::Detach(*this);
  // Has to happen between the two: Attach replaces the parent through which the old place is read.
  if (keep == Keep::World) Stage::KeepPlace(*this, next);
  Stage::Attach(*this, next);
}

SceneObject* SceneObject::Child(std::string_view name) const { return Stage::FindChild(*this, name); }

int SceneObject::SiblingIndex() const {
  const auto& siblings = parent->children.items;
  return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (!Alive()) return;
  auto& siblings = parent->children;
  siblings.Remove(this);
  // Counted without the object itself. MoveToLast passes the full number, say 4, which is limited
  // to the 3 that remain and so means the end.
  siblings.Insert(std::clamp<size_t>(index, 0, siblings.items.size()), this);
  ++Stage::changes;
}
void SceneObject::MoveToLast() { SetSiblingIndex(int(parent->children.items.size())); }

// --- state

void SceneObject::SetActive(bool on) {
  active = on;
  Stage::RefreshActive(*this);
}

void SceneObject::SetLayer(int layer, bool withChildren) {
  // Counted only for a real change, so setting the same layer again doesn't make Changes() move.
  if (this->layer != layer) ++Stage::changes;
  this->layer = layer;
  if (withChildren)
    for (SceneObject* child : children.items) child->SetLayer(layer, true);
}

bool SceneObject::IsTemplate() const {
  const SceneObject* top = this;
  while (top->parent) top = top->parent;
  return top == &Stage::Templates();
}

Component& SceneObject::Add(const Type& type) { return Stage::Add(*this, ComponentClass::Of(type)); }

// --- coming and going

SceneObject& CreateObject(std::string_view name, SceneObject* parent) {
  return Stage::Create(name, parent ? *parent : Stage::Scene());
}
SceneObject& CreateTemplate(std::string_view name) { return Stage::Create(name, Stage::Templates()); }

SceneObject& Clone(const SceneObject& original, SceneObject* parent, Keep keep) {
  SceneObject& home = parent ? *parent : Stage::Scene();
  SceneObject& copy = Stage::Copy(original);
  if (keep == Keep::World) Stage::KeepPlace(copy, home);
  Stage::Attach(copy, home);
  return copy;
}

SceneObject& Clone(const SceneObject& original, Vec3 position, float rotation, SceneObject* parent) {
  SceneObject& home = parent ? *parent : Stage::Scene();
  SceneObject& copy = Stage::Copy(original);
  // The place is set before attaching, so the copy's OnCreated already sees it.
  Stage::PutAt(copy, home, position, rotation);
  Stage::Attach(copy, home);
  return copy;
}

Component& Counterpart(const Component& original, const SceneObject& copy) {
  const auto& components = original.object->Components();
  // Matches by position in the list, so the copy must come from the original's object, and neither
  // may have lost or reordered components since.
  return *copy.Components()[std::find(components.begin(), components.end(), &original) - components.begin()];
}

void Destroy(SceneObject& object) { Stage::Destroy(object); }
void Destroy(Component& component) { Stage::Destroy(component); }
void DestroyChildren(SceneObject& object) {
  for (SceneObject* child : object.Children()) Destroy(*child);
}

void KeepAcrossScenes(SceneObject& object) {
  // Brought to the top first, because a scene change looks for the kept mark only there.
  object.SetParent(nullptr);
  Stage::Keep(object);
}

// --- search

namespace {
constexpr int NotAsked = INT_MIN, IsNone = INT_MAX;
}

void* Wanted::In(Component& component) {
  const size_t number = component.kind->number;
  if (number >= offsets.size()) offsets.resize(number + 1, NotAsked);
  int& offset = offsets[number];
  char* start = reinterpret_cast<char*>(&component);
  // The cast is done once for each pair of wanted type and component class; afterwards a stored
  // distance is enough, as it is the same in all objects of a class. It may be negative or 0, so
  // the two marks lie at the ends of the range.
  if (offset == NotAsked) {
    void* target = cast(component);
    offset = target ? int(static_cast<char*>(target) - start) : IsNone;
  }
  return offset == IsNone ? nullptr : start + offset;
}

namespace {

auto TakeFirst(Wanted& wanted, Found& found) {
  return [&](Component& component) {
    void* target = wanted.In(component);
    if (target) found = {target, component.GetId()};
    // True ends the visit at the first match, while TakeAll returns false to see the rest.
    return target != nullptr;
  };
}

auto TakeAll(Wanted& wanted, std::vector<Found>& found) {
  return [&](Component& component) {
    if (void* target = wanted.In(component)) found.push_back({target, component.GetId()});
    return false;
  };
}

}  // namespace

Found Search::On(const SceneObject& object, Wanted& wanted) {
  Found found;
  Stage::VisitOne(object, TakeFirst(wanted, found));
  return found;
}
std::vector<Found> Search::AllOn(const SceneObject& object, Wanted& wanted) {
  std::vector<Found> found;
  Stage::VisitOne(object, TakeAll(wanted, found));
  return found;
}

Found Search::Below(const SceneObject& object, Wanted& wanted, Inactive inactive) {
  Found found;
  Stage::Visit(object, inactive, TakeFirst(wanted, found));
  return found;
}
std::vector<Found> Search::AllBelow(const SceneObject& object, Wanted& wanted, Inactive inactive) {
  std::vector<Found> found;
  Stage::Visit(object, inactive, TakeAll(wanted, found));
  return found;
}

Found Search::Above(const SceneObject& object, Wanted& wanted) {
  Found found;
  // Starts with the object itself. Parent() gives nothing at the top level, so the hidden root is
  // left out.
  for (const SceneObject* above = &object; above && !found.target; above = above->Parent())
    Stage::VisitOne(*above, TakeFirst(wanted, found));
  return found;
}

Found Search::InScene(Wanted& wanted, Inactive inactive) { return Below(Stage::Scene(), wanted, inactive); }
std::vector<Found> Search::AllInScene(Wanted& wanted, Inactive inactive) {
  return AllBelow(Stage::Scene(), wanted, inactive);
}

// --- scenes and frames

const std::string& Scenes::Current() { return Stage::current; }
std::span<SceneObject* const> Scenes::Roots() { return Stage::Scene().Children(); }
uint32_t Scenes::Changes() { return Stage::changes; }
uint32_t Scenes::Moves() { return Stage::moves; }
uint32_t Scenes::HooksOf(const SceneObject& object) { return Stage::HooksOf(object); }

void Scenes::FixedUpdate() { Stage::Run(Stage::fixedUpdated, &Component::FixedUpdate); }
void Scenes::Update() { Stage::Run(Stage::updated, &Component::Update); }
void Scenes::LateUpdate() { Stage::Run(Stage::lateUpdated, &Component::LateUpdate); }

Task<> Scenes::Load(std::string address) {
  // The template is looked up before the address is moved away. The change itself waits for
  // EndFrame, and the task completes once the new scene has been cloned.
  const SceneObject& scene = Assets::NeedTemplate(address);
  return Stage::requests.emplace_back(std::move(address), scene).done;
}

void Scenes::EndFrame() {
  Stage::RemoveDestroyed();
  // The requests are taken out first, so a Load from a hook during a change waits for the next
  // frame. With several, each replaces the scene of the one before.
  for (Stage::Change& request : std::exchange(Stage::requests, {})) request.Make();
}

void Scenes::Close() {
  // Unlike a scene change, this takes the kept objects as well.
  DestroyChildren(Stage::Scene());
  Stage::RemoveDestroyed();
}

}  // namespace Engine
