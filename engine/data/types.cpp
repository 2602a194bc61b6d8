#include "engine/data/types.h"

#include <cxxabi.h>

#include <charconv>
#include <cstring>
#include <deque>
#include <typeindex>
#include <unordered_map>

#include "engine/data/describe.h"

namespace Engine {
namespace {

// Filled while the program's static values are made, so it must exist before the first of them.
struct Registry {
  std::unordered_map<std::type_index, Type*> byClass;
  std::unordered_map<std::string_view, std::vector<const Type*>> byName;  // simple and full names
};
Registry& Known() {
  static auto& registry = *new Registry;
  return registry;
}

std::string Demangled(const std::type_info& type) {
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : type.name();
}

// Where the last part of a full name starts; namespaces inside template arguments don't count.
size_t SimpleNameStart(std::string_view name) {
  auto end = std::min(name.find('<'), name.size());
  auto separator = name.substr(0, end).rfind("::");
  return separator == std::string_view::npos ? 0 : separator + 2;
}

std::string Dotted(std::string name) {
  for (size_t at = 0; (at = name.find("::", at)) != std::string::npos;) name.replace(at, 2, ".");
  return name;
}

}  // namespace

// --- classes by name and type

Type& Description::Entry(const std::type_info& info) {
  Type*& type = Known().byClass[info];
  if (!type) {
    type = new Type;
    type->info = &info;
    auto name = Demangled(info);
    type->name = name.substr(SimpleNameStart(name));
    type->fullName = Dotted(std::move(name));
  }
  return *type;
}

void Description::SetRegistered(Type& type, const char* file) {
  if (type.kind != Kind::Unknown) throw std::logic_error(type.fullName + " is registered twice");
  std::string_view path = file;
  type.package = path.substr(0, path.find('/'));
  Known().byName[type.name].push_back(&type);
  if (type.fullName != type.name) Known().byName[type.fullName].push_back(&type);
}

const Type& TypeOf(const std::type_info& info) {
  auto found = Known().byClass.find(info);
  if (found == Known().byClass.end() || found->second->kind == Kind::Unknown)
    throw std::logic_error(Dotted(Demangled(info)) + " isn't registered: its source file lacks REGISTER");
  return *found->second;
}

const Type* FindType(std::string_view name) {
  auto found = Known().byName.find(name);
  if (found == Known().byName.end()) return nullptr;
  auto& types = found->second;
  if (types.size() > 1)
    throw std::runtime_error(
        fmt::format("\"{}\" may be {} or {}: write the full name", name, types[0]->fullName, types[1]->fullName));
  return types[0];
}

std::string_view SimpleName(const Type& type) { return type.name; }

std::string SimpleNameOf(const std::type_info& type) {
  auto name = Demangled(type);
  return name.substr(SimpleNameStart(name));
}

std::vector<const std::type_info*> BasesOf(const std::type_info& type) {
  std::vector<const std::type_info*> bases;
  if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) bases.push_back(single->__base_type);
  if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
    for (auto& base : std::span(several->__base_info, several->__base_count))
      if (base.__is_public_p()) bases.push_back(base.__base_type);
  return bases;
}

bool DerivesFrom(const std::type_info& type, const std::type_info& base) {
  if (type == base) return true;
  auto bases = BasesOf(type);
  return std::ranges::any_of(bases, [&](auto* own) { return DerivesFrom(*own, base); });
}

bool IsA(const Type& type, const std::type_info& base) { return DerivesFrom(*type.info, base); }
bool IsA(const Type& type, const Type& base) { return DerivesFrom(*type.info, *base.info); }

std::vector<const Type*> AllTypes() {
  std::vector<const Type*> types;
  for (auto& [info, type] : Known().byClass)
    if (type->kind != Kind::Unknown) types.push_back(type);
  std::ranges::sort(types, [](auto* a, auto* b) { return a->fullName < b->fullName; });
  return types;
}

std::unique_ptr<Object> Create(const Type& type) {
  if (!type.construct || !type.asObject)
    throw std::logic_error(type.fullName + (type.construct ? " doesn't derive from Object" : " is abstract"));
  return std::unique_ptr<Object>(type.asObject(type.New()));
}

// --- fields

void* Type::New() const {
  if (!construct) return nullptr;
  void* memory = ::operator new(size);
  std::memset(memory, 0, size);  // fields without an initial value start at zero
  construct(memory);
  return memory;
}

const void* Type::Fresh() const {
  if (!fresh) fresh = New();
  return fresh;
}

const std::vector<Field>& Type::Fields() const {
  if (!listed && Fresh()) {
    listed = true;
    FieldList list{fields, fresh};
    listFields(fresh, list);
  }
  return fields;
}

const Field* Type::FindField(std::string_view name) const {
  for (auto& field : Fields())
    if (field.name == name) return &field;
  return nullptr;
}

void FieldList::AddNamed(std::string_view names, std::span<const std::pair<const Type*, const void*>> own) {
  for (auto [type, value] : own) {
    auto end = std::min(names.find(','), names.size());
    const uint32_t offset = static_cast<const char*>(value) - static_cast<const char*>(object);
    const Field field{names.substr(0, end), type, offset};
    // A virtual base is listed by each class that derives from it.
    auto same = [&](auto& other) { return other.name == field.name && other.offset == offset; };
    if (std::ranges::none_of(fields, same)) fields.push_back(field);
    names.remove_prefix(std::min(names.find_first_not_of(", ", end), names.size()));
  }
}

int FindForgottenByte(const Type& type) {
  // The constructor wrote whatever two values have in common though their memory was filled differently.
  std::vector<uint64_t> first(type.size / 8 + 1, 0x5555555555555555), second(first.size(), 0xAAAAAAAAAAAAAAAA);
  type.construct(first.data());
  type.construct(second.data());

  std::vector<bool> known(type.size);
  for (auto& field : type.Fields()) std::fill_n(known.begin() + field.offset, field.type->size, true);
  // Pointers to its virtual functions lie in one table, close together.
  for (size_t i = 0; type.asObject && i < type.size / 8; i++)
    if (std::max(first[i], first[0]) - std::min(first[i], first[0]) < 0x10000)
      std::fill_n(known.begin() + i * 8, 8, true);

  auto *a = reinterpret_cast<const char*>(first.data()), *b = reinterpret_cast<const char*>(second.data());
  int forgotten = -1;
  for (int i = 0, size = type.size; i < size && forgotten < 0; i++)
    if (!known[i] && a[i] == b[i]) forgotten = i;
  type.destroy(first.data());
  type.destroy(second.data());
  return forgotten;
}

// --- values

void Copy(const Type& type, void* to, const void* from) {
  switch (type.kind) {
    case Kind::Record:
      for (auto& field : type.Fields()) Copy(*field.type, field.In(to), field.In(from));
      break;
    case Kind::List:
    case Kind::Optional: {
      auto count = type.count(from);
      type.resize(to, count);
      for (size_t i = 0; i < count; i++) Copy(*type.element, type.at(to, i), type.at(from, i));
      break;
    }
    case Kind::Map:
      type.resize(to, 0);
      type.each(from,
                [&](const std::string& key, void* element) { Copy(*type.element, type.atKey(to, key), element); });
      break;
    case Kind::Shared: {
      auto* object = type.target(from);
      if (!object || dynamic_cast<Asset*>(object)) {
        type.assign(to, from);
        break;
      }
      auto& record = TypeOf(*object);
      std::shared_ptr<Object> copy = Create(record);
      Copy(record, dynamic_cast<void*>(copy.get()), dynamic_cast<void*>(object));
      type.share(to, copy);
      break;
    }
    default:
      type.assign(to, from);
  }
}

bool Same(const Type& type, const void* a, const void* b) {
  switch (type.kind) {
    case Kind::Text:
      return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
    case Kind::Value:
      return type.equal(a, b);
    case Kind::Record:
      for (auto& field : type.Fields())
        if (!Same(*field.type, field.In(a), field.In(b))) return false;
      return true;
    case Kind::List:
    case Kind::Optional: {
      auto count = type.count(a);
      if (count != type.count(b)) return false;
      for (size_t i = 0; i < count; i++)
        if (!Same(*type.element, type.at(a, i), type.at(b, i))) return false;
      return true;
    }
    case Kind::Map: {
      if (type.count(a) != type.count(b)) return false;
      std::vector<std::pair<std::string, void*>> others;
      type.each(b, [&](const std::string& key, void* element) { others.emplace_back(key, element); });
      size_t next = 0;
      bool same = true;
      type.each(a, [&](const std::string& key, void* element) {
        auto& [otherKey, other] = others[next++];
        same = same && key == otherKey && Same(*type.element, element, other);
      });
      return same;
    }
    case Kind::Shared:
    case Kind::Reference: {
      auto *left = type.target(a), *right = type.target(b);
      if (left == right) return true;
      if (!left || !right || type.kind == Kind::Reference || typeid(*left) != typeid(*right)) return false;
      auto& record = TypeOf(*left);
      return Same(record, dynamic_cast<void*>(left), dynamic_cast<void*>(right));
    }
    default:  // numbers; compared as stored, so that -0 isn't 0
      return std::memcmp(a, b, type.size) == 0;
  }
}

void EachReference(const Type& type, void* value, const std::function<void(const Type&, void*)>& visit) {
  switch (type.kind) {
    case Kind::Reference:
      return visit(type, value);
    case Kind::Record:
      for (auto& field : type.Fields()) EachReference(*field.type, field.In(value), visit);
      break;
    case Kind::List:
    case Kind::Optional:
      for (size_t i = 0, count = type.count(value); i < count; i++)
        EachReference(*type.element, type.at(value, i), visit);
      break;
    case Kind::Map:
      type.each(value, [&](const std::string&, void* element) { EachReference(*type.element, element, visit); });
      break;
    case Kind::Shared:
      if (auto* object = type.target(value); object && !dynamic_cast<Asset*>(object))
        EachReference(TypeOf(*object), dynamic_cast<void*>(object), visit);
      break;
    default:
      break;
  }
}

// --- enumerations

std::string NameOf(std::span<const EnumValue> values, int64_t number) {
  for (auto& value : values)
    if (value.number == number) return std::string(value.name);
  return std::to_string(number);
}

int64_t ParseEnum(std::span<const EnumValue> values, std::string_view text) {
  for (auto& value : values)
    if (value.name == text) return value.number;
  int64_t number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error == std::errc() && end == text.data() + text.size()) return number;
  std::string names;
  for (auto& value : values) names += (names.empty() ? "" : ", ") + std::string(value.name);
  throw std::runtime_error(fmt::format("\"{}\" is none of {}", text, names));
}

// --- the engine's own plain values

REGISTER_PLAIN("x, y", &Vec2::x, &Vec2::y)
REGISTER_PLAIN("x, y, z", &Vec3::x, &Vec3::y, &Vec3::z)
REGISTER_PLAIN("x, y, z, w", &Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w)
REGISTER_PLAIN("min, max", &Box::min, &Box::max)
REGISTER_PLAIN("r, g, b, a", &Color::r, &Color::g, &Color::b, &Color::a)

}  // namespace Engine
