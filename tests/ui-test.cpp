/*
 * Plays with the user interface through simulated pointers, keys, wheel and text, and checks where
 * elements stand and who is told. Input is handed to Input, a call of Application::Frame delivers
 * it, and Listener components write what reaches them into the shared list felt, which Felt hands
 * over and empties. Tests of places mostly call Ui::LayoutNow instead of running a frame. Lists
 * adds a scrolling column to the common canvas.
 */
#include "engine/ui/ui.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/data/json.h"
#include "engine/scene/animation.h"
#include "engine/window.h"
#include "tests/playing.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> felt;
std::vector<std::string> Felt() { return std::exchange(felt, {}); }

class Listener : public Component {
 public:
  void OnPointerDown(const Pointer& pointer) override { Tell("down", pointer); }
  void OnPointerUp(const Pointer& pointer) override { Tell("up", pointer); }
  void OnPointerClick(const Pointer& pointer) override { Tell("click", pointer); }
  void OnPointerEnter(const Pointer& pointer) override { Tell("enter", pointer); }
  void OnPointerExit(const Pointer& pointer) override { Tell("exit", pointer); }
  DESCRIBE(Listener, (Component))

 private:
  void Tell(const char* what, const Pointer& pointer) {
    // Pointer 0 goes without a number: "a down" comes from the first finger, "b down1" from the
    // second.
    felt.push_back(fmt::format("{} {}{}", object->name, what, pointer.id ? std::to_string(pointer.id) : ""));
  }
};
REGISTER(Listener)

MATCHER_P(IsNear, point, fmt::format("is near {}, {}", point.x, point.y)) {
  *result_listener << "which is at " << arg.x << ", " << arg.y;
  // A Vec3 loses its depth here, so places are compared on the plane.
  return glm::distance(Vec2(arg), Vec2(point)) < 0.01f;
}

// A canvas in a window of 1920 x 1080 pixels, so that a pixel is a unit. Points count from the middle, upwards.
class Screens : public testing::Test {
 protected:
  Screens() {
    Window::SetSize({1920, 1080});
    // Twice 5.4 over 1080 pixels: 100 units of the canvas are one unit of the world.
    camera.halfHeight = 5.4f;
    canvas.camera = &camera;
    Ui::LayoutNow();
  }
  ~Screens() override {
    Scenes::Close();
    // felt outlives the fixture. It is emptied after Close, so that whatever closing might tell
    // doesn't reach the next test.
    felt.clear();
  }

  static Rect& Element(SceneObject& parent, Vec2 position, Vec2 size, std::string_view name = "element") {
    Rect& rect = CreateObject(name, &parent).Add<Rect>();
    rect.SetPosition(position);
    // While both anchors are at one point, the size delta is the size itself.
    rect.SetSizeDelta(size);
    return rect;
  }
  static Rect& Touchable(SceneObject& parent, Vec2 position, Vec2 size, std::string_view name) {
    Rect& rect = Element(parent, position, size, name);
    rect.object->Add<Graphic>();
    rect.object->Add<Listener>();
    return rect;
  }

  static void Point(PointerChange change, Vec2 point, int id = 0) {
    // Window pixels count from the upper left, downwards: (-100, 50) becomes (860, 490). The 960
    // and 540 fit the window size set in the constructor.
    Input::Point(change, {960 + point.x, 540 - point.y}, id);
    // One frame for each change, so that the next change finds this one handled.
    Application::Frame();
  }
  static void Down(Vec2 point, int id = 0) { Point(PointerChange::Down, point, id); }
  static void Move(Vec2 point, int id = 0) { Point(PointerChange::Move, point, id); }
  static void Up(Vec2 point, int id = 0) { Point(PointerChange::Up, point, id); }
  static void Tap(Vec2 point) {
    Down(point);
    Up(point);
  }

  // These members are initialised before the constructor's body, which uses them; root has to
  // follow canvas.
  Camera& camera = CreateObject("UiCamera").Add<Camera>();
  Canvas& canvas = CreateObject("Canvas").Add<Canvas>();
  SceneObject& root = *canvas.object;
};

// --- places

TEST_F(Screens, ShowTheWholeDesignInEveryShape) {
  // The design is 1920 x 1080. At 1024 x 768 the width decides: the scale is 1024 / 1920 = 0.533,
  // and 768 / 0.533 leaves 1440 units of height. The widest window keeps the height and gains
  // width instead.
  const std::pair<Vec2, Vec2> cases[] = {{{1920, 1080}, {1920, 1080}},
                                         {{1280, 720}, {1920, 1080}},
                                         {{1024, 768}, {1920, 1440}},
                                         {{2520, 1080}, {2520, 1080}}};
  for (const auto& [window, units] : cases) {
    Window::SetSize(window);
    Ui::LayoutNow();
    EXPECT_THAT(root.Get<Rect>()->Size(), IsNear(units)) << window.x;
    // Corner 0 is the lower left, corner 2 the upper right.
    EXPECT_THAT(root.Get<Rect>()->Corners()[2], IsNear(camera.View().max)) << window.x;
    EXPECT_NEAR(canvas.ScaleFactor(), window.x / units.x, 1e-3) << window.x;
  }
}

TEST_F(Screens, RectanglesKeepToTheirAnchors) {
  Rect& panel = Element(root, {100, 50}, {400, 200});
  struct {
    const char* name;
    Vec2 anchorMin, anchorMax, pivot, position, sizeDelta;
    Box inPanel;  // from its lower left
  } cases[] = {
      {"centre", {.5, .5}, {.5, .5}, {.5, .5}, {0, 0}, {40, 20}, {{180, 90}, {220, 110}}},
      {"corner", {1, 1}, {1, 1}, {1, 1}, {-10, -10}, {40, 20}, {{350, 170}, {390, 190}}},
      {"stretched", {0, 0}, {1, 1}, {.5, .5}, {0, 0}, {-20, -40}, {{10, 20}, {390, 180}}},
      {"strip at the bottom", {0, 0}, {1, 0}, {.5, 0}, {0, 5}, {0, 30}, {{0, 5}, {400, 35}}},
      {"right half", {.5, 0}, {1, 1}, {0, 0}, {0, 0}, {0, 0}, {{200, 0}, {400, 200}}},
  };
  // In "stretched" the anchors span 400 x 200 and the delta reduces that to 380 x 160; centred, it
  // leaves 10 at the sides, 20 above and below. In "corner" the pivot is the upper right, 10
  // inside that of the panel: (390, 190), and the lower left is 40 x 20 away.
  for (const auto& [name, anchorMin, anchorMax, pivot, position, sizeDelta, inPanel] : cases) {
    Rect& rect = Element(*panel.object, position, sizeDelta);
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetPivot(pivot);
    Ui::LayoutNow();
    // The panel's origin is its pivot in the middle, so this is (-200, -100).
    const Vec2 lowerLeft = panel.Local().min;
    EXPECT_THAT(panel.object->ToLocal(Vec3(rect.Corners()[0], 0)), IsNear(lowerLeft + inPanel.min)) << name;
    EXPECT_THAT(panel.object->ToLocal(Vec3(rect.Corners()[2], 0)), IsNear(lowerLeft + inPanel.max)) << name;
  }
}

TEST_F(Screens, RectanglesFollowWhoeverMovesTheirObject) {
  Rect& panel = Element(root, {0, 0}, {400, 200});
  Rect& icon = Element(*panel.object, {0, 0}, {20, 20});
  icon.SetAnchors({1, 1});
  Ui::LayoutNow();

  // Moves the object without asking its Rect. The layout must take this over as a new anchored
  // position and not put the icon back: the anchor is (200, 100) from the middle, so the position
  // becomes (-200, -100).
  icon.object->SetPosition(panel.object->Position());
  Ui::LayoutNow();
  EXPECT_THAT(icon.Position(), IsNear(Vec2(-200, -100)));

  // The anchor goes to (300, 100) from the middle, and the kept position of (-200, -100) leads to
  // (100, 0).
  panel.SetSize({600, 200});
  Ui::LayoutNow();
  EXPECT_THAT(icon.object->LocalPosition(), IsNear(Vec2(100, 0)));

  Rect& drawer = Element(root, {500, 0}, {100, 100});
  Ui::LayoutNow();
  icon.object->SetParent(drawer.object);  // stays where it is ...
  icon.SetPosition({-10, -10});           // ... unless told otherwise
  Ui::LayoutNow();
  // The drawer's upper right is (50, 50) from its middle, less 10 each way.
  EXPECT_THAT(icon.object->LocalPosition(), IsNear(Vec2(40, 40)));

  // The copy keeps anchors and position, now measured in the panel: (300, 100) less 10 each way.
  // It stands there without another layout.
  SceneObject& copy = Clone(*icon.object, panel.object);
  EXPECT_THAT(copy.LocalPosition(), IsNear(Vec2(290, 90)));
  const Vec2 start = root.ToWorld({7, 8, 0});
  // A place given in the world wins over the anchored position that the copy brings along.
  EXPECT_THAT(Clone(icon, Vec3(start, 0), 0, panel.object).object->Position(), IsNear(start));
}

TEST_F(Screens, LayoutsPlaceTheirActiveChildren) {
  struct {
    const char* name;
    Direction direction;
    // Where spare room goes: 0, 0 packs the children to the lower left, 1, 1 to the upper right.
    Vec2 align;
    bool stretchAcross;
    float flexible;  // of the second child
    std::vector<Box> places;
  } cases[] = {
      {"row from the left",
       Direction::Row,
       {0, 0},
       false,
       0,
       {{{10, 20}, {60, 50}}, {{65, 20}, {115, 50}}, {{120, 20}, {170, 50}}}},
      {"row in the middle",
       Direction::Row,
       {.5, .5},
       false,
       0,
       {{{65, 65}, {115, 95}}, {{120, 65}, {170, 95}}, {{175, 65}, {225, 95}}}},
      {"column from the top",
       Direction::Column,
       {0, 1},
       true,
       0,
       {{{10, 110}, {280, 140}}, {{10, 75}, {280, 105}}, {{10, 40}, {280, 70}}}},
      {"column with spare room",
       Direction::Column,
       {1, 1},
       false,
       1,
       {{{230, 110}, {280, 140}}, {{230, 55}, {280, 105}}, {{230, 20}, {280, 50}}}},
      {"grid",
       Direction::Grid,
       {0, 1},
       false,
       0,
       {{{10, 100}, {130, 140}}, {{135, 100}, {255, 140}}, {{10, 55}, {130, 95}}}},
  };
  for (const auto& [name, direction, align, stretchAcross, flexible, places] : cases) {
    Rect& panel = Element(root, {0, 0}, {300, 150});
    // Puts the panel's origin at its lower left, from where the places are counted.
    panel.SetPivot({0, 0});
    // The padding is left, bottom, right, top and leaves 270 x 120, from (10, 20) to (280, 140).
    // Three children of 50 and two gaps take 160, so the row in the middle starts at 10 + 110 / 2
    // = 65. The column needs 100 of 120, and the flexible child adds the spare 20 to its 30. A
    // grid row holds two cells, as three would need 370.
    panel.object->Add<Layout>().SetRules({.direction = direction,
                                          .spacing = 5,
                                          .padding = {10, 20, 20, 10},
                                          .align = align,
                                          .cell = {120, 40},
                                          .stretchAcross = stretchAcross});

    std::vector<Rect*> children;
    // The layout has to overrule the position of (3, 4).
    for (int i = 0; i < 3; ++i) children.push_back(&Element(*panel.object, {3, 4}, {50, 30}));
    // This child, the destroyed one and the ignored one are larger than the panel, so counting
    // them would upset the places.
    Element(*panel.object, {0, 0}, {500, 500}).object->SetActive(false);
    Destroy(*Element(*panel.object, {0, 0}, {500, 500}).object);
    // The minimum of 10 is below the child's size of 50 x 30, so it changes nothing while flexible
    // is 0.
    children[1]->object->Add<LayoutElement>().SetWishes({.flexible = flexible, .atLeast = 10});
    Element(*panel.object, {0, 0}, {500, 500}).object->Add<LayoutElement>().SetWishes({.ignored = true});

    Ui::LayoutNow();
    for (int i = 0; i < 3; ++i) {
      // Local counts from the child's pivot; adding the child's position gives coordinates of the
      // panel.
      const Box box = children[i]->Local();
      const Vec2 place = children[i]->object->LocalPosition();
      EXPECT_THAT(box.min + place, IsNear(places[i].min)) << name << ", child " << i;
      EXPECT_THAT(box.max + place, IsNear(places[i].max)) << name << ", child " << i;
    }
  }
}

TEST_F(Screens, PanelsGrowWithWhatIsInThemAtOnce) {
  Rect& list = Element(root, {0, 0}, {300, 0});
  list.object->Add<Layout>().SetRules({.spacing = 10, .fitsContent = true});
  Rect& row = Element(*list.object, {0, 0}, {300, 0});
  row.object->Add<Layout>().SetRules({.direction = Direction::Grid, .cell = {100, 50}, .fitsContent = true});
  for (int i = 0; i < 7; ++i) Element(*row.object, {0, 0}, {1, 1});
  Element(*list.object, {0, 0}, {300, 40});
  // One pass has to settle the inner panel before the outer one: seven cells, three to a row, make
  // three rows of 50, and the list needs 150 + 10 + 40 = 200.
  Ui::LayoutNow();
  EXPECT_THAT(row.Size(), IsNear(Vec2(300, 150)));
  EXPECT_THAT(list.Size(), IsNear(Vec2(300, 200)));
}

TEST_F(Screens, ACanvasWithoutACameraStandsInTheRoom) {
  CreateObject("MainCamera").Add<Camera>();
  SceneObject& enemy = CreateObject("enemy");
  enemy.SetPosition(Vec2(3, 1));
  SceneObject& bar = CreateObject("bar", &enemy);
  bar.SetLocalPosition(Vec2(0, 2));
  bar.Add<Canvas>();
  bar.Get<Rect>()->SetSize({2, 0.5f});
  Rect& fill = Element(bar, {0, 0}, {0, 0});
  fill.StretchToFit();
  Ui::LayoutNow();
  // The bar stands at (3, 1) + (0, 2), and its size counts in units of the world: 2 x 0.5 around
  // (3, 3).
  EXPECT_THAT(fill.Corners()[0], IsNear(Vec2(2, 2.75)));
  EXPECT_THAT(fill.Corners()[2], IsNear(Vec2(4, 3.25)));
  // 108 pixels to a unit are 1080 pixels over a view 10 units high.
  EXPECT_TRUE(fill.ContainsScreenPoint({960 + 3 * 108, 540 - 3 * 108}));
}

// --- pointers

TEST_F(Screens, TheTopmostElementTakesThePointer) {
  Touchable(root, {0, 0}, {100, 100}, "below");
  SceneObject& above = *Touchable(root, {50, 0}, {100, 100}, "above").object;
  Tap({-20, 0});
  // The exit belongs to the tap: a lifted finger is no longer over the element.
  EXPECT_THAT(Felt(), ElementsAre("below enter", "below down", "below up", "below click", "below exit"));
  // Both elements cover this point, as they overlap from 0 to 50; the later sibling is on top.
  Tap({20, 0});
  EXPECT_THAT(Felt(), ElementsAre("above enter", "above down", "above up", "above click", "above exit"));

  CanvasGroup& group = above.Add<CanvasGroup>();
  group.blocksPointer = false;
  Tap({20, 0});
  EXPECT_THAT(Felt(), ElementsAre("below enter", "below down", "below up", "below click", "below exit"));

  // It has no Listener, yet keeps the pointer from the elements beneath it.
  Element(root, {0, 0}, {0, 0}, "blocker").object->Add<Graphic>().object->Get<Rect>()->StretchToFit();
  Tap({20, 0});
  EXPECT_THAT(Felt(), IsEmpty());
}

TEST_F(Screens, WhatIsSwitchedOnBeforeItsCanvasIsSeenWithIt) {
  SceneObject& late = *Touchable(root, {0, 0}, {100, 100}, "late").object;
  SceneObject& scene = CreateObject("Scene");
  root.SetParent(&scene);
  late.SetActive(false);
  Ui::LayoutNow();
  // The order matters: late becomes active while its ancestors are not, so it has to be picked up
  // when the scene comes back.
  scene.SetActive(false);
  late.SetActive(true);
  scene.SetActive(true);
  EXPECT_EQ(Ui::Under({960, 540}), &late);
}

TEST_F(Screens, ElementsAreTouchedWhereTheyAreSeen) {
  SceneObject& card = *Touchable(root, {100, 0}, {100, 100}, "card").object;
  SceneObject& edge = *Touchable(card, {50, 0}, {20, 100}, "edge").object;
  struct {
    float scale;
    Vec3 angles;
    Vec2 point;
    SceneObject* under;
  } cases[] = {
      {1, {0, 0, 0}, {155, 0}, &edge},    {2, {0, 0, 0}, {215, 90}, &edge},  {2, {0, 0, 0}, {155, 90}, &card},
      {1, {0, 0, 90}, {100, 55}, &edge},  {1, {0, 60, 0}, {125, 0}, &edge},  {1, {0, 60, 0}, {140, 0}, nullptr},
      {1, {0, 90, 0}, {100, 0}, nullptr}, {0, {0, 0, 0}, {100, 0}, nullptr},
  };
  // The edge covers 140 to 160 across. Doubled, the card reaches from 0 to 200 and the edge from
  // 180 to 220. A turn of 60 degrees about y halves the widths: the edge lies between 120 and 130,
  // and 140 is free. Turned by 90 about y, or at scale 0, no area is left to hit.
  for (const auto& [scale, angles, point, under] : cases) {
    card.SetLocalScale(scale);
    card.SetLocalEulerAngles(angles);
    EXPECT_EQ(Ui::Under({960 + point.x, 540 - point.y}), under) << scale << ", " << angles.y << ", " << angles.z;
  }
}

TEST_F(Screens, APressedElementOwnsItsPointer) {
  Touchable(root, {-100, 0}, {100, 100}, "a");
  Touchable(root, {100, 0}, {100, 100}, "b");
  Down({-100, 0});
  Down({100, 0}, 1);
  EXPECT_THAT(Felt(), ElementsAre("a enter", "a down", "b enter1", "b down1"));
  // b is under pointer 0 now but gets no enter, because the pointer belongs to a until it is
  // lifted.
  Move({100, 0});
  EXPECT_THAT(Felt(), ElementsAre("a exit"));
  Up({100, 0});
  // No click, as the pointer was let go outside a, and no second exit.
  EXPECT_THAT(Felt(), ElementsAre("a up"));
  Up({100, 0}, 1);
  EXPECT_THAT(Felt(), ElementsAre("b up1", "b click1", "b exit1"));
}

TEST_F(Screens, NobodyInheritsThePointerOfADestroyedElement) {
  Touchable(root, {0, 0}, {100, 100}, "below");
  SceneObject& popup = *Touchable(root, {0, 0}, {100, 100}, "popup").object;
  Down({0, 0});
  // below lies right under the popup and would be told of the move and the release if the press
  // were passed on.
  Destroy(popup);
  Move({1, 0});
  Up({1, 0});
  EXPECT_THAT(Felt(), ElementsAre("popup enter", "popup down"));
}

TEST_F(Screens, ButtonsTellAllTheirListenersUnlessTheyAreOff) {
  Rect& rect = Element(root, {0, 0}, {100, 100}, "button");
  rect.object->Add<Image>();
  // The icon covers the button and has no use for the tap, which must still reach the button on
  // its parent.
  Element(*rect.object, {0, 0}, {100, 100}, "icon").object->Add<Image>();
  Button& button = rect.object->Add<Button>();
  int clicks = 0;
  button.clicked.Add(button, [&] { ++clicks; });
  button.clicked.Add(canvas, [&] { clicks += 10; });
  Tap({0, 0});
  // 1 from the first listener and 10 from the second, so the sum also shows which of them was
  // called.
  EXPECT_EQ(clicks, 11);
  button.interactable = false;
  Tap({0, 0});
  button.interactable = true;
  // The button's own flag is true again; here a group on its parent switches it off.
  root.Add<CanvasGroup>().interactable = false;
  Tap({0, 0});
  EXPECT_EQ(clicks, 11);
}

TEST_F(Screens, AButtonThatIsOffStillLooksSoWhenItComesBack) {
  SceneObject& object = *Element(root, {0, 0}, {100, 100}, "button").object;
  Button& button = object.Add<Button>();
  Animator& animator = object.Add<Animator>();
  animator.set = std::make_shared<AnimationSet>(
      ReadJson<AnimationSet>(R"({"states": [{"name": "Normal"}, {"name": "Disabled", "loops": true}]})"));
  button.interactable = false;
  // The third round is the point: interactable hasn't changed since the first, yet the state was
  // lost while the object was hidden and has to be set again.
  for (const bool shown : {true, false, true}) {
    object.SetActive(shown);
    Frames(2);
    EXPECT_EQ(animator.State(), shown ? "Disabled" : "");
  }
}

TEST_F(Screens, KeysReachTheButtonsThatATapWouldReach) {
  std::vector<std::string> clicked;
  const auto add = [&](std::string name) {
    SceneObject& object = *Element(root, {0, 0}, {100, 100}, name).object;
    object.Add<Image>();
    Button& button = object.Add<Button>();
    button.key = "Escape";
    // name is captured by copy, because the parameter ends with the call of add.
    button.clicked.Add(button, [&clicked, name] { clicked.push_back(name); });
    return Ref(&object);
  };
  const auto press = [] {
    // Down and up within one frame still have to count as a press.
    Input::Press("Escape");
    Input::Release("Escape");
    Application::Frame();
  };
  add("pause");
  const Ref<SceneObject> close = add("close");
  press();
  // Another frame, to show that the press isn't repeated.
  Application::Frame();
  // Both buttons share place and key. close was created later and covers pause, so it alone gets
  // the key, as it would get a tap.
  EXPECT_THAT(clicked, ElementsAre("close"));
  Destroy(*close);
  Application::Frame();
  press();
  EXPECT_THAT(clicked, ElementsAre("close", "pause"));
}

TEST_F(Screens, TheOldToggleReportsBeforeTheNewOne) {
  root.Add<ToggleGroup>();
  std::vector<Toggle*> tabs;
  for (int i = 0; i < 3; ++i) {
    Rect& rect = Element(root, {i * 100, 0}, {90, 90}, fmt::format("tab{}", i));
    rect.object->Add<Graphic>();
    tabs.push_back(&rect.object->Add<Toggle>());
    tabs[i]->changed.Add(canvas, [i](bool on) { felt.push_back(fmt::format("{} {}", i, on ? "on" : "off")); });
  }
  // The false switches it on without telling the listeners.
  tabs[0]->Set(true, false);
  EXPECT_THAT(Felt(), IsEmpty());
  Tap({200, 0});
  EXPECT_THAT(Felt(), ElementsAre("0 off", "2 on"));
  // In a group, tapping the toggle that is on doesn't switch it off.
  Tap({200, 0});
  EXPECT_THAT(Felt(), IsEmpty());
}

// --- scrolling

class Lists : public Screens {
 protected:
  // 20 buttons in a column, of which five are seen.
  Lists() {
    view.content = &list;
    list.SetAnchors({0, 1}, {1, 1});
    // Hung from the window's top edge, the list has Position().y = 0 at its start. Scrolling
    // towards the end raises y, up to 2000 - 500 = 1500.
    list.SetPivot({.5, 1});
    // The buttons are created with no width; stretching gives them the 400 of the window.
    list.object->Add<Layout>().SetRules({.stretchAcross = true, .fitsContent = true});
    for (int i = 0; i < 20; ++i) Touchable(*list.object, {0, 0}, {0, 100}, std::to_string(i));
    Application::Frame();
  }

  Rect& window = Element(root, {0, 0}, {400, 500});
  // The comma operator yields the ScrollView, so the reference binds to it after the Graphic has
  // been added.
  ScrollView& view = (window.object->Add<Graphic>(), window.object->Add<ScrollView>());
  Rect& list = Element(*window.object, {0, 0}, {0, 0});
};

TEST_F(Lists, ScrollingTakesThePointerFromAButton) {
  Down({0, 210});
  // A slip of 5 leaves the click intact. The move of 50 in the next part counts as scrolling and
  // ends the press with "up" but no "click".
  Move({0, 215});
  Up({0, 215});
  EXPECT_THAT(Felt(), ElementsAre("0 enter", "0 down", "0 up", "0 click", "0 exit"));

  Down({0, 10});
  Move({0, 60});
  EXPECT_THAT(Felt(), ElementsAre("2 enter", "2 down", "2 up", "2 exit"));
  for (int y = 60; y <= 160; y += 10) Move({0, y});
  // Counted from 60, where scrolling took over, and not from the press at 10.
  EXPECT_NEAR(list.Position().y, 100, 1);
  Up({0, 160});
  EXPECT_THAT(Felt(), IsEmpty());
  // The finger is gone; the speed of the drag carries the list on from about 100.
  Wait(1);
  EXPECT_GT(list.Position().y, 200) << "flung on";
}

TEST_F(Lists, HiddenPartsCantBeTouched) {
  // The window reaches from 250 to -250. This point is 10 inside its upper edge, the next one 10
  // beyond it.
  EXPECT_EQ(Ui::Under({960, 540 - 240})->name, "0");
  EXPECT_EQ(Ui::Under({960, 540 - 260}), nullptr);
  // For y, 1 is the start of the list and 0 its end.
  view.SetNormalized({0, 0});
  EXPECT_EQ(Ui::Under({960, 540 + 240})->name, "19");
  EXPECT_EQ(Ui::Under({960, 540 + 260}), nullptr);
}

TEST_F(Lists, TurnWithTheWheel) {
  Move({0, 0});
  Input::TurnWheel(-1);
  Wait(1);
  EXPECT_GT(list.Position().y, 100);
  // More than the way back, and still the list has to come to rest exactly at its start.
  Input::TurnWheel(5);
  Wait(2);
  EXPECT_FLOAT_EQ(view.Normalized().y, 1);
}

TEST_F(Lists, GlideToAnyPart) {
  // Bringing the middle of button 10 to the middle of the window means scrolling by 1050 - 250 =
  // 800.
  view.ScrollToPage(10);
  Wait(1);
  EXPECT_EQ(Ui::Under({960, 540})->name, "10");
  // The last button would need 1950 - 250 = 1700, but the list ends at 1500.
  view.ScrollToPage(19);
  Wait(1);
  EXPECT_NEAR(view.Normalized().y, 0, 1e-3) << "no farther than its end";
  EXPECT_FALSE(view.InTransition());
}

TEST_F(Lists, SpringBackFromTheirEnds) {
  EXPECT_EQ(view.Normalized().y, 1);
  Down({0, 0});
  Move({0, -50});
  Move({0, -150});
  // y falls below 0 when the list is pulled down past its start.
  EXPECT_LT(list.Position().y, -20);
  Up({0, -150});
  Wait(2);
  EXPECT_FLOAT_EQ(view.Normalized().y, 1);
}

TEST_F(Screens, PagesComeToRest) {
  Rect& window = Element(root, {0, 0}, {800, 400});
  window.object->Add<Graphic>();
  ScrollView& view = window.object->Add<ScrollView>();
  view.horizontal = view.paged = true;
  view.vertical = false;
  Rect& content = Element(*window.object, {0, 0}, {0, 400});
  // With anchor and pivot at the left, page n stands at x = -800 n.
  content.SetAnchors({0, .5});
  content.SetPivot({0, .5});
  view.content = &content;
  content.object->Add<Layout>().SetRules({.direction = Direction::Row, .fitsContent = true});
  // Their size of 10 doesn't matter: paging gives them the width of the window, as page 2 at -1600
  // shows.
  for (int i = 0; i < 4; ++i) Element(*content.object, {0, 0}, {10, 10});
  std::vector<int> reached;
  view.pageReached.Add(canvas, [&](int page) { reached.push_back(page); });

  view.JumpToPage(2);
  // Page gives the target at once, while the position is checked after a frame.
  EXPECT_EQ(view.Page(), 2);
  Application::Frame();
  EXPECT_THAT(content.Position(), IsNear(Vec2(-1600, 0)));

  Down({0, 0});
  // 100 of 800 is far less than half a page, so it is the speed that turns it.
  for (int x = 0; x <= 100; x += 20) Move({x, 0});
  Up({100, 0});
  EXPECT_TRUE(view.InTransition());
  Frames(120);
  // The list holds no 2, as the jump to page 2 isn't reported.
  EXPECT_THAT(reached, ElementsAre(1)) << "a fling turns the page";

  view.ScrollToPage(1);
  Application::Frame();
  EXPECT_THAT(reached, ElementsAre(1, 1)) << "also when it is there already";

  Down({0, 0});
  Move({-50, 0});
  Application::Frame();
  Move({-9000, 0});
  Application::Frame();
  // Page 3, the last, stands at -2400, so the content has been pulled beyond its end.
  EXPECT_LT(content.Position().x, -2400);
  EXPECT_EQ(view.Normalized().x, 1) << "dragged far out, it still shows a page";
}

TEST_F(Screens, TextIsTypedWhereItWasClicked) {
  Rect& rect = Element(root, {0, 0}, {100, 100});
  rect.object->Add<Graphic>();
  TextInput& input = rect.object->Add<TextInput>();
  // Typed before the input was clicked, so it must not turn up later.
  Input::Type("x");
  Application::Frame();
  Tap({0, 0});
  Input::Type("né");
  Application::Frame();
  Input::Type("o");
  // Comes after the "o" in the same frame, and the order counts: handled first, it would take the
  // "é" and leave "no".
  Input::Press("Backspace");
  Application::Frame();
  // Outside the input, which ends at 50, so what is typed next no longer belongs to it.
  Tap({300, 0});
  Input::Type("x");
  Application::Frame();
  EXPECT_EQ(input.value, "né");
}

}  // namespace
}  // namespace Engine
