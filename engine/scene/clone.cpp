/*
 * Copies a scene object and all below it in three passes. CopyObjects makes the new objects and
 * components and leaves in each original a pointer to its copy; CopyFields fills the described
 * fields and redirects references through those pointers; ForgetCopies clears them. The passes
 * can't be merged, since a field may refer to something that comes later in the tree. The Clone
 * functions attach the copy only after all three.
 */
#include <fmt/format.h>

#include <cstring>
#include <stdexcept>
#include <unordered_map>

#include "engine/scene/stage.h"

namespace Engine {

// --- how to copy a class, found out once

static void Plan(std::vector<ComponentClass::CopyStep>& steps, const Type& field, uint32_t offset) {
  switch (field.kind) {
    case Kind::Record:
      for (const Field& inner : field.Fields()) Plan(steps, *inner.type, offset + inner.offset);
      break;
    case Kind::Bool:
    case Kind::Whole:
    case Kind::Float:
    case Kind::Double:
    case Kind::Enum:
      // A step without a type is a plain memcpy, and plain fields that touch share one: floats at
      // 8 and 12 become a single step at 8 of 8 bytes. A bool at 16 followed by a float at 20
      // leaves a gap, so the float starts a new step.
      if (!steps.empty() && !steps.back().type && steps.back().offset + steps.back().size == offset)
        steps.back().size += field.size;
      else
        steps.push_back({offset, field.size, nullptr});
      break;
    default:
      steps.push_back({offset, field.size, &field});
  }
}

ComponentClass& ComponentClass::Of(const Type& type) {
  static std::unordered_map<const Type*, std::unique_ptr<ComponentClass>> classes;
  // The lookup already adds the entry, so the size taken below counts it and the first class gets
  // 1.
  auto& known = classes[&type];
  if (!known) {
    if (type.IsAbstract()) throw std::logic_error(fmt::format("{} can't be added: it is abstract", type.name));
    known.reset(new ComponentClass{type, int(classes.size()), {}});
    for (const Field& field : type.Fields()) Plan(known->steps, *field.type, field.offset);
  }
  return *known;
}

// --- copying: first all objects and components, then the fields, which may refer to any of them

SceneObject& Stage::Copy(const SceneObject& original) {
  SceneObject& copy = CopyObjects(original);
  // Borrowed without being listed among that parent's children, so that until Attach the copy's
  // world place can be worked out like the original's.
  copy.parent = original.parent;
  CopyFields(original);
  ForgetCopies(original);
  return copy;
}

SceneObject& Stage::CopyObjects(const SceneObject& original) {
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

void Stage::CopyFields(const SceneObject& original) {
  for (Component* component : original.components.items) {
    // Field offsets count from the start of the whole object, which needn't be where its Component
    // part begins; the cast to void* finds that start.
    auto* from = static_cast<char*>(dynamic_cast<void*>(component));
    auto* to = static_cast<char*>(dynamic_cast<void*>(component->copy));
    for (const auto& [offset, size, type] : component->kind->steps) {
      if (!type) {
        std::memcpy(to + offset, from + offset, size);
      } else {
        Engine::Copy(*type, to + offset, from + offset);
        EachReference(*type, to + offset, ReferToCopy);
      }
    }
  }
  for (SceneObject* child : original.children.items) CopyFields(*child);
}

void Stage::ReferToCopy(const Type& type, void* reference) {
  // What lies outside the copied tree has no copy, so a reference to it stays as it is, while one
  // to a copied child moves to the child's copy. An empty reference passes both casts as null and
  // stays empty.
  Object* target = type.target(reference);
  if (auto* object = dynamic_cast<SceneObject*>(target)) {
    if (object->copy) type.refer(reference, object->copy);
  } else if (auto* component = dynamic_cast<Component*>(target)) {
    if (component->copy) type.refer(reference, component->copy);
  }
}

void Stage::ForgetCopies(const SceneObject& original) {
  original.copy = nullptr;
  for (Component* component : original.components.items) component->copy = nullptr;
  for (SceneObject* child : original.children.items) ForgetCopies(*child);
}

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
  Stage::PutAt(copy, home, position, rotation);
  Stage::Attach(copy, home);
  return copy;
}

Component& Counterpart(const Component& original, const SceneObject& copy) {
  const auto& components = original.object->Components();
  // Relies on CopyObjects making components in the original's order: the third of the original
  // answers to index 2 of the copy.
  return *copy.Components()[std::ranges::find(components, &original) - components.begin()];
}

}  // namespace Engine
