#include <gtest/gtest.h>

#include "engine/data/json.h"
#include "game-commons/Runtime/Parameters/operations.h"

namespace Talvero::Ottrel::Commons {
namespace {

class Blast : public Object {
 public:
  Parameter<float, "blast_radius"> Radius = 10;
  Parameter<bool, "blast_enabled"> Enabled = true;
  Parameter<Vec2, "blast_size"> Size = Vec2(2, 3);
  DESCRIBE(Blast, (), Radius, Enabled, Size)
};
REGISTER(Blast)

template <class Operation, class T>
std::shared_ptr<Operation> MakeOperation(const char* key, OperationType type, T value) {
  auto operation = std::make_shared<Operation>();
  operation->key = key;
  operation->type = type;
  operation->value = value;
  return operation;
}

float After(std::initializer_list<std::pair<OperationType, float>> operations) {
  OperationCollection collection;
  for (auto [type, value] : operations)
    collection.AddOperation(MakeOperation<FloatParameterOperation>("blast_radius", type, value));
  return collection.Operate(FloatParameter{"blast_radius", 10});
}

TEST(Parameters, OperationsApplyInTheirOwnOrder) {
  using enum OperationType;
  EXPECT_EQ(After({}), 10);
  EXPECT_EQ(After({{AddRelative, 0.5f}, {Add, 1}}), 16.5f);
  EXPECT_EQ(After({{Add, 2}, {Add, 3}}), 15);
  EXPECT_EQ(After({{Add, 3}, {Set, 5}}), 5);
  EXPECT_EQ(After({{Set, 5}, {Add, 3}}), 5);
  EXPECT_EQ(After({{Set, 5}, {Set, 6}}), 6);
  EXPECT_EQ(After({{Add, 3e38f}, {Add, 3e38f}}), std::numeric_limits<float>::max());
}

TEST(Parameters, EveryKindHasItsOwnArithmetic) {
  using enum OperationType;
  EXPECT_EQ(MakeOperation<IntParameterOperation>("", AddRelative, 2)->Apply(10), 30);
  EXPECT_EQ(MakeOperation<IntParameterOperation>("", Add, 1)->Apply(std::numeric_limits<int>::max()),
            std::numeric_limits<int>::min());
  EXPECT_EQ(MakeOperation<Vector2ParameterOperation>("", AddRelative, Vec2(1, 0))->Apply({4, 5}), Vec2(8, 5));
  EXPECT_EQ(MakeOperation<Vector2IntParameterOperation>("", AddRelative, glm::ivec2(2, 3))->Apply({4, 5}),
            glm::ivec2(8, 15));
  EXPECT_FALSE(MakeOperation<BoolParameterOperation>("", Set, false)->Apply(true));
  EXPECT_THROW(MakeOperation<BoolParameterOperation>("", Add, true)->Apply(true), std::invalid_argument);
  EXPECT_THROW(
      MakeOperation<FloatParameterOperation>("", Add, 1)->Combine(*MakeOperation<IntParameterOperation>("", Add, 1)),
      std::invalid_argument);
}

TEST(Parameters, AnOperationMustFitItsParameter) {
  OperationCollection collection;
  collection.AddOperation(MakeOperation<IntParameterOperation>("blast_radius", OperationType::Add, 1));
  EXPECT_THROW(collection.Operate(FloatParameter{"blast_radius", 10}), std::logic_error);
  EXPECT_EQ(collection.Operate(FloatParameter{"other", 10}), 10);
}

TEST(Parameters, AreAuthoredAsPlainValuesAndOperationsAreStored) {
  Blast blast;
  ReadAuthored(TypeOf<Blast>(), &blast,
               Json::ParseAuthored(R"({"radius": 4, "enabled": false, "size": [1, 5]})", "blast"), nullptr);
  EXPECT_EQ(blast.Radius.baseValue, 4);
  EXPECT_FALSE(blast.Enabled.baseValue);
  EXPECT_EQ(blast.Size.baseValue, Vec2(1, 5));
  EXPECT_EQ(FloatParameter(blast.Radius).key, "blast_radius");

  OperationCollection collection;
  collection.AddOperation(MakeOperation<FloatParameterOperation>("blast_radius", OperationType::AddRelative, 0.5f));
  const std::string stored = WriteJson(collection);
  EXPECT_NE(stored.find(R"("type":"AddRelative","key":"blast_radius","value":0.5)"), stored.npos) << stored;
  EXPECT_EQ(ReadJson<OperationCollection>(stored).Operate(FloatParameter(blast.Radius)), 6);
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
