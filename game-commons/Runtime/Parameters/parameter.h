// Numbers, flags and addresses of abilities that skills can change for one hero during a run.
//
//   class SetSpeed : public EffectConfigurationBase {
//    public:
//     Parameter<float, "set_speed_linear_speed"> LinearSpeed;
//
// is authored like any other number. The applier of the effect asks for its value for one hero:
//
//   parameters->Get(hero, effect.LinearSpeed)
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "commons/names.h"
#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Parameters {

// A parameter as readers see it, whichever record it stands in.
template <class T>
struct ConfigurableParameter {
  std::string_view key;  // what operations aim at
  T baseValue{};
};
using BoolParameter = ConfigurableParameter<bool>;
using FloatParameter = ConfigurableParameter<float>;
using IntParameter = ConfigurableParameter<int>;
using TemplateParameter = ConfigurableParameter<AssetReference<SceneObject>>;

// The keys of all parameters in the code. An operation on any other key would change nothing.
struct ParameterKeys {
  static constexpr std::string_view One = "parameter";
  static std::set<std::string_view>& All();
  static bool Has(std::string_view key) { return All().contains(key); }
};
using ParameterKey = Named<ParameterKeys>;

template <size_t size>
struct KeyText {
  char text[size];
  constexpr KeyText(const char (&key)[size]) { std::copy_n(key, size, text); }
};

// A field of a record that is a parameter: its key is part of its type, so that it holds nothing but the authored
// value.
template <class T, KeyText key>
struct Parameter {
  T baseValue{};

  Parameter() = default;
  Parameter(T value) : baseValue(std::move(value)) {}
  operator ConfigurableParameter<T>() const { return {known, baseValue}; }

  friend void Describe(Type& type, Parameter*) {
    type = ValueType<T>();
    type.name = known;
  }

 private:
  static inline const std::string_view known = *ParameterKeys::All().insert(key.text).first;
};

}  // namespace Talvero::Ottrel::Commons::inline Parameters
