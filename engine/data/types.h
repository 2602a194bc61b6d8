// One description per class: its name, its bases and its fields, listed once.
//
//   class Balloon : public Component {
//    public:
//     float lift = 2;
//     Ref<Body> body;
//     DESCRIBE(Balloon, (Component), lift, body)
//   };
//
// and REGISTER(Balloon) in its source file, after including "engine/data/describe.h". Stored files, documents, scenes,
// templates and clones all read this one list: a field that is not in it is neither saved, authored nor cloned.
//
// A record lists every field it has, and a test finds forgotten ones. Components, services and assets may have state
// of their own beside the fields they list.
#pragma once

#include <array>
#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

// The described bases in brackets, then the fields in the order in which they are declared.
#define DESCRIBE(Class, Bases, ...)                                   \
  friend struct ::Engine::Description;                                \
  using DescribedClass = Class;                                       \
  using DescribedBases = ::Engine::ClassList<WITHOUT_BRACKETS Bases>; \
  template <class List>                                               \
  void ListFields(List& list) {                                       \
    list.Add(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__);                \
  }
#define WITHOUT_BRACKETS(...) __VA_ARGS__

namespace Engine {

struct Description;
template <class... Class>
struct ClassList {};
struct Type;  // describe.h shows what is in it

// The root of everything that is made by its class name: records, settings, scene objects and components.
class Object {
 public:
  virtual ~Object() = default;
};

// What has a file of its own: pictures, materials, settings. Everyone who uses it shares it, clones too.
class Asset : public Object {};

// The description of a class; fails for one that wasn't registered.
const Type& TypeOf(const std::type_info& type);
inline const Type& TypeOf(const Object& object) { return TypeOf(typeid(object)); }
template <class T>
const Type& TypeOf() {
  static const Type& type = TypeOf(typeid(T));
  return type;
}

// By simple name ("Balloon") or full name ("Talvero.Balloon"); nullptr when there is none.
const Type* FindType(std::string_view name);

std::string_view SimpleName(const Type& type);

// Whether a class is another one or derived from it; interfaces count, and needn't be registered.
bool IsA(const Type& type, const std::type_info& base);
bool IsA(const Type& type, const Type& base);

// A new object of a registered class.
std::unique_ptr<Object> Create(const Type& type);

// The same for any classes, registered or not.
bool DerivesFrom(const std::type_info& type, const std::type_info& base);
std::vector<const std::type_info*> BasesOf(const std::type_info& type);  // those it names itself, unless private

// The simple name of any class, registered or not: "Balloon".
std::string SimpleNameOf(const std::type_info& type);
template <class T>
std::string SimpleNameOf() {
  return SimpleNameOf(typeid(T));
}

// The declared names of an enumeration (BOOST_DESCRIBE_ENUM or BOOST_DEFINE_ENUM_CLASS), in declared order.
struct EnumValue {
  std::string_view name;
  int64_t number;
};
template <class Enum>
std::span<const EnumValue> EnumValues() {
  static constexpr auto values = []<template <class...> class List, class... Value>(List<Value...>) {
    return std::array<EnumValue, sizeof...(Value)>{EnumValue{Value::name, static_cast<int64_t>(Value::value)}...};
  }(boost::describe::describe_enumerators<Enum>());
  return values;
}

// A value's declared name; a value without one gives its number.
std::string NameOf(std::span<const EnumValue> values, int64_t number);
template <class Enum>
requires std::is_enum_v<Enum> std::string NameOf(Enum value) {
  return NameOf(EnumValues<Enum>(), static_cast<int64_t>(value));
}

// The value with a name, or with a number written as text; fails for any other text.
int64_t ParseEnum(std::span<const EnumValue> values, std::string_view text);
template <class Enum>
Enum ParseEnum(std::string_view text) {
  return static_cast<Enum>(ParseEnum(EnumValues<Enum>(), text));
}

// How a value with a text form is stored (dates, ids, versions): specialised beside the value's class.
//
//   template <>
//   struct TextForm<Version> {
//     static std::string Write(const Version& version);
//     static Version Read(std::string_view text);  // fails on anything else
//   };
//
// One that names an asset tells its class with `static const std::type_info& Asset()`: authored files are then checked
// to name such a one. One that names anything else may bring `static void Check(std::string_view text)`, which fails.
template <class T>
struct TextForm;

}  // namespace Engine
