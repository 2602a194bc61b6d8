// Behind scene.h: everything that lives, and what happens to it. For the scene's own source files.
#pragma once

#include "engine/data/describe.h"
#include "engine/scene/scene.h"

namespace Engine {

// What the scene has found out about a class of components.
struct ComponentClass {
  const Type& type;
  int number;

  // How to copy one: the fields of its records, neighbours that are plain bytes taken together.
  struct CopyStep {
    uint32_t offset, size;
    const Type* type;  // nullptr: plain bytes
  };
  std::vector<CopyStep> steps;

  static ComponentClass& Of(const Type& type);
};

// The whole scene hangs below one hidden object, all templates below another one that is never active: so nothing of
// theirs ever runs.
class Stage {
 public:
  static SceneObject& Scene();
  static SceneObject& Templates();

  // --- family
  static SceneObject& Create(std::string_view name, SceneObject& parent);
  static SceneObject& Copy(const SceneObject& original);  // without a family, but placed as if it were the original
  static void Attach(SceneObject& object, SceneObject& parent);
  static void Detach(SceneObject& object);

  // Both give an object without a family the local place with which it will stand there below the parent.
  static void PutAt(SceneObject& object, SceneObject& parent, Vec3 position, float rotation);
  static void KeepPlace(SceneObject& object, SceneObject& parent);

  static uint32_t HooksOf(const SceneObject& object) {
    uint32_t hooks = 0;
    for (Component* component : object.components.items) hooks |= component->kind->type.hooks;
    return hooks;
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
    for (SceneObject* child : object.children.items)
      if ((child->active || inactive == Inactive::Include) && Visit(*child, inactive, accept)) return true;
    return false;
  }

  // --- life cycle
  static Component& Add(SceneObject& object, ComponentClass& kind);
  static void RefreshActive(SceneObject& object);  // after a change to its own switch or to its family
  static void RefreshEnabled(Component& component);
  static void Destroy(SceneObject& object);
  static void Destroy(Component& component);

  // --- the frame
  struct Listed {
    Component* component;
    bool rests = false;
  };
  template <void (Component::*hook)()>
  static void Run(std::vector<Listed>& list) {
    StartNew();
    // Those that join meanwhile take part from the next time on.
    for (size_t i = 0, count = list.size(); i < count; ++i) {
      if (list[i].rests) continue;
      Component& component = *list[i].component;
      if (component.running && component.started && component.Alive()) CallHook(component, hook);
      if (std::exchange(nothingToDo, false)) list[i].rests = true;
    }
  }
  static void Rest() { nothingToDo = true; }  // called by an Update that needn't come again until Wake is called
  static void Wake(const Component& component);
  static void RemoveDestroyed();
  static void Replace(const SceneObject& scene);  // all that isn't kept goes, a copy of this comes

  static inline std::vector<Listed> updated, lateUpdated, fixedUpdated;
  static void Changed(const SceneObject& object);   // it came, went, or has other components or another place there
  static void Switched(const SceneObject& object);  // it, or one of its components; all that changed counts, too
  static inline uint32_t changes = 1, switches = 1, moves = 1;

 private:
  static inline bool nothingToDo = false;
  static bool HoldsWatched(const SceneObject& object);
  static SceneObject& MakeRoot(std::string_view name, bool active);
  static Component& New(SceneObject& object, ComponentClass& kind);
  static SceneObject& CopyObjects(const SceneObject& original);
  static void CopyFields(const SceneObject& original);
  static void ForgetCopies(const SceneObject& original);
  static void ReferToCopy(const Type& type, void* reference);

  static void Switch(SceneObject& object, bool on);
  static void Begin(Component& component);
  static void Enable(Component& component);
  static void Disable(Component& component);
  static void StartNew();

  static void Doom(SceneObject& object);
  static void Doom(Component& component);
  static void EndDoomed();
  static void Tidy();
};

}  // namespace Engine
