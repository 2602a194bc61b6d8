// Scene objects and their components: everything that stands, moves or is shown somewhere.
//
// An object has a name, a layer, a place relative to its parent, and components that give it looks and behaviour.
// A template is an object that lives in no scene: it can be read and cloned, but its hooks never run.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/scene/members.h"
#include "engine/scene/ref.h"
#include "engine/task.h"

namespace Engine {

class SceneObject;
class Collider;
class Joint;
struct ComponentClass;
struct Contact;
struct Pointer;

enum class Inactive { Skip, Include };  // whether a search looks into children that are switched off
enum class Keep { World, Local };       // what stays the same when an object gets another parent

// A piece of an object's behaviour. Override the hooks you need; they are public, and only overridden ones cost time.
// A subclass that overrides one calls its base's. Hooks of several components run in hierarchy order: parents first,
// and on one object in the order in which the components were added.
class Component : public Tracked, public Owner {
 public:
  SceneObject* object = nullptr;  // who carries it; set before any hook runs
  bool enabled = true;            // change it with SetEnabled

  void SetEnabled(bool on);
  bool IsActive() const;  // enabled, and its object active in the hierarchy

  virtual void OnCreated() {}    // once, when its object is first active
  virtual void OnEnabled() {}    // each time it becomes active
  virtual void OnStart() {}      // once, before its first update of any kind
  virtual void Update() {}       // every frame
  virtual void LateUpdate() {}   // every frame, after all updates
  virtual void FixedUpdate() {}  // every physics step, before the world moves
  virtual void OnDisabled() {}   // each time it stops being active; for a destroyed one at the end of the frame
  virtual void OnDestroyed() {}  // once, at the end of the frame; only if it was created

  // Contacts and triggers of colliders on its object, or of the body its object carries. After the physics step.
  virtual void OnContactBegin(const Contact& contact) {}
  virtual void OnContactStay(const Contact& contact) {}
  virtual void OnContactEnd(const Contact& contact) {}
  virtual void OnTriggerEnter(Collider& other) {}
  virtual void OnTriggerExit(Collider& other) {}
  virtual void OnJointBreak(Joint& joint) {}

  // Fingers and the mouse, for elements of the user interface.
  virtual void OnPointerDown(const Pointer& pointer) {}
  virtual void OnPointerUp(const Pointer& pointer) {}     // to the element that got the down
  virtual void OnPointerClick(const Pointer& pointer) {}  // down and up on the same element
  virtual void OnPointerEnter(const Pointer& pointer) {}
  virtual void OnPointerExit(const Pointer& pointer) {}
  virtual void OnPointerDrag(const Pointer& pointer) {}  // to the element that got the down

  virtual void OnAnimationEvent(std::string_view name) {}  // a clip of an animator on its object reached a mark

  DESCRIBE(Component, (), enabled)

 private:
  friend class Stage;
  friend class Wanted;
  ComponentClass* kind = nullptr;
  mutable Component* copy = nullptr;  // while it is being cloned
  bool created = false, running = false, started = false, listed = false;
};

// Calls a hook of every active component on an object; what one throws is logged, and the next one runs.
//   Send(object, &Component::OnContactBegin, contact);
template <class... Params, class... Args>
void Send(SceneObject& object, void (Component::*hook)(Params...), Args&&... args);

class SceneObject final : public Tracked {
 public:
  std::string name;

  // --- place in the world; z sorts: smaller is nearer to the viewer
  Vec3 Position() const;
  void SetPosition(Vec3 position);
  void SetPosition(Vec2 position);  // z stays
  Vec3 LocalPosition() const { return localPosition; }
  void SetLocalPosition(Vec3 position);
  void SetLocalPosition(Vec2 position);  // z stays

  float Rotation() const;  // degrees, counter-clockwise
  void SetRotation(float degrees);
  void SetPlace(Vec2 position, float degrees);           // both at once
  Vec3 LocalEulerAngles() const { return localAngles; }  // x and y tilt it about its own axes, as a card flips
  void SetLocalEulerAngles(Vec3 degrees);
  float LocalRotation() const { return localAngles.z; }
  void SetLocalRotation(float degrees);

  Vec3 LocalScale() const { return localScale; }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale);  // the same on all axes
  Vec2 Scale() const;               // in the world; negative when mirrored, and a tilt makes it smaller

  Vec2 Right() const;  // where its rotation turns the x axis, at length 1
  Vec2 Up() const;
  void SetRight(Vec2 direction);  // turns it
  void SetUp(Vec2 direction);

  const Placement& World() const {  // from its own space to the world
    if (!placed) Place();
    return world;
  }
  Placement Drawn() const;  // the same as shown in this frame: between two physics steps
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;  // an axis of length 0 gives 0

  // Moves the picture of it and of what hangs below it, in the world, from the last physics step to this frame. Set by
  // its body, which keeps the placement and may change it every frame; nullptr ends it.
  void SetSmoothing(const Placement* correction);

  // From now on Scenes::Changes() tells of it, and Scenes::Moves() when it was moved after its place was asked for.
  void Watch() { watched = true; }

  // From now on its canvas hears when it is moved within its parent.
  void TellCanvas() { tellsCanvas = true; }

  // --- family
  SceneObject* Parent() const;                                                // nullptr at the root
  void SetParent(SceneObject* parent, Keep keep = Keep::World);               // nullptr: the root of the scene
  std::span<SceneObject* const> Children() const { return children.View(); }  // without destroyed ones
  SceneObject* Child(std::string_view name) const;  // the first below it, at any depth; nullptr when there is none
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // later siblings are drawn over earlier ones
  void MoveToFirst() { SetSiblingIndex(0); }
  void MoveToLast();

  // --- state
  bool ActiveSelf() const { return active; }
  bool IsActive() const { return activeInTree && Alive(); }  // it and all its parents
  void SetActive(bool on);
  int Layer() const { return layer; }
  void SetLayer(int layer, bool withChildren = false);
  bool IsTemplate() const;

  // --- components; by class, base class or interface, in the order they were added
  Component& Add(const Type& type);
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(TypeOf<T>()));
  }

  template <class T>
  Ref<T> Get() const;
  template <class T>
  Ref<T> GetInChildren(Inactive inactive = Inactive::Skip) const;  // itself first, then downwards
  template <class T>
  Ref<T> GetInParents() const;  // itself first, then upwards
  template <class T>
  std::vector<Ref<T>> GetAll() const;
  template <class T>
  std::vector<Ref<T>> GetAllInChildren(Inactive inactive = Inactive::Skip) const;

  std::span<Component* const> Components() const { return components.View(); }  // without destroyed ones

 private:
  friend class Stage;
  friend void KeepAcrossScenes(SceneObject& object);
  SceneObject() = default;
  ~SceneObject() override = default;
  void Move(Vec3& part, Vec3 value);  // one of the three parts of its local place
  void Moved();                       // its place and those below it have to be found anew
  void Place() const;

  SceneObject* parent = nullptr;
  Members<SceneObject> children;
  Members<Component> components;
  Vec3 localPosition{0}, localAngles{0}, localScale{1};
  const Placement* smoothing = nullptr;
  int layer = 0;
  bool active = true, activeInTree = false, kept = false, watched = false, tellsCanvas = false;
  mutable SceneObject* copy = nullptr;  // while it is being cloned

  // Found when first asked for after a change.
  mutable bool placed = false;
  mutable Placement world;
  mutable float worldZ = 0, worldRotation = 0;
  mutable const Placement* worldSmoothing = nullptr;
};

inline bool Component::IsActive() const { return enabled && object->IsActive() && Alive(); }

// A new object, empty and active, at the root of the scene or under a parent.
SceneObject& CreateObject(std::string_view name, SceneObject* parent = nullptr);
// The same in no scene, to be filled and cloned.
SceneObject& CreateTemplate(std::string_view name);

// A deep copy of a template or of a living object. References inside it point to the copies; assets are shared.
SceneObject& Clone(const SceneObject& original, SceneObject* parent = nullptr, Keep keep = Keep::Local);
SceneObject& Clone(const SceneObject& original, Vec3 position, float rotation, SceneObject* parent = nullptr);

// The same by one of its components; gives the copy's component.
template <class T>
T& Clone(const T& original, SceneObject* parent = nullptr, Keep keep = Keep::Local);
template <class T>
T& Clone(const T& original, Vec3 position, float rotation, SceneObject* parent = nullptr);

// At the end of the frame; at once for every search, query, update and Ref. What hangs below an object goes with it.
void Destroy(SceneObject& object);
void Destroy(Component& component);
void DestroyChildren(SceneObject& object);

void KeepAcrossScenes(SceneObject& object);  // moves it to the root; it survives the next scenes

// Over all loaded scenes, in hierarchy order, because seeded code draws from the result.
template <class T>
Ref<T> Find(Inactive inactive = Inactive::Skip);
template <class T>
std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip);

namespace Scenes {

// Replaces the scene between two frames; done when the new one is loaded and active.
Task<> Load(std::string address);
const std::string& Current();
int64_t Since();  // the last frame of the scene before
std::span<SceneObject* const> Roots();

// Another number whenever an object or component came, went, moved within the hierarchy or was switched on or off: what
// was gathered from it can be kept until then.
uint32_t Switches();
// The same for those who only care about watched objects.
uint32_t Changes();  // one of them came or went, or has other components, another layer or another parent above it
uint32_t Moves();    // one of them was moved

// Which hooks the components of an object override: bits of Hook in describe.h.
uint32_t HooksOf(const SceneObject& object);

// For the main loop: the components' part of a frame.
void FixedUpdate();  // before each physics step
void Update();
void LateUpdate();
void EndFrame();  // removes what was destroyed; then changes the scene, if one was asked for
void Close();     // at the very end: removes everything that lives, kept objects too

}  // namespace Scenes

}  // namespace Engine

#include "engine/scene/scene-search.h"
