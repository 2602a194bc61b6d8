// JSON: as a value to look into, and as the stored or authored form of any described type.
#pragma once

#include <variant>

#include "engine/data/describe.h"

namespace Engine {

// A JSON value. It remembers where it was read, so that an error can tell the place.
class Json {
 public:
  struct Member;
  using List = std::vector<Json>;
  using Members = std::vector<Member>;  // in the order of the text

  Json(std::nullptr_t = nullptr);
  Json(bool value);
  Json(std::integral auto number);
  Json(double number);
  Json(std::string text);
  Json(std::string_view text);
  Json(const char* text);
  Json(List list);
  Json(Members members);

  // Stored or received text. Fails when it is malformed; a whole text may be no deeper than 200 lists and objects.
  static Json Parse(std::string_view text);
  // Authored text may have comments and must not repeat a name.
  static Json ParseAuthored(std::string_view text, std::string_view file);

  std::string Print() const;  // without blanks, on one line

  bool IsNull() const { return value.index() == 0; }
  bool IsText() const { return std::holds_alternative<std::string>(value); }
  bool IsList() const { return std::holds_alternative<List>(value); }
  bool IsObject() const { return std::holds_alternative<Members>(value); }

  // What it holds; fails when that is something else.
  bool AsBool() const;
  int64_t AsWhole() const;
  uint64_t AsUnsigned() const;
  double AsNumber() const;
  const std::string& AsText() const;
  const List& AsList() const;
  const Members& AsObject() const;
  template <class T>
  T As() const;  // any described type, read from its stored form

  // A member of an object. Find gives nullptr when there is none, the brackets fail.
  const Json* Find(std::string_view name) const;
  const Json& operator[](std::string_view name) const;

  bool IsAuthored() const { return file; }
  std::string Place() const;                               // "rooms/castle.json:12"
  [[noreturn]] void Fail(std::string_view message) const;  // throws an error that starts with the place

 private:
  friend class JsonBuilder;
  friend class JsonWriter;
  // Whole numbers are signed wherever they fit.
  std::variant<std::monostate, bool, int64_t, uint64_t, double, std::string, List, Members> value;
  uint32_t file = 0, line = 0;
};

struct Json::Member {
  std::string name;
  Json value;
};

inline Json::Json(std::nullptr_t) {}
inline Json::Json(bool value) : value(value) {}
inline Json::Json(std::integral auto number) {
  if (std::in_range<int64_t>(number))
    value = static_cast<int64_t>(number);
  else
    value = static_cast<uint64_t>(number);
}
inline Json::Json(double number) : value(number) {}
inline Json::Json(std::string text) : value(std::move(text)) {}
inline Json::Json(std::string_view text) : value(std::string(text)) {}
inline Json::Json(const char* text) : value(std::string(text)) {}
inline Json::Json(List list) : value(std::move(list)) {}
inline Json::Json(Members members) : value(std::move(members)) {}

// --- The stored form of a described value
//
// One line without blanks. A member equal to the same field of a fresh record is left out, and reading keeps what a
// fresh record has. Where the class differs from the declared one, "$type" comes first: "Talvero.Balloon, commons".
// Unknown members are skipped.
//
// A class with `Json ToJson() const` and `static std::shared_ptr<Class> FromJson(const Json&)` brings a form of its own
// for all places that hold a shared_ptr to it, or to a class derived from it.

std::string WriteJson(const Type& type, const void* value);
template <class T>
std::string WriteJson(const T& value) {
  return WriteJson(ValueType<T>(), &value);
}
// With all of its members: for others, who don't know what a fresh record holds.
std::string WriteWholeJson(const Type& type, const void* value);

void ReadJson(const Type& type, void* value, const Json& json);
template <class T>
T Json::As() const {
  T value{};
  ReadJson(ValueType<T>(), &value, *this);
  return value;
}
// An empty text gives an empty value.
template <class T>
T ReadJson(std::string_view text) {
  return text.empty() ? T{} : Json::Parse(text).As<T>();
}

// --- The authored form
//
// The same, but strict: an unknown member or a wrong type is an error that tells file, line and path. "$type" may be
// the simple name of the class. A text in place of a reference or an asset names it, and `resolve` finds it; it also
// judges the names that values with a text form keep.

using Resolve = std::function<void(const Json& text, const Type& type, void* pointer)>;

// Sets the fields that an object names and leaves the others.
void ReadAuthored(const Type& type, void* value, const Json& json, const Resolve& resolve);

// What refers to no object or asset: lists of definitions, tables of prices.
template <class T>
T ReadAuthored(const Json& json) {
  T value{};
  ReadAuthored(ValueType<T>(), &value, json,
               [](const Json& text, const Type&, void*) { text.Fail("nothing can be referred to here"); });
  return value;
}

}  // namespace Engine
