// Questions about the game's own classes: all that are registered, by name. What marks a class or a field is a class as
// well: a base without members, or the field's own, such as the names in authored files.
#pragma once

#include "commons/talvero.h"
#include "engine/data/describe.h"

namespace Talvero::Commons::TypeExtensions {

struct FieldsOfClass {
  const Type* type;
  std::vector<const Field*> fields;
};

std::vector<const Type*> GetTypes(const std::type_info& base);
std::vector<const Type*> GetTypesWithAttribute(const std::type_info& mark);
std::vector<FieldsOfClass> GetFieldsWithAttributes(const std::type_info& mark);
std::vector<FieldsOfClass> GetFieldsOfType(const std::type_info& type);

template <class T>
std::vector<const Type*> GetTypes() {  // that can be made; it may be one itself
  return GetTypes(typeid(T));
}
template <class TAttribute>
std::vector<const Type*> GetTypesWithAttribute() {  // abstract ones, too
  return GetTypesWithAttribute(typeid(TAttribute));
}
template <class TAttribute>
std::vector<FieldsOfClass> GetFieldsWithAttributes() {  // also lists and maps of what is marked
  return GetFieldsWithAttributes(typeid(TAttribute));
}
template <class T>
std::vector<FieldsOfClass> GetFieldsOfType() {  // that hold such a thing, share it or refer to it
  return GetFieldsOfType(typeid(T));
}

}  // namespace Talvero::Commons::TypeExtensions
