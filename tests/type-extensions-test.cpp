/*
 * Searches the registered classes by base class, by marker and by the types of their fields, using
 * a small family of classes. NamesOf turns the types and fields found into strings, which are
 * compared in order.
 */
#include "commons/Runtime/Utilities/type-extensions.h"

#include <gmock/gmock.h>

#include "engine/scene/scene.h"

namespace Talvero::Commons {
namespace {

using testing::ElementsAre;

struct Edible {};  // marks classes

// Abstract because of Stones: the search for subclasses passes it over, while the search for the
// marker returns it.
class Fruit : public Object, public Edible {
 public:
  virtual int Stones() const = 0;
  Ref<SceneObject> tree;
  DESCRIBE(Fruit, (), tree)
};
class Cherry : public Fruit {
 public:
  int Stones() const override { return 1; }
  // Edible isn't described as a base anywhere; the marker is found all the same, inherited through
  // Fruit.
  DESCRIBE(Cherry, (Fruit))
};
class Basket : public Object {
 public:
  std::shared_ptr<Fruit> best;
  std::vector<std::shared_ptr<Cherry>> rest;
  DESCRIBE(Basket, (), best, rest)
};
REGISTER(Fruit)
REGISTER(Cherry)
REGISTER(Basket)

std::vector<std::string> NamesOf(const std::vector<const Type*>& types) {
  std::vector<std::string> names;
  for (const Type* type : types) names.push_back(type->name);
  return names;
}
std::vector<std::string> NamesOf(const std::vector<TypeExtensions::FieldsOfClass>& classes) {
  std::vector<std::string> names;
  for (const auto& [type, fields] : classes)
    for (const Field* field : fields) names.push_back(type->name + "." + std::string(field->name));
  return names;
}

TEST(TypeExtensions, FindClassesAndTheirFields) {
  EXPECT_THAT(NamesOf(TypeExtensions::GetTypes<Fruit>()), ElementsAre("Cherry"));
  EXPECT_THAT(NamesOf(TypeExtensions::GetTypes<Cherry>()), ElementsAre("Cherry"));
  EXPECT_THAT(NamesOf(TypeExtensions::GetTypesWithAttribute<Edible>()), ElementsAre("Cherry", "Fruit"));
  EXPECT_THAT(NamesOf(TypeExtensions::GetFieldsOfType<Fruit>()), ElementsAre("Basket.best"));
  // The list rest counts here because its elements are Edible through Fruit. The search for fields
  // of type Fruit leaves it out.
  EXPECT_THAT(NamesOf(TypeExtensions::GetFieldsWithAttributes<Edible>()), ElementsAre("Basket.best", "Basket.rest"));
}

}  // namespace
}  // namespace Talvero::Commons
