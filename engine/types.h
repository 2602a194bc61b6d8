// One description per class: its name, its bases and its fields, listed once.
//
//   class Balloon : public Component {
//    public:
//     float lift = 2;
//     Ref<Body> body;
//     DESCRIBE(Balloon, (Component), lift, body)
//   };
//
// and REGISTER(Balloon) in its source file, after including "engine/describe.h". Stored files, documents, scenes,
// templates and clones all read this one list: a field that is not in it is neither saved, authored nor cloned.
#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

// Bases in brackets; up to 51 fields in the order in which they are declared.
#define DESCRIBE(Class, Bases, ...) BOOST_DESCRIBE_CLASS(Class, Bases, (__VA_ARGS__), (), ())

namespace Engine {

// The root of everything that is made by its class name: records, settings, scene objects and components.
class Object {
 public:
  virtual ~Object() = default;
};

struct Type;  // describe.h shows what is in it

// The description of a class; fails for one that nobody registered.
const Type& TypeOf(const std::type_info& type);
inline const Type& TypeOf(const Object& object) { return TypeOf(typeid(object)); }
template <class T>
const Type& TypeOf() {
  static const Type& type = TypeOf(typeid(T));
  return type;
}

// By simple name ("Balloon") or full name ("Talvero::Balloon"); nullptr when there is none.
const Type* FindType(std::string_view name);

std::string_view SimpleName(const Type& type);
bool IsA(const Type& type, const Type& base);

// The simple name of any class, registered or not: "Balloon".
std::string SimpleNameOf(const std::type_info& type);
template <class T>
std::string SimpleNameOf() {
  return SimpleNameOf(typeid(T));
}

// A value's declared name; a value without one gives its number.
template <class Enum>
std::string NameOf(Enum value);

}  // namespace Engine
