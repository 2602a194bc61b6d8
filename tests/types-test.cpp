#include <gtest/gtest.h>

#include "engine/describe.h"

namespace Meadow {
using namespace Engine;

enum class Weather { Sunny, Rainy = 5 };
BOOST_DESCRIBE_ENUM(Weather, Sunny, Rainy)

struct Plant {
  int leaves = 3;
  std::string label;
  DESCRIBE(Plant, (), leaves, label)
};
REGISTER(Plant)

class Flower : public Object {
 public:
  virtual int Smell() const = 0;
  float height = 0.5f;
  DESCRIBE(Flower, (), height)
};
REGISTER(Flower)

class Rose : public Flower {
 public:
  int Smell() const override { return 9; }
  std::vector<Plant> weeds;
  std::map<std::string, std::shared_ptr<Flower>> neighbours;
  std::optional<Vec2> place;
  Weather weather = Weather::Rainy;
  DESCRIBE(Rose, (Flower), weeds, neighbours, place, weather)
};
REGISTER(Rose)

TEST(Types, ListFieldsOfBasesFirst) {
  auto& type = TypeOf<Rose>();
  std::string names;
  for (auto& field : type.Fields()) names += std::string(field.name) + " ";
  EXPECT_EQ(names, "height weeds neighbours place weather ");
  EXPECT_EQ(type.fullName, "Meadow.Rose");
  EXPECT_EQ(type.package, "tests");
}

}  // namespace Meadow
