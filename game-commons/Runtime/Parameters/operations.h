// What skills do to parameters. Operations last for a run and are stored with it.
#pragma once

#include <map>
#include <memory>

#include "game-commons/Runtime/Parameters/parameter.h"

namespace Talvero::Ottrel::Commons::inline Parameters {

// AddRelative 0.5 gives half as much again. Once one is set, nothing else counts.
BOOST_DEFINE_ENUM_CLASS(OperationType, Add, AddRelative, Set)

class BaseParameterOperation : public Object {
 public:
  OperationType type = OperationType::Add;
  ParameterKey key;  // of the parameters it changes

  // Both as one; neither changes. Fails for two of different types.
  virtual std::shared_ptr<BaseParameterOperation> Combine(const BaseParameterOperation& other) const = 0;

  DESCRIBE(BaseParameterOperation, (), type, key)
};

template <class T>
class ParameterOperation : public BaseParameterOperation {
 public:
  T value{};

  T Apply(const T& baseValue) const;
  std::shared_ptr<BaseParameterOperation> Combine(const BaseParameterOperation& other) const override;

  DESCRIBE(ParameterOperation, (BaseParameterOperation), value)

 private:
  virtual std::shared_ptr<ParameterOperation> MakeAnother() const = 0;
};

// The stored form names these classes.
#define PARAMETER_OPERATION(Name, T)                                                                         \
  class Name final : public ParameterOperation<T> {                                                          \
   public:                                                                                                   \
    DESCRIBE(Name, (ParameterOperation<T>))                                                                  \
                                                                                                             \
   private:                                                                                                  \
    std::shared_ptr<ParameterOperation<T>> MakeAnother() const override { return std::make_shared<Name>(); } \
  };
PARAMETER_OPERATION(BoolParameterOperation, bool)
PARAMETER_OPERATION(FloatParameterOperation, float)
PARAMETER_OPERATION(IntParameterOperation, int)
PARAMETER_OPERATION(StringParameterOperation, AssetReference<SceneObject>)
PARAMETER_OPERATION(Vector2ParameterOperation, Vec2)
PARAMETER_OPERATION(Vector2IntParameterOperation, glm::ivec2)
PARAMETER_OPERATION(Vector3ParameterOperation, Vec3)
#undef PARAMETER_OPERATION

// All operations for one hero: for each key at most one of each type, in the order in which they apply.
class OperationCollection : public Object {
 public:
  std::map<std::string, std::vector<std::shared_ptr<BaseParameterOperation>>, std::less<>> Operations;

  void AddOperation(std::shared_ptr<BaseParameterOperation> operation);

  template <class T>
  T Operate(const ConfigurableParameter<T>& parameter) const;

  DESCRIBE(OperationCollection, (), Operations)
};

struct IParameterProvider {
  template <class T>
  T Get(std::string_view casterId, const ConfigurableParameter<T>& parameter) const {
    const OperationCollection* operations = OperationsOf(casterId);
    return operations ? operations->Operate(parameter) : parameter.baseValue;
  }
  template <class T, KeyText key>
  T Get(std::string_view casterId, const Parameter<T, key>& parameter) const {
    return Get(casterId, ConfigurableParameter<T>(parameter));
  }

  virtual const OperationCollection* OperationsOf(std::string_view casterId) const = 0;  // nullptr: none
};

}  // namespace Talvero::Ottrel::Commons::inline Parameters
