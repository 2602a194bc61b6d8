/*
 * Exercises the run-time descriptions of types: their fields, names and hooks, and the copying,
 * comparing and visiting of values through them. The small classes ahead of the tests supply the
 * awkward cases, such as a shared virtual base, an abstract class that is registered, one that
 * isn't registered and a field left undescribed. The last two tests go through the whole registry
 * rather than these classes alone.
 */
#include <gtest/gtest.h>

#include "engine/data/describe.h"
#include "engine/scene/scene.h"

namespace Meadow {
using namespace Engine;

// Rainy needs more than 32 bits, so passing a value through a 32-bit integer would lose it.
enum class Weather : int64_t { Sunny, Rainy = 1LL << 40 };
BOOST_DESCRIBE_ENUM(Weather, Sunny, Rainy)

struct Plant {
  int leaves = 3;
  std::string label;
  DESCRIBE(Plant, (), leaves, label)
};
REGISTER(Plant)

class Scented {
 public:
  virtual ~Scented() = default;
  virtual int Smell() const = 0;
};

class Growing : public Object {
 public:
  float height = 0.5f;
  DESCRIBE(Growing, (), height)
};
// The base is virtual here and in Flowering, so a Rose has one Growing and one height. The class
// isn't registered, and TypeOf must throw for it.
class Climbing : public virtual Growing {
 public:
  bool thorns = true;
  DESCRIBE(Climbing, (Growing), thorns)
};
// Smell stays unimplemented, so the class has a description but can't be created.
class Flowering : public virtual Growing, public Scented {
 public:
  int petals = 5;
  DESCRIBE(Flowering, (Growing), petals)
};
REGISTER(Flowering)

class Rose : public Climbing, public Flowering {
 public:
  int Smell() const override { return 9; }
  std::vector<Plant> weeds;
  std::map<std::string, std::shared_ptr<Growing>> neighbours;
  std::optional<Vec2> place;
  Weather weather = Weather::Rainy;
  DESCRIBE(Rose, (Climbing, Flowering), weeds, neighbours, place, weather)
};
REGISTER(Rose)

class Soil : public Asset {
 public:
  DESCRIBE(Soil, ())
};
REGISTER(Soil)

class Gardener : public Component {
 public:
  // The empty body is enough: overriding sets the hook, whatever the function does.
  void Update() override {}
  std::shared_ptr<Growing> plant;
  std::shared_ptr<Soil> soil;
  std::vector<Ref<Gardener>> friends;
  DESCRIBE(Gardener, (Component), plant, soil, friends)
};
REGISTER(Gardener)

class HeadGardener : public Gardener {
 public:
  void OnPointerClick(const Pointer&) override {}
  DESCRIBE(HeadGardener, (Gardener))
};
REGISTER(HeadGardener)

struct Forgetful {
  int kept = 1;
  bool forgotten = false;  // would fit in the gap before the text
  std::string text;
  DESCRIBE(Forgetful, (), kept, text)
};
REGISTER(Forgetful)

TEST(Types, FieldsComeInDeclaredOrderThoseOfBasesFirst) {
  std::string names;
  // height comes first and once, though both bases of Rose lead to it.
  for (auto& field : TypeOf<Rose>().Fields()) names += std::string(field.name) + " ";
  EXPECT_EQ(names, "height thorns petals weeds neighbours place weather ");
}

TEST(Types, AreFoundByName) {
  auto& rose = TypeOf<Rose>();
  EXPECT_EQ(rose.package, "tests");
  EXPECT_EQ(FindType("Rose"), &rose);
  EXPECT_EQ(FindType("Meadow.Rose"), &rose);
  EXPECT_EQ(FindType("Tulip"), nullptr);
  EXPECT_TRUE(IsA(rose, typeid(Scented)));
  EXPECT_FALSE(IsA(rose, TypeOf<Gardener>()));
  EXPECT_THROW(TypeOf<Climbing>(), std::logic_error);
  EXPECT_THROW(Create(TypeOf<Flowering>()), std::logic_error);
  // A static_cast can't go down from a virtual base, hence the dynamic_cast.
  EXPECT_EQ(dynamic_cast<Rose&>(*Create(rose)).petals, 5);
}

TEST(Types, KnowWhichHooksAComponentOverrides) {
  EXPECT_EQ(TypeOf<Component>().hooks, 0u);
  EXPECT_EQ(TypeOf<Gardener>().hooks, HookUpdate);
  EXPECT_EQ(TypeOf<HeadGardener>().hooks, HookUpdate | HookPointer);
}

TEST(Types, NameEnumerationValues) {
  EXPECT_EQ(NameOf(Weather::Rainy), "Rainy");
  EXPECT_EQ(NameOf(Weather(7)), "7");
  EXPECT_EQ(ParseEnum<Weather>("Rainy"), Weather::Rainy);
  EXPECT_EQ(ParseEnum<Weather>("7"), Weather(7));
  EXPECT_THROW(ParseEnum<Weather>("rainy"), std::runtime_error);
  // Empty text is an error rather than 0, which would pass for Sunny.
  EXPECT_THROW(ParseEnum<Weather>(""), std::runtime_error);
}

TEST(Types, CopiesOwnRecordsAndSharesAssetsAndReferences) {
  auto& type = TypeOf<Gardener>();
  Gardener friendly, original, copy;
  original.plant = std::make_shared<Rose>();
  original.soil = std::make_shared<Soil>();
  original.friends = {Ref<Gardener>(&friendly)};
  for (auto& field : type.Fields()) Copy(*field.type, field.In(&copy), field.In(&original));

  EXPECT_NE(copy.plant, original.plant);
  // The field is declared as Growing, but the copy must still be a whole Rose.
  EXPECT_NE(dynamic_cast<Rose*>(copy.plant.get()), nullptr);
  EXPECT_EQ(copy.soil, original.soil);
  EXPECT_EQ(copy.friends, original.friends);
  // Owned records compare by content: the two plants are different objects with equal fields.
  EXPECT_TRUE(Same(type, &copy, &original));
  copy.plant->height = 1;
  EXPECT_FALSE(Same(type, &copy, &original));

  int references = 0;
  EachReference(type, &copy, [&](const Type& reference, void* pointer) {
    EXPECT_EQ(reference.target(pointer), &friendly);
    ++references;
  });
  // What counts is the Ref in friends; the shared plant and soil aren't visited as references.
  EXPECT_EQ(references, 1);
}

// Every class of the game: a forgotten field would silently never be stored.
TEST(Types, RecordsListAllTheirFields) {
  // kept fills bytes 0 to 3, so the undescribed bool is found at 4. Comparing sizes wouldn't
  // reveal it, as text begins at the same place with or without it.
  EXPECT_EQ(FindForgottenByte(TypeOf<Forgetful>()), 4);
  for (auto* type : AllTypes()) {
    // Abstract classes can't be created, and Forgetful would fail by design.
    if (type->IsAbstract() || type->name == "Forgetful" || IsA(*type, typeid(Tracked)) || IsA(*type, typeid(Asset)))
      continue;
    EXPECT_EQ(FindForgottenByte(*type), -1) << type->fullName;
  }
}

TEST(Types, RecordsHeldByValueAreRegistered) {
  for (auto* type : AllTypes())
    for (auto& field : type->Fields()) {
      // Unwraps containers, nested ones too, down to what they hold: weeds is a list, so it is
      // Plant that has to be known.
      auto* inner = field.type;
      while (inner->kind == Kind::List || inner->kind == Kind::Map || inner->kind == Kind::Optional)
        inner = inner->element;
      EXPECT_NE(inner->kind, Kind::Unknown) << type->fullName << "." << field.name << ": " << inner->name;
    }
}

}  // namespace Meadow
