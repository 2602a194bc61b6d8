#include "engine/data/assets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/physics/physics.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Picture : Asset {
  std::string file;
};

class Wheel : public Component {
 public:
  float radius = 1;
  std::shared_ptr<Picture> picture;
  DESCRIBE(Wheel, (Component), radius, picture)
};
REGISTER(Wheel)

class Car : public Component {
 public:
  std::string plate;
  std::vector<Ref<Wheel>> wheels;
  Ref<SceneObject> driver;
  Ref<Car> next;
  AssetReference<Car> spare;
  AssetReference<Picture> poster;
  void OnCreated() override { made.push_back(plate); }
  void OnDestroyed() override { made.push_back("no " + plate); }
  static inline std::vector<std::string> made;
  DESCRIBE(Car, (Component), plate, wheels, driver, next, spare, poster)
};
REGISTER(Car)

struct IGarage {
  virtual ~IGarage() = default;
};
class GarageSettings : public Settings, public virtual IGarage {
 public:
  std::vector<Ref<Car>> cars;
  std::shared_ptr<GarageSettings> neighbour;
  int wheels = 0;
  void OnLoaded() override {
    for (auto& car : cars) wheels += int(car->wheels.size());
    if (wheels == 0) throw std::runtime_error("an empty garage");
  }
  DESCRIBE(GarageSettings, (), cars, neighbour)
};
REGISTER(GarageSettings)

std::string Joined(const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

// Writes files into a folder of its own and reads them as the game's content.
class AssetsTest : public testing::Test {
 protected:
  const Files::Path folder = Files::Data() / "authored";

  void Write(const std::string& file, std::string_view text) { Files::Write(folder / file, text); }
  void Open() { Assets::Open(folder); }

  void SetUp() override {
    Car::made.clear();
    Assets::AddLoader<Picture>({".paint"}, [](const Files::Path& file) -> std::shared_ptr<Object> {
      auto picture = std::make_shared<Picture>();
      picture->file = file.filename();
      return picture;
    });
    Write("pictures/rubber.paint", "black");
    Write("parts/wheel.json", R"({
      "components": {"Wheel": {"radius": 0.5, "picture": "rubber"}},
      "children": [{"name": "Hub", "children": [{"name": "Bolt", "position": [0, 1, 2]}]}]
    })");
    Write("cars/car.json", R"({
      // Comments are fine.
      "name": "Old car", "position": [3, 4], "rotation": 90, "scale": 2, "active": true,
      "layer": "Blocks",
      "components": {"Car": {"plate": "A1", "wheels": ["Front", "Back"], "driver": "Seat/Driver", "next": "@van"}},
      "children": [
        {"name": "Front", "template": "wheel", "position": [1, 0]},
        {"name": "Back", "template": "wheel", "position": [-1, 0], "components": {"Wheel": [{"radius": 0.7}, {}]},
         "inside": {"Hub/Bolt": {"scale": [1, -1], "children": [{"name": "Rust"}]}}},
        {"name": "Seat", "children": [{"name": "Driver", "active": false}]}
      ]
    })");
    Write("cars/van.json", R"({"template": "car", "components": {"Car": {"plate": "B2"}}})");
  }
  void TearDown() override {
    Scenes::Close();
    Assets::Open(Files::Content());
    std::filesystem::remove_all(folder);
  }
};

TEST_F(AssetsTest, BuildsTemplatesFromFiles) {
  Open();
  const SceneObject& car = *Assets::Template("car");
  EXPECT_TRUE(car.IsTemplate());
  EXPECT_EQ(car.name, "Old car");
  EXPECT_EQ(car.LocalPosition(), Vec3(3, 4, 0));
  EXPECT_EQ(car.LocalRotation(), 90);
  EXPECT_EQ(car.LocalScale(), Vec3(2));
  EXPECT_EQ(car.Child("Rust")->Layer(), Layers::Find("Blocks"));

  const Car& settings = *car.Get<Car>();
  ASSERT_EQ(settings.wheels.size(), 2);
  const Wheel &front = *settings.wheels[0], &back = *settings.wheels[1];
  EXPECT_EQ(front.object, car.Child("Front"));
  EXPECT_EQ(front.radius, 0.5f);
  EXPECT_EQ(back.radius, 0.7f);
  EXPECT_EQ(back.object->GetAll<Wheel>().size(), 2);
  EXPECT_EQ(front.picture->file, "rubber.paint");
  EXPECT_EQ(front.picture, back.picture);
  EXPECT_EQ(front.picture, Assets::Load<Picture>("rubber"));
  EXPECT_FALSE(settings.driver->ActiveSelf());
  EXPECT_EQ(back.object->Child("Bolt")->LocalScale(), Vec3(1, -1, 1));
  EXPECT_EQ(back.object->Child("Rust")->Parent()->LocalPosition(), Vec3(0, 1, 2));
  EXPECT_EQ(front.object->Child("Rust"), nullptr);

  Car& van = Assets::Component<Car>("van");
  EXPECT_EQ(settings.next, &van);
  EXPECT_EQ(van.plate, "B2");
  EXPECT_EQ(van.wheels[1]->object->Parent(), van.object) << "references of a nested template stay within the copy";
  EXPECT_EQ(Assets::Template("car"), &car);
  EXPECT_THAT(Car::made, IsEmpty());
}

TEST_F(AssetsTest, AReferenceLoadsWhatItNamesWhenAskedFirst) {
  Write("pictures/sale.paint", "red");
  Write("lot.json", R"({"components": {"Car": {"spare": "van", "poster": "sale"}}})");
  Write("cars/van.json", "broken");
  Open();
  const Car& lot = Assets::Component<Car>("lot");
  EXPECT_TRUE(lot.spare);
  Write("cars/van.json", R"({"components": {"Car": {"plate": "B2"}}})");
  EXPECT_EQ(lot.spare.Get().plate, "B2");
  EXPECT_FALSE(lot.spare.Get().spare);
  EXPECT_EQ(lot.poster.Get()->file, "sale.paint");
  EXPECT_THAT(Assets::Check(), IsEmpty());
}

TEST_F(AssetsTest, GivesNothingForAnUnknownAddress) {
  Open();
  EXPECT_EQ(Assets::Template("boat"), nullptr);
  EXPECT_EQ(Assets::Text("boat"), nullptr);
  EXPECT_EQ(Assets::Load<Picture>("car"), nullptr);
  EXPECT_EQ(Assets::Load<GarageSettings>("boat"), nullptr);
  EXPECT_THROW(Assets::Component<Car>("boat"), std::runtime_error);
  EXPECT_THROW(Assets::Component<Car>("wheel"), std::runtime_error);
}

TEST_F(AssetsTest, ReadsSettings) {
  Write("garage.json", R"({"$type": "GarageSettings", "cars": ["@car", "@van"], "neighbour": "garage"})");
  Write("empty.json", R"({"$type": "GarageSettings"})");
  Open();
  const auto garage = Assets::Load<GarageSettings>("garage");
  EXPECT_EQ(garage->wheels, 4) << "templates are whole when it hears that it is loaded";
  EXPECT_EQ(garage->neighbour, garage);
  EXPECT_EQ(garage->weak_from_this().lock(), garage);
  EXPECT_EQ(Assets::Record("garage"), garage);
  garage->neighbour = nullptr;
  for (int i = 0; i < 2; ++i) EXPECT_THROW(Assets::Record("empty"), std::runtime_error);
}

TEST_F(AssetsTest, GivesWhatLiesUnderALabelByAddress) {
  Write("texts/stats/b.json", "[1]");
  Write("texts/stats/a.json", "[2]");
  Write("texts/stats/c.txt", "x");
  Open();
  std::vector<std::string> found;
  for (auto& text : Assets::Texts("stats")) found.push_back(text->address + text->text);
  EXPECT_THAT(found, ElementsAre("a[2]", "b[1]", "cx"));
  EXPECT_THAT(Assets::Templates("cars"), ElementsAre(Assets::Template("car"), Assets::Template("van")));
  EXPECT_THAT(Assets::Templates("trains"), IsEmpty());
}

TEST_F(AssetsTest, TellsWhatIsWrongAndWhere) {
  struct Case {
    const char *text, *error;
  };
  const Case cases[] = {
      {R"({"components": {"Boat": {}}})", R"(:2: there is no component "Boat")"},
      {R"({"components": {"GarageSettings": {}}})", R"(:2: there is no component "GarageSettings")"},
      {R"({"components": {"Wheel": {"size": 1}}})", R"(:2: Wheel has no field "size")"},
      {R"({"components": {"Wheel": {"radius": "big"}}})", R"(:2: expected a number, found "big" (Wheel.radius))"},
      {R"({"components": {"Wheel": {"picture": "moon"}}})", R"(:2: there is no Picture "moon")"},
      {R"({"components": {"Car": {"wheels": ["Front"]}}})", R"(:2: there is no object "Front" (Car.wheels[0]))"},
      {R"({"components": {"Car": {"next": "@wheel"}}})", R"(:2: "@wheel" has no Car)"},
      {R"({"components": {"Car": {"spare": "boat"}}})", R"(:2: there is no Car "boat")"},
      {R"({"components": {"Car": {"spare": "wheel"}}})", R"(:2: "wheel" is no Car)"},
      {R"({"components": {"Car": {"poster": "wheel"}}})", R"(:2: "wheel" is no Picture)"},
      {R"({"components": {"Car": {"driver": "../x"}}})", R"(:2: there is no object "../x")"},
      {R"({"components": {}, "colour": 1})", R"(:2: an object has no "colour")"},
      {R"({"components": {}, "components": {}})", ":2: "},
      {R"({"components": {}, "layer": "Clouds"})", R"(:2: There is no layer "Clouds")"},
      {R"({"children": [{"template": "boat"}]})", R"(:2: there is no template "boat")"},
      {R"({"children": [{"template": "wrong"}]})", R"(:2: "wrong" would contain itself)"},
      {R"({"template": "wrong"})", R"(:2: "wrong" would contain itself)"},
      {R"({"template": "car", "inside": {"Roof": {}}})", R"(:2: there is no object "Roof")"},
      {R"({"$type": "Car"})", R"(:2: there is no record "Car")"},
      {R"({"$type": "GarageSettings", "cars": ["Front"]})", R"(:2: there is no object "Front")"},
      {R"({"components": {})", "wrong.json"},
  };
  for (const Case& wrong : cases) {
    SCOPED_TRACE(wrong.text);
    Write("wrong.json", "\n" + std::string(wrong.text));
    Open();
    const auto errors = Assets::Check();
    EXPECT_THAT(errors, ElementsAre(HasSubstr("authored/wrong.json")));
    EXPECT_THAT(Joined(errors), HasSubstr(wrong.error));
    EXPECT_EQ(Assets::Check(), errors) << "the same again when asked again";
  }
}

TEST_F(AssetsTest, TellsAnErrorOnceHoweverManyFilesMeetIt) {
  Write("parts/wheel.json", R"({"components": {"Wheel": {"radios": 1}}})");
  Write("elsewhere/car.json", "{}");
  Open();
  EXPECT_THAT(Assets::Check(), ElementsAre(HasSubstr("car.json and "), HasSubstr("wheel.json:1")));
}

TEST_F(AssetsTest, ReplacesTheSceneBetweenFrames) {
  Write("street.json", R"({"children": [{"name": "Parked", "template": "car"}]})");
  Write("yard.json", R"({"components": {"Car": {"plate": "C3"}}})");
  Open();
  const auto frame = [] {
    Scenes::Update();
    Scenes::EndFrame();
  };
  Scenes::Load("yard");
  EXPECT_THAT(Scenes::Roots(), IsEmpty());
  frame();
  EXPECT_EQ(Scenes::Current(), "yard");
  SceneObject& kept = Clone(*Assets::Template("van"), &CreateObject("passing by"));
  KeepAcrossScenes(kept);

  const auto travel = []() -> Task<std::string> {
    co_await Scenes::Load("street");
    co_return FindAll<Car>().back()->object->name;
  };
  const Task<std::string> travelling = travel();
  Car::made.clear();
  frame();
  EXPECT_THAT(Car::made, ElementsAre("no C3", "A1"));
  ASSERT_TRUE(travelling.IsDone());
  EXPECT_EQ(travelling.Result(), "Parked");
  EXPECT_EQ(Scenes::Roots().size(), 2);
  EXPECT_THROW(Scenes::Load("nowhere"), std::runtime_error);
}

}  // namespace
}  // namespace Engine
