#include "commons/Runtime/Utilities/type-extensions.h"

namespace Talvero::Commons {

template <class Fits>
static std::vector<const Type*> Filtered(Fits fits) {
  std::vector<const Type*> types = AllTypes();
  std::erase_if(types, [&](const Type* type) { return !fits(*type); });
  return types;
}

template <class Fits>
static std::vector<TypeExtensions::FieldsOfClass> FilteredFields(Fits fits) {
  std::vector<TypeExtensions::FieldsOfClass> found;
  for (const Type* type : AllTypes()) {
    TypeExtensions::FieldsOfClass own{type, {}};
    for (const Field& field : type->Fields())
      if (fits(*field.type)) own.fields.push_back(&field);
    if (!own.fields.empty()) found.push_back(std::move(own));
  }
  return found;
}

std::vector<const Type*> TypeExtensions::GetTypes(const std::type_info& base) {
  return Filtered([&](const Type& type) { return !type.IsAbstract() && IsA(type, base); });
}

std::vector<const Type*> TypeExtensions::GetTypesWithAttribute(const std::type_info& mark) {
  return Filtered([&](const Type& type) { return IsA(type, mark); });
}

std::vector<TypeExtensions::FieldsOfClass> TypeExtensions::GetFieldsWithAttributes(const std::type_info& mark) {
  return FilteredFields([&](const Type& type) {
    const Type* marked = &type;
    while (marked->element) marked = marked->element;
    return IsA(*marked, mark);
  });
}

std::vector<TypeExtensions::FieldsOfClass> TypeExtensions::GetFieldsOfType(const std::type_info& wanted) {
  return FilteredFields([&](const Type& type) {
    const bool pointsElsewhere = type.kind == Kind::Shared || type.kind == Kind::Reference;
    return IsA(pointsElsewhere ? *type.element : type, wanted);
  });
}

}  // namespace Talvero::Commons
