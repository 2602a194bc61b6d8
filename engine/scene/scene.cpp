/*
 * Keeps the tree of scene objects: their places, family and state, the searches through them and
 * the change of scenes. World places are worked out on demand and cached, and a move only marks an
 * object and what hangs below it as unplaced. Searches hand a visitor to Stage, which asks Wanted
 * whether each component fits. Loading waits for Scenes::EndFrame, which first removes what was
 * destroyed and then puts the requested scenes in place.
 */
#include "engine/scene/scene.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

#include "engine/data/assets.h"
#include "engine/log.h"
#include "engine/scene/stage.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

namespace Engine {

REGISTER(Component)

// --- components

void Component::SetEnabled(bool on) {
  if (std::exchange(enabled, on) != on) Stage::Switched(*object);
  Stage::RefreshEnabled(*this);
}

void LogFailure(const Component& component) {
  Log::Caught(fmt::format("{} of \"{}\"", SimpleNameOf(typeid(component)), component.object->name));
}

// --- place

namespace {

// How much is left of an axis of an object that is tilted out of the plane; edge-on it is exactly nothing.
float Flattened(float degrees) {
  if (degrees == 0) return 1;
  const float left = std::cos(degrees * ToRadians);
  // The cosine of 90 degrees comes out as a tiny number in floats, so it is snapped to 0. At 60
  // degrees half is left; at 180 it is -1, which mirrors the axis.
  return std::abs(left) < 1e-6f ? 0 : left;
}

// One flipped axis makes the cross product negative, as with x (-1, 0) and y (0, 1); two flips
// cancel out and count as a turn.
bool Mirrored(const Placement& placement) { return Cross(placement.x, placement.y) < 0; }

}  // namespace

void SceneObject::Place() const {
  const Vec2 scale(localScale.x * Flattened(localAngles.y), localScale.y * Flattened(localAngles.x));
  world = Placement::At(Flat(localPosition), localAngles.z, scale);
  worldZ = localPosition.z;
  worldRotation = localAngles.z;
  worldSmoothing = smoothing;
  if (parent) {
    // This comes first because it also brings the parent's worldZ, worldRotation and
    // worldSmoothing up to date, which are read directly below.
    const Placement& outer = parent->World();
    world = outer * world;
    worldZ += parent->worldZ;
    // Under a mirrored parent a local turn runs the other way: parent at 30, local 10 gives 20 in
    // the world.
    worldRotation = parent->worldRotation + (Mirrored(outer) ? -localAngles.z : localAngles.z);
    if (!smoothing) worldSmoothing = parent->worldSmoothing;
  }
  placed = true;
}

// What hangs below something unplaced is unplaced too, so this stops early.
void SceneObject::Moved() {
  // Holds because placing a child places its parents first. Setting placed anywhere without doing
  // so would leave stale places below.
  if (!placed) return;
  placed = false;
  if (watched) ++Stage::moves;
  for (SceneObject* child : children.items) child->Moved();
}

void SceneObject::Move(Vec3& part, Vec3 value) {
  if (part == value) return;
  part = value;
  Moved();
}

Placement SceneObject::Drawn() const {
  // Must come before worldSmoothing is read, since Place refreshes that too.
  const Placement& stepped = World();
  return worldSmoothing ? *worldSmoothing * stepped : stepped;
}

void SceneObject::SetSmoothing(const Placement* correction) {
  if (smoothing == correction) return;
  smoothing = correction;
  Moved();
}

// Values in braces are evaluated from left to right, so World() has refreshed worldZ by the time
// it is read. With parentheses that order wouldn't be certain.
Vec3 SceneObject::ToWorld(Vec3 local) const { return {World().Point(Flat(local)), worldZ + local.z}; }
Vec3 SceneObject::ToLocal(Vec3 point) const { return {World().InversePoint(Flat(point)), point.z - worldZ}; }

Vec3 SceneObject::Position() const { return {World().origin, worldZ}; }
void SceneObject::SetPosition(Vec3 position) { SetLocalPosition(parent->ToLocal(position)); }
void SceneObject::SetPosition(Vec2 position) { SetLocalPosition(parent->World().InversePoint(position)); }

void SceneObject::SetLocalPosition(Vec3 position) {
  // Move makes the same check, but here it also spares the canvas a needless rearranging.
  if (position == localPosition) return;
  Move(localPosition, position);
  if (tellsCanvas) Ui::Rearrange(*this);
}
void SceneObject::SetLocalPosition(Vec2 position) { SetLocalPosition(Vec3(position, localPosition.z)); }

float SceneObject::Rotation() const {
  World();
  return worldRotation;
}
void SceneObject::SetRotation(float degrees) {
  const float turn = degrees - parent->Rotation();
  // Undoes what Place does: under a mirrored parent at 30, a wanted 20 is a turn of -10, stored as
  // 10.
  SetLocalRotation(Mirrored(parent->World()) ? -turn : turn);
}

void SceneObject::SetPlace(Vec2 position, float degrees) {
  const Placement& outer = parent->World();
  const float turn = degrees - parent->worldRotation;
  const Vec3 place(outer.InversePoint(position), localPosition.z);
  const Vec3 angles(localAngles.x, localAngles.y, Mirrored(outer) ? -turn : turn);
  // Both parts are set before a single Moved, so what hangs below is walked once rather than
  // twice.
  if (place == localPosition && angles == localAngles) return;
  localPosition = place;
  localAngles = angles;
  Moved();
}

void SceneObject::SetLocalEulerAngles(Vec3 degrees) { Move(localAngles, degrees); }
void SceneObject::SetLocalRotation(float degrees) { SetLocalEulerAngles({localAngles.x, localAngles.y, degrees}); }

void SceneObject::SetLocalScale(Vec3 scale) { Move(localScale, scale); }
void SceneObject::SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }

// Measured along the object's own directions, so a mirrored axis keeps its sign: unrotated, a
// world x axis of (-2, 0) gives -2.
Vec2 SceneObject::Scale() const { return {glm::dot(World().x, Right()), glm::dot(World().y, Up())}; }

Vec2 SceneObject::Right() const { return Rotated({1, 0}, Rotation()); }
Vec2 SceneObject::Up() const { return Rotated({0, 1}, Rotation()); }
void SceneObject::SetRight(Vec2 direction) {
  if (direction != Vec2(0)) SetRotation(AngleOf(direction));
}
void SceneObject::SetUp(Vec2 direction) { SetRight({direction.y, -direction.x}); }

// --- family

SceneObject* SceneObject::Parent() const { return parent->parent ? parent : nullptr; }

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
  SceneObject& next = newParent ? *newParent : Stage::Scene();
  if (&next == parent || !Alive()) return;
  // Both checks come before Detach, so a refused move leaves the tree as it was.
  if (IsTemplate() != next.IsTemplate())
    throw std::logic_error(fmt::format("\"{}\" can't move to \"{}\": a template stays one; clone it", name, next.name));
  for (const SceneObject* above = &next; above; above = above->parent)
    if (above == this) throw std::logic_error(fmt::format("\"{}\" can't move below itself", name));

  Stage::Detach(*this);
  if (keep == Keep::World) Stage::KeepPlace(*this, next);
  Stage::Attach(*this, next);
}

SceneObject* SceneObject::Child(std::string_view name) const {
  // Goes deep before wide: a match anywhere below the first child wins over the second child
  // itself.
  for (SceneObject* child : children.items) {
    if (child->name == name) return child;
    if (SceneObject* found = child->Child(name)) return found;
  }
  return nullptr;
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = parent->children.items;
  return int(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (!Alive()) return;
  auto& siblings = parent->children;
  siblings.Remove(this);
  // The index counts without the object itself: moving A to 1 in A, B, C gives B, A, C.
  siblings.Insert(std::clamp<size_t>(index, 0, siblings.items.size()), this);
  Stage::Changed(*this);
}
// Passes one more than the last index, as the object still counts itself here; the clamp brings 3
// of three siblings down to 2.
void SceneObject::MoveToLast() { SetSiblingIndex(int(parent->children.items.size())); }

// --- state

void SceneObject::SetActive(bool on) {
  active = on;
  Stage::RefreshActive(*this);
}

void SceneObject::SetLayer(int layer, bool withChildren) {
  if (watched && this->layer != layer) ++Stage::changes;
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

void Destroy(SceneObject& object) { Stage::Destroy(object); }
void Destroy(Component& component) { Stage::Destroy(component); }
void DestroyChildren(SceneObject& object) {
  for (SceneObject* child : object.Children()) Destroy(*child);
}

void KeepAcrossScenes(SceneObject& object) {
  object.SetParent(nullptr);
  object.kept = true;
}

// --- search

namespace {
// Values that no real offset takes. Zero and negative offsets are real ones, as the wanted part
// may lie before the Component part.
constexpr int NotAsked = INT_MIN, IsNone = INT_MAX;
}

void* Wanted::In(Component& component) {
  const size_t number = component.kind->number;
  if (number >= offsets.size()) offsets.resize(number + 1, NotAsked);
  int& offset = offsets[number];
  char* start = reinterpret_cast<char*>(&component);
  if (offset == NotAsked) {
    // The cast is paid once per class. Components with the same kind have the same layout, so the
    // distance found for one fits the others.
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
    // True ends the visit at the first match, while TakeAll returns false to go on to the end.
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
  // Starts at the object itself, so its own components come before those of its parents.
  for (const SceneObject* above = &object; above && !found.target; above = above->Parent())
    Stage::VisitOne(*above, TakeFirst(wanted, found));
  return found;
}

Found Search::InScene(Wanted& wanted, Inactive inactive) { return Below(Stage::Scene(), wanted, inactive); }
std::vector<Found> Search::AllInScene(Wanted& wanted, Inactive inactive) {
  return AllBelow(Stage::Scene(), wanted, inactive);
}

// --- scenes and frames

std::span<SceneObject* const> Scenes::Roots() { return Stage::Scene().Children(); }
uint32_t Scenes::Changes() { return Stage::changes; }
uint32_t Scenes::Switches() { return Stage::switches; }
uint32_t Scenes::Moves() { return Stage::moves; }
uint32_t Scenes::HooksOf(const SceneObject& object) { return Stage::HooksOf(object); }

void Scenes::FixedUpdate() { Stage::Run<&Component::FixedUpdate>(Stage::fixedUpdated); }
void Scenes::Update() { Stage::Run<&Component::Update>(Stage::updated); }
void Scenes::LateUpdate() { Stage::Run<&Component::LateUpdate>(Stage::lateUpdated); }

namespace {

struct Request {
  std::string address;
  const SceneObject& scene;
  Source<> done;
};
std::vector<Request> requests;
std::string current;
int64_t since = 0;

}  // namespace

const std::string& Scenes::Current() { return current; }
int64_t Scenes::Since() { return since; }

Task<> Scenes::Load(std::string address) {
  const SceneObject& scene = Assets::NeedTemplate(address);
  return requests.emplace_back(std::move(address), scene).done;
}

void Scenes::EndFrame() {
  Stage::RemoveDestroyed();
  // The list is emptied before the loop, so a Load called while a scene is being replaced waits
  // for the next EndFrame instead of changing the list under the loop.
  for (const Request& request : std::exchange(requests, {})) {
    // Set before Replace, so that whatever runs during it already sees the new scene's address and
    // frame.
    current = request.address;
    since = Time::Frame();
    Stage::Replace(request.scene);
    request.done.Complete();
  }
}

void Scenes::Close() {
  requests.clear();  // the templates may be others by the next start
  DestroyChildren(Stage::Scene());
  Stage::RemoveDestroyed();
}

}  // namespace Engine
