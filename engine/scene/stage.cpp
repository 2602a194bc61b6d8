#include "engine/scene/stage.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/ui/ui.h"

namespace Engine {

static std::vector<Component*> switched;  // by the calls of RefreshActive that are under way
static std::vector<Component*> starting;  // until the next run of any kind
static std::vector<Component*> doomedComponents;
static std::vector<SceneObject*> doomedObjects;
static bool untidy = false;  // some in the lists of hooks have stopped running

SceneObject& Stage::MakeRoot(std::string_view name, bool active) {
  SceneObject& root = *new SceneObject;
  root.name = name;
  root.activeInTree = active;
  return root;
}

SceneObject& Stage::Scene() {
  static SceneObject& scene = MakeRoot("Scene", true);
  return scene;
}

SceneObject& Stage::Templates() {
  static SceneObject& templates = MakeRoot("Templates", false);
  return templates;
}

// --- family

SceneObject& Stage::Create(std::string_view name, SceneObject& parent) {
  SceneObject& object = *new SceneObject;
  object.name = name;
  Attach(object, parent);
  return object;
}

void Stage::Changed(const SceneObject& object) {
  if (HoldsWatched(object)) ++changes;
  Switched(object);
}

bool Stage::HoldsWatched(const SceneObject& object) {
  const auto& below = object.children.items;
  return object.watched || std::any_of(below.begin(), below.end(), [](auto* child) { return HoldsWatched(*child); });
}

void Stage::Switched(const SceneObject& object) {
  ++switches;
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (const Ref<Canvas> canvas = above->Get<Canvas>()) canvas->Changed();
}

void Stage::Attach(SceneObject& object, SceneObject& parent) {
  object.parent = &parent;
  Changed(object);
  parent.children.Insert(parent.children.items.size(), &object);
  object.Moved();
  if (!parent.Alive()) return Doom(object);
  RefreshActive(object);
}

void Stage::Detach(SceneObject& object) {
  Changed(object);
  object.parent->children.Remove(&object);
}

void Stage::PutAt(SceneObject& object, SceneObject& parent, Vec3 position, float rotation) {
  object.parent = &parent;
  object.Moved();
  object.SetPosition(position);
  object.SetRotation(rotation);
}

void Stage::KeepPlace(SceneObject& object, SceneObject& parent) {
  const Vec2 scale = object.Scale();
  PutAt(object, parent, object.Position(), object.Rotation());
  // Where the new parent has no extent, there is no scale to keep.
  const Vec2 now = object.Scale();
  if (now.x != 0) object.localScale.x *= scale.x / now.x;
  if (now.y != 0) object.localScale.y *= scale.y / now.y;
}

// --- life cycle

Component& Stage::Add(SceneObject& object, ComponentClass& kind) {
  Component& component = New(object, kind);
  Changed(object);
  if (!object.Alive()) {
    Doom(component);
  } else if (object.activeInTree) {
    Begin(component);
    Enable(component);
  }
  return component;
}

Component& Stage::New(SceneObject& object, ComponentClass& kind) {
  auto& component = static_cast<Component&>(*kind.type.asObject(kind.type.New()));
  component.object = &object;
  component.kind = &kind;
  object.components.Insert(object.components.items.size(), &component);
  return component;
}

void Stage::RefreshActive(SceneObject& object) {
  const bool now = object.active && object.parent->activeInTree;
  if (object.activeInTree == now) return;
  Switched(object);
  const size_t first = switched.size();
  Switch(object, now);
  const size_t last = switched.size();
  // A hook may switch, move or destroy any of them, so each is looked at anew.
  if (now)
    for (size_t i = first; i < last; ++i) Begin(*switched[i]);
  for (size_t i = first; i < last; ++i) RefreshEnabled(*switched[i]);
  switched.resize(first);
}

void Stage::Switch(SceneObject& object, bool on) {
  object.activeInTree = on;
  switched.insert(switched.end(), object.components.items.begin(), object.components.items.end());
  for (SceneObject* child : object.children.items)
    if (child->active) Switch(*child, on);
}

void Stage::RefreshEnabled(Component& component) {
  if (component.running && !component.IsActive()) Disable(component);
  if (!component.running && component.created) Enable(component);
}

void Stage::Begin(Component& component) {
  if (component.created || !component.object->IsActive() || !component.Alive()) return;
  component.created = true;
  CallHook(component, &Component::OnCreated);
}

void Stage::Enable(Component& component) {
  if (component.running || !component.IsActive()) return;
  component.running = true;
  const uint32_t hooks = component.kind->type.hooks;
  if (!component.listed) {
    if (hooks & HookUpdate) updated.push_back({&component});
    if (hooks & HookLateUpdate) lateUpdated.push_back({&component});
    if (hooks & HookFixedUpdate) fixedUpdated.push_back({&component});
    component.listed = true;
  }
  if (!component.started) {
    if (hooks & HookStart)
      starting.push_back(&component);
    else
      component.started = true;
  }
  CallHook(component, &Component::OnEnabled);
}

void Stage::Disable(Component& component) {
  component.running = false;
  untidy = true;
  CallHook(component, &Component::OnDisabled);
}

void Stage::Destroy(SceneObject& object) {
  if (!object.Alive()) return;
  Detach(object);
  Doom(object);
}

void Stage::Destroy(Component& component) {
  if (!component.Alive()) return;
  Changed(*component.object);
  component.object->components.Remove(&component);
  Doom(component);
}

void Stage::Doom(SceneObject& object) {
  object.MarkDestroyed();
  doomedObjects.push_back(&object);
  for (Component* component : object.components.items) Doom(*component);
  for (SceneObject* child : object.children.items) Doom(*child);
}

void Stage::Doom(Component& component) {
  component.MarkDestroyed();
  doomedComponents.push_back(&component);
}

// --- the frame

void Stage::Wake(const Component& component) {
  for (Listed& listed : updated)
    if (listed.component == &component) listed.rests = false;
}

void Stage::StartNew() {
  for (size_t i = 0; i < starting.size(); ++i) {
    Component& component = *starting[i];
    if (!component.running || component.started || !component.Alive()) continue;
    component.started = true;
    CallHook(component, &Component::OnStart);
  }
  starting.clear();
}

void Stage::RemoveDestroyed() {
  EndDoomed();
  Tidy();
  for (Component* component : std::exchange(doomedComponents, {})) delete component;
  for (SceneObject* object : std::exchange(doomedObjects, {})) delete object;
  Members<SceneObject>::outdated.clear();
  Members<Component>::outdated.clear();
}

// Hooks and ending flows may destroy more, which goes the same way: all are disabled before any hears of its end.
void Stage::EndDoomed() {
  size_t disabled = 0, told = 0, ended = 0;
  do {
    while (told < doomedComponents.size()) {
      for (; disabled < doomedComponents.size(); ++disabled)
        if (doomedComponents[disabled]->running) Disable(*doomedComponents[disabled]);
      Component& component = *doomedComponents[told++];
      if (component.created) CallHook(component, &Component::OnDestroyed);
    }
    while (ended < doomedComponents.size()) doomedComponents[ended++]->EndOwned();
    Flows::Sweep();
  } while (told < doomedComponents.size());
}

void Stage::Tidy() {
  if (!std::exchange(untidy, false)) return;
  const auto hasStopped = [](Component* component) {
    component->listed = component->running;
    return !component->running;
  };
  std::erase_if(starting, hasStopped);
  for (auto* list : {&updated, &lateUpdated, &fixedUpdated})
    std::erase_if(*list, [&](const Listed& listed) { return hasStopped(listed.component); });
}

void Stage::Replace(const SceneObject& scene) {
  // Hooks may put new objects into the old scene while it ends; they go too.
  for (int rounds = 0; rounds < 3; ++rounds) {
    for (SceneObject* object : Scene().Children())
      if (!object->kept) Destroy(*object);
    RemoveDestroyed();
  }
  Clone(scene);
}

}  // namespace Engine
