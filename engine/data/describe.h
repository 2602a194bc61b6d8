// What is known of a type while the game runs, and how a class gets there: REGISTER(Class) in its source file.
#pragma once

#include <boost/config/helper_macros.hpp>
#include <charconv>
#include <concepts>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/data/types.h"
#include "engine/math.h"
#include "engine/scene/layers.h"
#include "engine/scene/ref.h"
#include "engine/time.h"

#define REGISTER(...) \
  static const bool BOOST_JOIN(registered, __COUNTER__) = ::Engine::Description::Register<__VA_ARGS__>(__FILE__);

// A small value without DESCRIBE, by the names and places of its fields. It may be authored as a list: [1, 2].
//   REGISTER_PLAIN("x, y", &Vec2::x, &Vec2::y)
#define REGISTER_PLAIN(...) \
  static const bool BOOST_JOIN(registered, __COUNTER__) = ::Engine::Description::RegisterPlain(__FILE__, __VA_ARGS__);

namespace Engine {

class Component;
class Json;

enum class Kind : uint8_t {
  Unknown,  // a class that wasn't registered
  Bool,
  Whole,  // whole numbers of all sizes
  Float,
  Double,
  Text,
  Enum,
  Value,      // a value with a text form, such as a date
  Names,      // a set of names, such as those of layers
  Record,     // a class with fields
  List,       // std::vector
  Map,        // std::map by text, number or enumeration
  Optional,   // std::optional
  Shared,     // std::shared_ptr to a record or an asset, of the declared class or one derived from it
  Reference,  // Ref to a scene object or component
};

// The hooks of Component that a class overrides, as bits of Type::hooks.
enum Hook : uint32_t {
  HookStart = 1 << 0,
  HookUpdate = 1 << 1,
  HookLateUpdate = 1 << 2,
  HookFixedUpdate = 1 << 3,
  HookContactBegin = 1 << 4,
  HookContactStay = 1 << 5,
  HookContactEnd = 1 << 6,
  HookTriggerEnter = 1 << 7,
  HookTriggerExit = 1 << 8,
  HookPointer = 1 << 9,  // any of them
  HookPointerDrag = 1 << 10,
};

struct FieldList;

struct Field {
  std::string_view name;
  const Type* type;
  uint32_t offset;  // from the start of the object's own class

  void* In(void* object) const { return static_cast<char*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

// Pointers to values are untyped here: each must point to a value of exactly this type.
struct Type {
  Kind kind = Kind::Unknown;
  const std::type_info* info = nullptr;
  uint32_t size = 0, alignment = 1;

  // --- classes
  std::string name;      // "Balloon"
  std::string fullName;  // "Talvero.Balloon"
  std::string package;   // "commons": the folder it is registered in
  uint32_t hooks = 0;    // which hooks a component overrides
  // Names from another form of the record, and the field each one stands for; empty: an object that holds the fields.
  std::span<const std::pair<std::string_view, std::string_view>> otherNames;
  bool fromList = false;      // authored files may write it as the list of its fields: [1, 2]
  bool mayBeMissing = false;  // authored lists of it may have empty places: null

  const std::vector<Field>& Fields() const;  // those of its bases first; none for an abstract class
  const Field* FindField(std::string_view name) const;
  void* New() const;          // a new value; nullptr for an abstract class
  const void* Fresh() const;  // one such value, the source of defaults
  bool IsAbstract() const { return !construct; }

  void (*construct)(void* memory) = nullptr;
  void (*destroy)(void* value) = nullptr;      // without freeing its memory
  Object* (*asObject)(void* value) = nullptr;  // for classes derived from Object
  std::function<void(void* value, FieldList& list)> listFields;
  Json (*toJson)(const Object& object) = nullptr;  // a JSON form of its own
  std::shared_ptr<Object> (*fromJson)(const Json& json) = nullptr;

  // --- plain values
  void (*assign)(void* to, const void* from) = nullptr;
  bool (*equal)(const void* a, const void* b) = nullptr;  // of a value with a text form
  const std::type_info* asset = nullptr;                  // that such a value must name
  void (*check)(std::string_view text) = nullptr;         // fails when it names nothing that there is
  bool isSigned = false;                                  // whole numbers and enumerations
  std::span<const EnumValue> values;                      // names of an enumeration
  std::string (*toText)(const void* value) = nullptr;
  void (*fromText)(void* value, std::string_view text) = nullptr;  // a record may have it too: "#ff8800"

  std::vector<std::string> (*toNames)(const void* value) = nullptr;
  void (*addName)(void* value, std::string_view name) = nullptr;

  // --- lists, maps, optional values; and what is shared or referred to
  const Type* element = nullptr;
  const Type* key = nullptr;  // of a map
  size_t (*count)(const void* value) = nullptr;
  void (*resize)(void* value, size_t count) = nullptr;        // 0 empties a map too; an optional value has 0 or 1
  void* (*at)(const void* value, size_t index) = nullptr;     // not of a map
  void* (*atKey)(void* map, std::string_view key) = nullptr;  // made when missing
  void (*each)(const void* map, const std::function<void(const std::string& key, void* element)>& visit) = nullptr;

  Object* (*target)(const void* pointer) = nullptr;  // of a shared pointer or reference; nullptr: none
  bool (*share)(void* pointer, const std::shared_ptr<Object>& object) = nullptr;  // false when its class doesn't fit
  bool (*refer)(void* reference, Object* object) = nullptr;                       // the same

 private:
  friend struct Description;
  mutable std::vector<Field> fields;
  mutable void* fresh = nullptr;
  mutable bool listed = false;
};

// The description of any type that a field can have.
template <class T>
const Type& ValueType();

// Copies a value whole: records within it are copied too, assets and references stay the same.
void Copy(const Type& type, void* to, const void* from);

// Whether two values are the same, records within them compared by their fields.
bool Same(const Type& type, const void* a, const void* b);

// Every Ref within a value, however deep.
void EachReference(const Type& type, void* value, const std::function<void(const Type& type, void* reference)>& visit);

// The first byte of a record that its constructor writes and no listed field covers: a field was forgotten. -1: none.
int FindForgottenByte(const Type& type);

std::vector<const Type*> AllTypes();  // that are registered, by full name

// --- How the above is filled

// Collects what DESCRIBE lists.
struct FieldList {
  std::vector<Field>& fields;
  const void* object;

  void Add(std::string_view) {}
  template <class... T>
  void Add(std::string_view names, const T&... values) {
    const std::pair<const Type*, const void*> own[] = {{&ValueType<T>(), &values}...};
    AddNamed(names, own);
  }
  void AddNamed(std::string_view names, std::span<const std::pair<const Type*, const void*>> own);
};

struct Description {
  template <class T>
  static bool Register(const char* file) {
    static_assert(std::is_same_v<T, typename T::DescribedClass>, "the class has no DESCRIBE of its own");
    Type& type = Declare<T>(file);
    type.listFields = [](void* value, FieldList& list) { ListFields(*static_cast<T*>(value), list); };
    if constexpr (std::is_base_of_v<Object, T>)
      type.asObject = [](void* value) -> Object* { return static_cast<T*>(value); };
    if constexpr (requires { &T::ToJson, &T::FromJson; }) {
      type.toJson = [](const Object& object) { return dynamic_cast<const T&>(object).ToJson(); };
      type.fromJson = [](const Json& json) -> std::shared_ptr<Object> { return T::FromJson(json); };
    }
    if constexpr (requires { T::OtherNames; }) type.otherNames = T::OtherNames;
    if constexpr (requires { T::MayBeMissing; }) type.mayBeMissing = T::MayBeMissing;
    if constexpr (std::is_base_of_v<Component, T>) type.hooks = OverriddenHooks<T, Component>();
    return true;
  }

  template <class T, class... Member>
  static bool RegisterPlain(const char* file, const char* names, Member T::*... members) {
    Type& type = Declare<T>(file);
    type.fromList = true;
    type.listFields = [=](void* value, FieldList& list) { list.Add(names, static_cast<T*>(value)->*members...); };
    if constexpr (requires { T::FromText; })
      type.fromText = [](void* value, std::string_view text) { *static_cast<T*>(value) = T::FromText(text); };
    return true;
  }

  // The entry of a class, registered or not yet.
  static Type& Entry(const std::type_info& info);

 private:
  static void SetRegistered(Type& type, const char* file);

  template <class T>
  static Type& Declare(const char* file) {
    Type& type = Entry(typeid(T));
    SetRegistered(type, file);
    type.kind = Kind::Record;
    type.size = sizeof(T);
    type.alignment = alignof(T);
    type.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
    if constexpr (!std::is_abstract_v<T>) type.construct = [](void* memory) { new (memory) T; };
    return type;
  }

  template <class T>
  static void ListFields(T& value, FieldList& list) {
    ListBases(value, list, typename T::DescribedBases());
    value.T::ListFields(list);
  }
  template <class T, class... Base>
  static void ListBases(T& value, FieldList& list, ClassList<Base...>) {
    (ListFields<Base>(value, list), ...);
  }

  template <class T, class Base>
  static constexpr uint32_t OverriddenHooks() {
    auto overrides = []<class Own, class Inherited>(Own, Inherited) { return !std::is_same_v<Own, Inherited>; };
    uint32_t hooks = 0;
    if (overrides(&T::OnStart, &Base::OnStart)) hooks |= HookStart;
    if (overrides(&T::Update, &Base::Update)) hooks |= HookUpdate;
    if (overrides(&T::LateUpdate, &Base::LateUpdate)) hooks |= HookLateUpdate;
    if (overrides(&T::FixedUpdate, &Base::FixedUpdate)) hooks |= HookFixedUpdate;
    if (overrides(&T::OnContactBegin, &Base::OnContactBegin)) hooks |= HookContactBegin;
    if (overrides(&T::OnContactStay, &Base::OnContactStay)) hooks |= HookContactStay;
    if (overrides(&T::OnContactEnd, &Base::OnContactEnd)) hooks |= HookContactEnd;
    if (overrides(&T::OnTriggerEnter, &Base::OnTriggerEnter)) hooks |= HookTriggerEnter;
    if (overrides(&T::OnTriggerExit, &Base::OnTriggerExit)) hooks |= HookTriggerExit;
    if (overrides(&T::OnPointerDown, &Base::OnPointerDown) || overrides(&T::OnPointerUp, &Base::OnPointerUp) ||
        overrides(&T::OnPointerClick, &Base::OnPointerClick) || overrides(&T::OnPointerEnter, &Base::OnPointerEnter) ||
        overrides(&T::OnPointerExit, &Base::OnPointerExit))
      hooks |= HookPointer;
    if (overrides(&T::OnPointerDrag, &Base::OnPointerDrag)) hooks |= HookPointer | HookPointerDrag;
    return hooks;
  }
};

template <>
struct TextForm<DateTime> {
  static std::string Write(DateTime time) { return ToText(time); }
  static DateTime Read(std::string_view text) { return ParseDateTime(text); }
};
template <>
struct TextForm<TimeSpan> {
  static std::string Write(TimeSpan span) { return ToText(span); }
  static TimeSpan Read(std::string_view text) { return ParseTimeSpan(text); }
};

// One overload for each kind of value; the pointer only picks the overload.
inline void Describe(Type& type, bool*) { type.kind = Kind::Bool; }
inline void Describe(Type& type, float*) { type.kind = Kind::Float; }
inline void Describe(Type& type, double*) { type.kind = Kind::Double; }
inline void Describe(Type& type, std::string*) { type.kind = Kind::Text; }

void Describe(Type& type, LayerMask*);

template <std::integral T>
void Describe(Type& type, T*) {
  type.kind = Kind::Whole;
  type.isSigned = std::is_signed_v<T>;
}

template <class T>
requires std::is_enum_v<T>
void Describe(Type& type, T*) {
  type.kind = Kind::Enum;
  type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
  type.values = EnumValues<T>();
}

template <class T>
requires requires(const T& value) { TextForm<T>::Write(value); }
void Describe(Type& type, T*) {
  type.kind = Kind::Value;
  type.toText = [](const void* value) { return TextForm<T>::Write(*static_cast<const T*>(value)); };
  type.fromText = [](void* value, std::string_view text) { *static_cast<T*>(value) = TextForm<T>::Read(text); };
  type.equal = [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); };
  if constexpr (requires { TextForm<T>::Asset(); }) type.asset = &TextForm<T>::Asset();
  if constexpr (requires { TextForm<T>::Check(""); }) type.check = &TextForm<T>::Check;
}

template <class T>
void Describe(Type& type, std::vector<T>*) {
  static_assert(!std::is_same_v<T, bool>, "a list of bools has no elements to point at: use std::vector<uint8_t>");
  using List = std::vector<T>;
  type.kind = Kind::List;
  type.element = &ValueType<T>();
  type.count = [](const void* value) { return static_cast<const List*>(value)->size(); };
  type.resize = [](void* value, size_t count) { static_cast<List*>(value)->resize(count); };
  type.at = [](const void* value, size_t index) -> void* {
    return const_cast<T*>(&(*static_cast<const List*>(value))[index]);
  };
}

// The keys of maps as text.
inline const std::string& KeyToText(const std::string& key) { return key; }
std::string KeyToText(std::integral auto key) { return std::to_string(key); }
template <class Enum>
requires std::is_enum_v<Enum> std::string KeyToText(Enum key) { return NameOf(key); }

template <class Key>
Key KeyFromText(std::string_view text) {
  if constexpr (std::is_enum_v<Key>) {
    return ParseEnum<Key>(text);
  } else if constexpr (std::is_integral_v<Key>) {
    Key key{};
    auto [end, error] = std::from_chars(text.begin(), text.end(), key);
    if (error == std::errc() && end == text.end()) return key;
    throw std::invalid_argument('"' + std::string(text) + "\" is no whole number that fits here");
  } else {
    return Key(text);
  }
}

template <class Key, class T, class Order>
void Describe(Type& type, std::map<Key, T, Order>*) {
  using Map = std::map<Key, T, Order>;
  type.kind = Kind::Map;
  type.element = &ValueType<T>();
  type.key = &ValueType<Key>();
  type.count = [](const void* value) { return static_cast<const Map*>(value)->size(); };
  type.resize = [](void* value, size_t count) {
    if (count == 0) static_cast<Map*>(value)->clear();
  };
  type.atKey = [](void* map, std::string_view key) -> void* {
    return &(*static_cast<Map*>(map))[KeyFromText<Key>(key)];
  };
  type.each = [](const void* map, const std::function<void(const std::string&, void*)>& visit) {
    for (auto& [key, element] : *static_cast<const Map*>(map)) visit(KeyToText(key), const_cast<T*>(&element));
  };
}

template <class T>
void Describe(Type& type, std::optional<T>*) {
  using Value = std::optional<T>;
  type.kind = Kind::Optional;
  type.element = &ValueType<T>();
  type.count = [](const void* value) -> size_t { return static_cast<const Value*>(value)->has_value(); };
  type.resize = [](void* value, size_t count) {
    auto& optional = *static_cast<Value*>(value);
    if (count == 0)
      optional.reset();
    else if (!optional)
      optional.emplace();
  };
  type.at = [](const void* value, size_t) -> void* { return const_cast<T*>(&**static_cast<const Value*>(value)); };
}

template <class T>
void Describe(Type& type, std::shared_ptr<T>*) {
  type.kind = Kind::Shared;
  type.element = &ValueType<std::remove_const_t<T>>();
  type.target = [](const void* pointer) -> Object* {
    return const_cast<Object*>(dynamic_cast<const Object*>(static_cast<const std::shared_ptr<T>*>(pointer)->get()));
  };
  type.share = [](void* pointer, const std::shared_ptr<Object>& object) {
    auto fitting = std::dynamic_pointer_cast<T>(object);
    if (object && !fitting) return false;
    *static_cast<std::shared_ptr<T>*>(pointer) = std::move(fitting);
    return true;
  };
}

template <class T>
void Describe(Type& type, Ref<T>*) {
  type.kind = Kind::Reference;
  type.element = &ValueType<T>();
  type.target = [](const void* reference) -> Object* {
    return dynamic_cast<Object*>(static_cast<const Ref<T>*>(reference)->TryGet());
  };
  type.refer = [](void* reference, Object* object) {
    auto* fitting = dynamic_cast<T*>(object);
    if (object && !fitting) return false;
    *static_cast<Ref<T>*>(reference) = Ref<T>(fitting);
    return true;
  };
}

template <class T>
const Type& ValueType() {
  if constexpr (requires(Type & type, T * value) { Describe(type, value); }) {
    static const Type type = [] {
      Type type;
      type.info = &typeid(T);
      type.size = sizeof(T);
      type.alignment = alignof(T);
      type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
      Describe(type, static_cast<T*>(nullptr));
      return type;
    }();
    return type;
  } else {  // a class with a description of its own, perhaps in a source file that hasn't registered it yet
    static const Type& type = Description::Entry(typeid(T));
    return type;
  }
}

}  // namespace Engine
