#include "engine/scene/scene.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/describe.h"
#include "tests/errors.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> told;

std::vector<std::string> Told() { return std::exchange(told, {}); }

// Tells which of its hooks ran, and does something in one of them.
class Witness : public Component {
 public:
  std::string doesIn;
  std::function<void(Witness&)> does;

  void OnCreated() override { Tell("created"); }
  void OnEnabled() override { Tell("enabled"); }
  void OnStart() override { Tell("start"); }
  void Update() override { Tell("update"); }
  void LateUpdate() override { Tell("late"); }
  void FixedUpdate() override { Tell("fixed"); }
  void OnDisabled() override { Tell("disabled"); }
  void OnDestroyed() override { Tell("destroyed"); }
  void OnAnimationEvent(std::string_view name) override { Tell(std::string(name)); }
  DESCRIBE(Witness, (Component))

 private:
  void Tell(const std::string& hook) {
    told.push_back(object->name + " " + hook);
    if (does && doesIn == hook) does(*this);
  }
};
REGISTER(Witness)

struct Describable {
  virtual ~Describable() = default;
  virtual std::string Describe() const = 0;
};

struct Part : Object {
  int size = 1;
  Ref<Component> holder;
  DESCRIBE(Part, (), size, holder)
};
REGISTER(Part)

struct Paint : Asset {
  DESCRIBE(Paint, ())
};
REGISTER(Paint)

class Robot : public Component, public Describable {
 public:
  std::string motto = "none";
  bool friendly = false;
  Vec2 reach{1, 2};
  Ref<Robot> partner;
  std::vector<Ref<SceneObject>> tools;
  Ref<Describable> story;
  std::shared_ptr<Part> part;
  std::shared_ptr<Paint> paint;
  std::string Describe() const override { return motto; }
  DESCRIBE(Robot, (Component), motto, friendly, reach, partner, tools, story, part, paint)
};
REGISTER(Robot)

class BigRobot : public Robot {
 public:
  double weight = 7;
  DESCRIBE(BigRobot, (Robot), weight)
};
REGISTER(BigRobot)

class Scene : public testing::Test {
 protected:
  void SetUp() override { told.clear(); }
  void TearDown() override { Scenes::Close(); }
  static Witness& AddWitness(std::string_view name, SceneObject* parent = nullptr) {
    return CreateObject(name, parent).Add<Witness>();
  }
  static void Frame() {
    Scenes::FixedUpdate();
    Scenes::Update();
    Scenes::LateUpdate();
    Scenes::EndFrame();
  }
};

// --- life cycle

TEST_F(Scene, RunsHooksInOrder) {
  auto& a = AddWitness("a");
  EXPECT_THAT(Told(), ElementsAre("a created", "a enabled"));
  Frame();
  EXPECT_THAT(Told(), ElementsAre("a start", "a fixed", "a update", "a late"));
  a.object->SetActive(false);
  Frame();
  a.object->SetActive(true);
  EXPECT_THAT(Told(), ElementsAre("a disabled", "a enabled"));
  Frame();
  EXPECT_THAT(Told(), ElementsAre("a fixed", "a update", "a late"));
  Destroy(*a.object);
  Frame();
  EXPECT_THAT(Told(), ElementsAre("a disabled", "a destroyed"));
}

TEST_F(Scene, CreatesOnlyWhatIsActiveInTheHierarchy) {
  auto& attic = CreateObject("attic");
  attic.SetActive(false);
  auto& box = AddWitness("box", &attic);
  auto& toy = AddWitness("toy", box.object);
  auto& lost = AddWitness("lost", box.object);
  lost.object->SetActive(false);
  toy.SetEnabled(false);
  Frame();
  EXPECT_THAT(Told(), IsEmpty());
  box.object->SetParent(nullptr);
  EXPECT_THAT(Told(), ElementsAre("box created", "toy created", "box enabled"));
  toy.SetEnabled(true);
  attic.SetActive(true);
  box.object->SetParent(&attic);
  EXPECT_THAT(Told(), ElementsAre("toy enabled"));
  Destroy(*lost.object);
  Frame();
  EXPECT_THAT(Told(), testing::Not(testing::Contains("lost destroyed"))) << "it was never created";
}

TEST_F(Scene, DestroyedThingsAreReadableUntilTheEndOfTheFrame) {
  Ref<Witness> a = &AddWitness("a");
  Ref<Witness> b = &AddWitness("b", a->object);
  Ref<SceneObject> object = a->object;
  Frame();
  Told();
  Destroy(*a->object);
  EXPECT_FALSE(a || b || object);
  EXPECT_EQ(b->object->name, "b");
  EXPECT_THAT(FindAll<Witness>(Inactive::Include), IsEmpty());
  Scenes::Update();
  EXPECT_THAT(Told(), IsEmpty());
  Scenes::EndFrame();
  EXPECT_THAT(Told(), ElementsAre("a disabled", "b disabled", "a destroyed", "b destroyed"));
  EXPECT_EQ(a.TryGet(), nullptr);
  EXPECT_THROW(b->SetEnabled(true), std::logic_error);
  Ref<SceneObject> heir = &CreateObject("takes the free slot");
  EXPECT_FALSE(object);
  EXPECT_NE(object, heir);
}

TEST_F(Scene, HooksMayChangeEverything) {
  auto& parent = CreateObject("parent");
  parent.SetActive(false);
  auto& first = AddWitness("first", &parent);
  auto& second = AddWitness("second", &parent);
  auto& third = AddWitness("third", &parent);
  first.doesIn = "created";
  first.does = [&](Witness&) {
    Destroy(*second.object);
    third.object->SetActive(false);
    AddWitness("fourth", &parent);
  };
  parent.SetActive(true);
  EXPECT_THAT(Told(), ElementsAre("first created", "fourth created", "fourth enabled", "first enabled"));

  first.doesIn = "update";
  first.does = [&](Witness& self) {
    AddWitness("fifth", &parent);
    Destroy(self);
    Destroy(*parent.Child("fourth"));
  };
  Scenes::Update();
  EXPECT_THAT(Told(), ElementsAre("fourth start", "first start", "fourth update", "first update", "fifth created",
                                  "fifth enabled"));
  Scenes::LateUpdate();
  EXPECT_THAT(Told(), ElementsAre("fifth start", "fifth late"));

  auto& last = AddWitness("last");
  last.doesIn = "destroyed";
  last.does = [&](Witness&) { Destroy(parent); };
  Destroy(*last.object);
  Told();
  Scenes::EndFrame();
  EXPECT_THAT(Told(), ElementsAre("first disabled", "fourth disabled", "last disabled", "first destroyed",
                                  "fourth destroyed", "last destroyed", "fifth disabled", "fifth destroyed"));
}

class Clock : public Component {
 public:
  static inline int ticks = 0;
  Task<> Tick() {
    for (;; co_await NextFrame()) ++ticks;
  }
  void OnStart() override { Tick(); }
  DESCRIBE(Clock, (Component))
};
REGISTER(Clock)

TEST_F(Scene, AFlowEndsWithItsComponent) {
  Ref<Clock> clock = &CreateObject("clock").Add<Clock>();
  Frame();
  Flows::Frame();
  EXPECT_EQ(Clock::ticks, 2);
  Destroy(*clock->object);
  Scenes::EndFrame();
  Flows::Frame();
  EXPECT_EQ(Clock::ticks, 2);
}

TEST_F(Scene, AFailingHookIsLoggedAndTheNextOneRuns) {
  auto& bad = AddWitness("bad");
  AddWitness("good");
  bad.doesIn = "update";
  bad.does = [](Witness&) { throw std::runtime_error("as expected by a test"); };
  Told();
  Scenes::Update();
  EXPECT_THAT(Told(), ElementsAre("bad start", "good start", "bad update", "good update"));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(Scene, SendsAHookToAllActiveComponentsOfAnObject) {
  auto& object = CreateObject("o");
  for (int i = 0; i < 3; ++i) object.Add<Witness>().doesIn = std::to_string(i);
  object.GetAll<Witness>()[1]->SetEnabled(false);
  object.Get<Witness>()->doesIn = "ring";
  object.Get<Witness>()->does = [](Witness& self) { Destroy(self); };
  Told();
  Send(object, &Component::OnAnimationEvent, "ring");
  EXPECT_THAT(Told(), ElementsAre("o ring", "o ring"));
  EXPECT_EQ(object.Components().size(), 2);
}

TEST_F(Scene, LoopsOverChildrenMayDestroyAndMoveThem) {
  auto &old = CreateObject("old"), &next = CreateObject("next");
  for (const char* name : {"a", "b", "c", "d"}) CreateObject(name, &old);
  for (SceneObject* child : old.Children())
    if (child->name < "c")
      child->SetParent(&next);
    else
      Destroy(*child);
  EXPECT_THAT(old.Children(), IsEmpty());
  EXPECT_EQ(next.Children().size(), 2);
  next.Children()[1]->MoveToFirst();
  EXPECT_EQ(next.Children()[0]->name, "b");
  EXPECT_EQ(next.Child("a")->SiblingIndex(), 1);
}

// --- place

void ExpectNear(Vec2 actual, Vec2 expected) {
  EXPECT_NEAR(actual.x, expected.x, 1e-4f);
  EXPECT_NEAR(actual.y, expected.y, 1e-4f);
}

TEST_F(Scene, PlacesAddUp) {
  auto& body = CreateObject("body");
  auto& arm = CreateObject("arm", &body);
  auto& hand = CreateObject("hand", &arm);
  hand.SetLocalPosition({1, 0, 2});
  arm.SetLocalPosition({0, 1, 1});
  EXPECT_EQ(hand.Position(), Vec3(1, 1, 3));
  body.SetRotation(90);
  body.SetLocalScale({2, -2, 0});
  ExpectNear(hand.Position(), {2, 2});
  EXPECT_EQ(hand.Position().z, 3) << "depth is data, whatever the scale";
  ExpectNear(hand.Scale(), {2, -2});
  ExpectNear(hand.Right(), {0, 1});
  hand.SetPosition({5, 6, 7});
  ExpectNear(hand.Position(), {5, 6});
  ExpectNear(hand.ToWorld(hand.ToLocal({3, 4, 5})), {3, 4});
  hand.SetRight({0, -1});
  ExpectNear(hand.World().x, {0, -2});
  hand.SetUp({1, 0});
  ExpectNear(hand.Up(), {1, 0});
}

TEST_F(Scene, MovesToAnotherParentWithOrWithoutItsPlace) {
  struct Case {
    const char* what;
    Vec3 scale;
    float rotation;
  };
  for (const Case& c : {Case{"turned", {1, 1, 1}, 30}, Case{"mirrored", {-1, 1, 1}, 30},
                        Case{"upside down", {2, -2, 0}, 0}, Case{"flattened", {0, 1, 1}, 0}}) {
    SCOPED_TRACE(c.what);
    auto& home = CreateObject("home");
    home.SetPosition({3, 4, 5});
    home.SetLocalScale(c.scale);
    home.SetRotation(c.rotation);
    auto& cat = CreateObject("cat");
    cat.SetPosition({3, 2, 1});
    cat.SetRotation(20);
    const Placement before = cat.World();
    cat.SetParent(&home);
    if (c.scale.x != 0) {
      ExpectNear(cat.World().x, before.x);
      ExpectNear(cat.World().y, before.y);
      ExpectNear(cat.World().origin, before.origin);
      EXPECT_NEAR(cat.Rotation(), 20, 1e-4f);
    }
    EXPECT_EQ(cat.Position().z, 1);
    cat.SetLocalPosition({0, 1, 0});
    cat.SetParent(nullptr, Keep::Local);
    EXPECT_EQ(cat.Position(), Vec3(0, 1, 0));
    EXPECT_THROW(home.SetParent(&CreateObject("inner", &home)), std::logic_error);
  }
}

TEST_F(Scene, ATiltedCardGetsNarrowAndShowsItsBack) {
  auto& card = CreateObject("card");
  auto& back = CreateObject("back", &card);
  back.SetLocalPosition({1, 0});
  back.SetLocalEulerAngles({0, 180, 0});
  card.SetLocalEulerAngles({0, 90, 0});
  EXPECT_EQ(back.Position(), Vec3(0));
  EXPECT_EQ(back.ToLocal({1, 1, 0}), Vec3(0, 1, 0));
  card.SetLocalEulerAngles({0, 180, 0});
  ExpectNear(back.Position(), {-1, 0});
  ExpectNear(back.World().x, {1, 0});
}

TEST_F(Scene, IsDrawnWhereTheNearestBodyIsShown) {
  auto& body = CreateObject("body");
  auto& picture = CreateObject("picture", &body);
  body.SetPosition({10, 0});
  Placement lag = Placement::At({-0.5f, 0}, 0);
  body.SetSmoothing(&lag);
  EXPECT_EQ(picture.Drawn().origin, Vec2(9.5f, 0));
  lag.origin.x = -0.25f;
  EXPECT_EQ(picture.Drawn().origin, Vec2(9.75f, 0));
  EXPECT_EQ(picture.Position(), Vec3(10, 0, 0));
  picture.SetParent(nullptr);
  EXPECT_EQ(picture.Drawn().origin, Vec2(10, 0));
}

// --- search

TEST_F(Scene, FindsByClassBaseAndInterfaceInHierarchyOrder) {
  auto& late = CreateObject("late");
  auto& early = CreateObject("early");
  auto& inner = CreateObject("inner", &early);
  early.MoveToFirst();
  late.Add<Robot>().motto = "third";
  inner.Add<BigRobot>().motto = "second";
  inner.SetActive(false);
  early.Add<Witness>();
  early.Add<Robot>().motto = "first";

  const auto mottos = [](const auto& found) {
    std::vector<std::string> mottos;
    for (auto& one : found) mottos.push_back(one->Describe());
    return mottos;
  };
  EXPECT_THAT(mottos(FindAll<Robot>()), ElementsAre("first", "third"));
  EXPECT_THAT(mottos(FindAll<Describable>(Inactive::Include)), ElementsAre("first", "second", "third"));
  EXPECT_FALSE(Find<BigRobot>());
  EXPECT_EQ(Find<BigRobot>(Inactive::Include)->weight, 7);
  EXPECT_EQ(As<Robot>(inner.GetInParents<Describable>())->motto, "second");
  EXPECT_EQ(inner.GetInParents<Witness>()->object, &early);
  EXPECT_EQ(early.GetInChildren<BigRobot>(), nullptr);
  EXPECT_EQ(inner.GetAllInChildren<Component>().size(), 1);
  Destroy(*early.Get<Robot>());
  EXPECT_EQ(Find<Describable>()->Describe(), "third");
}

// --- cloning

TEST_F(Scene, ClonesATemplateWithItsInnerReferences) {
  auto& team = CreateTemplate("team");
  auto& captain = team.Add<BigRobot>();
  auto& mate = CreateObject("mate", &team).Add<Robot>();
  mate.object->Add<Witness>();
  auto& stranger = CreateTemplate("stranger").Add<Robot>();
  captain.motto = "a motto that is too long for a short string";
  captain.friendly = true;
  captain.weight = 99;
  captain.reach = {3, 4};
  captain.partner = &mate;
  captain.story = &mate;
  captain.tools = {mate.object, stranger.object, &team};
  captain.part = std::make_shared<Part>();
  captain.part->size = 5;
  captain.part->holder = &mate;
  captain.paint = std::make_shared<Paint>();
  mate.partner = &captain;
  mate.enabled = false;
  mate.object->SetLocalPosition({1, 2, 3});
  mate.object->SetLayer(4);
  EXPECT_THAT(Told(), IsEmpty());
  EXPECT_FALSE(Find<Robot>(Inactive::Include)) << "templates live in no scene";

  BigRobot& copy = Clone(captain, {10, 0, 0}, 0);
  EXPECT_THAT(Told(), ElementsAre("mate created", "mate enabled"));
  EXPECT_EQ(copy.object->name, "team");
  EXPECT_EQ(copy.motto, captain.motto);
  EXPECT_TRUE(copy.friendly);
  EXPECT_EQ(copy.weight, 99);
  EXPECT_EQ(copy.reach, Vec2(3, 4));
  Robot& copiedMate = *copy.partner;
  EXPECT_EQ(copiedMate.object->Parent(), copy.object);
  EXPECT_EQ(copiedMate.object->Position(), Vec3(11, 2, 3));
  EXPECT_EQ(copiedMate.object->Layer(), 4);
  EXPECT_FALSE(copiedMate.enabled);
  EXPECT_EQ(copiedMate.partner, &copy);
  EXPECT_EQ(&*copy.story, &copiedMate);
  EXPECT_THAT(copy.tools, ElementsAre(copiedMate.object, stranger.object, copy.object));
  EXPECT_NE(copy.part, captain.part);
  EXPECT_EQ(copy.part->size, 5);
  EXPECT_EQ(copy.part->holder, &copiedMate);
  EXPECT_EQ(captain.part->holder, &mate);
  EXPECT_EQ(copy.paint, captain.paint) << "assets are shared";
  EXPECT_THROW(team.SetParent(nullptr), std::logic_error);
}

TEST_F(Scene, ClonesStandWhereTheyAreTold) {
  auto& shelf = CreateObject("shelf");
  shelf.SetPosition({100, 0});
  auto& cup = CreateObject("cup", &shelf);
  cup.SetLocalPosition({1, 0});
  EXPECT_EQ(Clone(cup).Position(), Vec3(1, 0, 0));
  EXPECT_EQ(Clone(cup, &shelf).Position(), Vec3(101, 0, 0));
  EXPECT_EQ(Clone(cup, nullptr, Keep::World).Position(), Vec3(101, 0, 0));
  EXPECT_EQ(Clone(cup, Vec3(7, 8, 9), 45, &shelf).Position(), Vec3(7, 8, 9));
}

}  // namespace
}  // namespace Engine
