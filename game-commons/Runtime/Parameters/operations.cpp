#include "game-commons/Runtime/Parameters/operations.h"

#include <cfloat>

namespace Talvero::Ottrel::Commons::inline Parameters {

// Filled while the program's static values are made.
std::set<std::string_view>& ParameterKeys::All() {
  static auto& keys = *new std::set<std::string_view>;
  return keys;
}

template <class T>
constexpr bool IsNumber = !std::is_same_v<T, bool> && !std::is_same_v<T, AssetReference<SceneObject>>;

[[noreturn]] static void FailForType(OperationType type, const char* kind) {
  throw std::invalid_argument(fmt::format("Operation type {} is not supported for {} parameters.", NameOf(type), kind));
}

// Whole numbers wrap around instead of failing.
static int Wrapped(int64_t number) { return static_cast<int>(static_cast<uint32_t>(number)); }

static float Sum(float a, float b) { return a + b; }
static int Sum(int a, int b) { return Wrapped(int64_t(a) + b); }
static Vec2 Sum(Vec2 a, Vec2 b) { return a + b; }
static Vec3 Sum(Vec3 a, Vec3 b) { return a + b; }
static glm::ivec2 Sum(glm::ivec2 a, glm::ivec2 b) { return {Sum(a.x, b.x), Sum(a.y, b.y)}; }

static int Product(int a, int b) { return Wrapped(int64_t(a) * b); }

static float Relative(float base, float value) { return (value + 1) * base; }
static int Relative(int base, int value) { return Sum(base, Product(base, value)); }
static Vec2 Relative(Vec2 base, Vec2 value) { return base * (value + 1.0f); }
static Vec3 Relative(Vec3 base, Vec3 value) { return base * (value + 1.0f); }
// Pairs of whole numbers are multiplied by the value itself.
static glm::ivec2 Relative(glm::ivec2 base, glm::ivec2 value) {
  return {Product(base.x, value.x), Product(base.y, value.y)};
}

template <class T>
T ParameterOperation<T>::Apply(const T& baseValue) const {
  if (type == OperationType::Set) return value;
  if constexpr (IsNumber<T>) {
    if (type == OperationType::Add) return Sum(baseValue, value);
    if (type == OperationType::AddRelative) return Relative(baseValue, value);
    throw std::invalid_argument(fmt::format("Operation type {} is not supported.", NameOf(type)));
  } else {
    FailForType(type, std::is_same_v<T, bool> ? "boolean" : "string");
  }
}

template <class T>
std::shared_ptr<BaseParameterOperation> ParameterOperation<T>::Combine(const BaseParameterOperation& other) const {
  const auto* same = dynamic_cast<const ParameterOperation*>(&other);
  if (!same || same->type != type)
    throw std::invalid_argument(fmt::format("Cannot combine operations of different types: {} and {}",
                                            SimpleName(TypeOf(*this)), SimpleName(TypeOf(other))));
  auto both = MakeAnother();
  both->key = same->key;
  both->type = type;
  both->value = same->value;
  if constexpr (IsNumber<T>)
    if (type != OperationType::Set) both->value = Sum(same->value, value);
  if constexpr (std::is_same_v<T, float>) both->value = std::clamp(both->value, -FLT_MAX, FLT_MAX);
  return both;
}

void OperationCollection::AddOperation(std::shared_ptr<BaseParameterOperation> operation) {
  auto& list = Operations[operation->key];
  if (operation->type == OperationType::Set) list.clear();
  const auto held = std::ranges::find_if(list, [&](auto& other) { return other->type == operation->type; });
  if (held == list.end())
    list.push_back(std::move(operation));
  else
    *held = (*held)->Combine(*operation);
  std::ranges::stable_sort(list, [](auto& a, auto& b) { return a->type < b->type; });
}

template <class T>
static const char* KindOf() {
  if constexpr (std::is_same_v<T, bool>) return "bool";
  if constexpr (std::is_same_v<T, float>) return "float";
  if constexpr (std::is_same_v<T, int>) return "int";
  if constexpr (std::is_same_v<T, AssetReference<SceneObject>>) return "string";
  if constexpr (std::is_same_v<T, Vec2>) return "Vector2";
  if constexpr (std::is_same_v<T, glm::ivec2>) return "Vector2Int";
  return "Vector3";
}

template <class T>
T OperationCollection::Operate(const ConfigurableParameter<T>& parameter) const {
  T value = parameter.baseValue;
  const auto found = Operations.find(parameter.key);
  if (found == Operations.end()) return value;
  for (const auto& operation : found->second) {
    const auto* fitting = dynamic_cast<const ParameterOperation<T>*>(operation.get());
    if (!fitting)
      throw std::logic_error(
          fmt::format("Operation for key {} is not compatible with type {}.", parameter.key, KindOf<T>()));
    value = fitting->Apply(value);
  }
  return value;
}

template class ParameterOperation<bool>;
template class ParameterOperation<float>;
template class ParameterOperation<int>;
template class ParameterOperation<AssetReference<SceneObject>>;
template class ParameterOperation<Vec2>;
template class ParameterOperation<glm::ivec2>;
template class ParameterOperation<Vec3>;
template bool OperationCollection::Operate(const ConfigurableParameter<bool>&) const;
template float OperationCollection::Operate(const ConfigurableParameter<float>&) const;
template int OperationCollection::Operate(const ConfigurableParameter<int>&) const;
template AssetReference<SceneObject> OperationCollection::Operate(const TemplateParameter&) const;
template Vec2 OperationCollection::Operate(const ConfigurableParameter<Vec2>&) const;
template glm::ivec2 OperationCollection::Operate(const ConfigurableParameter<glm::ivec2>&) const;
template Vec3 OperationCollection::Operate(const ConfigurableParameter<Vec3>&) const;

REGISTER(BoolParameterOperation)
REGISTER(FloatParameterOperation)
REGISTER(IntParameterOperation)
REGISTER(StringParameterOperation)
REGISTER(Vector2ParameterOperation)
REGISTER(Vector2IntParameterOperation)
REGISTER(Vector3ParameterOperation)
REGISTER(BaseParameterOperation)
REGISTER(OperationCollection)
REGISTER_PLAIN("x, y", &glm::ivec2::x, &glm::ivec2::y)

}  // namespace Talvero::Ottrel::Commons::inline Parameters
