/*
 * Checks how values run along curves, gradients and eases, and how an Animator plays named states
 * over hand-driven frames. The fixture's tests read a set of states from JSON, play one by name,
 * push time on with Frame and then look at the object's fields or at the told list. The listeners
 * that Animate attaches write to that list, so a test empties it with Told before the part it
 * wants to judge. A frame lasts 0.1 seconds unless a test passes another length, and the expected
 * numbers follow from that.
 */
#include "engine/scene/animation.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/curve.h"
#include "engine/data/json.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

// A key is x, y, the slope it is reached with and the slope it is left with. Between the keys at 1
// and 3 both slopes are 0, so x = 2 lies exactly halfway between 10 and 20. Duration is the x of
// the last key, 4, and not the distance of 3 between first and last.
TEST(Curve, GoesThroughItsKeysAndIsHeldOutside) {
  const Curve curve{{{1, 10, 0, 0}, {3, 20, 0, -4}, {4, 5, -4, 0}}};
  const std::vector<Vec2> expected = {{-5, 10}, {1, 10}, {2, 15}, {3, 20}, {4, 5}, {99, 5}};
  for (Vec2 point : expected) EXPECT_FLOAT_EQ(curve(point.x), point.y) << "at " << point.x;
  EXPECT_NEAR((curve(3.001f) - curve(3)) / 0.001f, -4, 0.1f);  // leaves the middle key by its own slope
  EXPECT_FLOAT_EQ(curve.Duration(), 4);
}

TEST(Curve, PresetsAreWhatTheirNamesSay) {
  EXPECT_FLOAT_EQ(Curve()(0.5f), 0);
  EXPECT_FLOAT_EQ(Curve::Constant(3)(7), 3);
  // One quarter of the way from 2 to 6, so 10 + 20 / 4 = 15.
  EXPECT_FLOAT_EQ(Curve::Linear({2, 10}, {6, 30})(3), 15);
  EXPECT_FLOAT_EQ(Curve::Linear({2, 10}, {2, 30})(2), 30);  // a jump
  EXPECT_FLOAT_EQ(Curve::EaseInOut()(0.5f), 0.5f);
  // A straight line would give 0.1 here, so this tells a slow start from a linear one.
  EXPECT_LT(Curve::EaseInOut()(0.1f), 0.05f);
}

// Colours and alphas have their own keys at their own times. At 0.25 the alpha is still held at 1,
// as its first key comes at 0.5; at 0.75 it is halfway down to 0.
TEST(Gradient, ColorAndAlphaChangeApart) {
  const Gradient gradient{{{0, {1, 0, 0}}, {1, {0, 0, 1}}}, {{0.5f, 1}, {1, 0}}};
  EXPECT_EQ(gradient(0.25f), Color(0.75f, 0, 0.25f, 1));
  EXPECT_EQ(gradient(0.75f), Color(0.25f, 0, 0.75f, 0.5f));
  EXPECT_EQ(Gradient()(0.5f), Color());
}

// Runs over the described enum values, so an ease added there is checked as well. The end must be
// exactly 1, while the start may be off by a rounding error.
TEST(Ease, GoesFromZeroToOne) {
  for (const EnumValue& ease : EnumValues<Ease>()) {
    EXPECT_NEAR(Eased(static_cast<Ease>(ease.number), 0), 0, 1e-6f) << ease.name;
    EXPECT_EQ(Eased(static_cast<Ease>(ease.number), 1), 1) << ease.name;
  }
  EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
  // 1 - 2^(-10 * 0.1) = 0.5.
  EXPECT_FLOAT_EQ(Eased(Ease::OutExpo, 0.1f), 0.5f);
  EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 4 / 11.0f), 1);  // the ball hits the floor
}

namespace {

struct Lamp : Component {
  float glow = 5;
  bool on = false;
  Color color;
  void OnAnimationEvent(std::string_view name) override { heard.emplace_back(name); }
  std::vector<std::string> heard;
  DESCRIBE(Lamp, (Component), glow, on, color)
};
REGISTER(Lamp)

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() : object(CreateObject("Door")) {}
  ~AnimatorTest() override { Scenes::Close(); }

  // An animator with these states that writes down what it tells.
  Animator& Animate(std::string_view states) {
    Animator& animator = object.Add<Animator>();
    const auto tell = [this](const char* what) {
      return [=, this](std::string_view state) { told.push_back(fmt::format("{} {}", state, what)); };
    };
    // Listeners go in before the first Play, so the entry into the first state is written down
    // too.
    animator.entered.Add(animator, tell("entered"));
    animator.played.Add(animator, tell("played"));
    animator.left.Add(animator, tell("left"));
    animator.set = std::make_shared<AnimationSet>(ReadJson<AnimationSet>(states));
    animator.Play(animator.set->states[0].name);
    return animator;
  }

  // Waiting flows go on before the components update, and Scenes::EndFrame comes last. Tests that
  // destroy the object need this end of frame before they look at what became of its tasks.
  void Frame(float seconds = 0.1f) {
    Engine::Time::BeginFrame(seconds);
    Flows::Frame();
    Scenes::Update();
    Scenes::LateUpdate();
    Flows::EndFrame();
    Scenes::EndFrame();
  }
  void Frames(int count) {
    while (count-- > 0) Frame();
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  SceneObject& object;
  std::vector<std::string> told;
};

// Idle has no tracks, so playing it shows the object as authored. The one key of Shut has no start
// value: x runs from wherever it is to its authored place within 0.2 seconds.
constexpr std::string_view DoorStates = R"({"states": [
  {"name": "Idle"},
  {"name": "Open", "tracks": [
    {"property": "scale", "ease": "Linear", "keys": [[0, 0], [0.4, 1.5]]},
    {"property": "x", "ease": "Linear", "keys": [[0, 0], [0.4, 4]]}]},
  {"name": "Shut", "next": "Idle", "tracks": [{"property": "x", "ease": "Linear", "keys": [[0.2, 0]]}]}]})";

}  // namespace

// Scale keys multiply the authored scale and x keys are added to the authored place. After 0.2 of
// 0.4 seconds the factor is 0.75, giving 2 * 0.75 = 1.5 and -0.75, and x is 10 + 2 = 12.
TEST_F(AnimatorTest, StatesChangeHowAnObjectWasAuthored) {
  object.SetLocalPosition(Vec2(10, 5));
  object.SetLocalScale({2, -1, 1});
  Animator& animator = Animate(DoorStates);

  animator.Play("Open");
  EXPECT_EQ(object.LocalScale(), Vec3(0, 0, 1));  // at once: no frame shows it otherwise
  Frames(2);
  EXPECT_EQ(object.LocalScale(), Vec3(1.5f, -0.75f, 1));
  EXPECT_EQ(object.LocalPosition(), Vec3(12, 5, 0));
  // The new place counts as authored from now on, so the end of the track is 20 + 4 = 24.
  object.SetLocalPosition(Vec2(20, 7));  // other code moves it
  Frames(3);
  EXPECT_EQ(object.LocalScale(), Vec3(3, -1.5f, 1));
  EXPECT_EQ(object.LocalPosition(), Vec3(24, 7, 0));

  animator.Play("Shut");  // starts where the door is, and knows nothing of scale
  EXPECT_EQ(object.LocalScale(), Vec3(2, -1, 1));
  EXPECT_EQ(object.LocalPosition(), Vec3(24, 7, 0));
  Frame();
  // Halfway from 24 back to 20.
  EXPECT_FLOAT_EQ(object.LocalPosition().x, 22);
  Frames(2);
  EXPECT_EQ(object.LocalPosition(), Vec3(20, 7, 0));
}

TEST_F(AnimatorTest, EachStateTellsOfItsEndOnce) {
  Animator& animator = Animate(DoorStates);
  Frame();
  // The last case destroys the object, so it has to stay last: the others still need the animator.
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"played through", [&] { Frames(6), animator.Play("Idle"); }},
      {"cut short", [&] { Frame(), animator.Play("Idle"); }},
      {"switched off", [&] { object.SetActive(false), object.SetActive(true); }},
      {"destroyed", [&] { Destroy(object), Frame(); }},
  };
  for (auto& [name, end] : ends) {
    animator.Play("Open");
    // Drops the entry into Open and whatever the previous case left, so that the first two entries
    // come from the end alone.
    Told();
    end();
    // Even a state that is cut short tells that it was played before it tells that it was left.
    EXPECT_THAT(std::vector(told.begin(), told.begin() + 2), ElementsAre("Open played", "Open left")) << name;
    EXPECT_EQ(std::ranges::count(told, "Open played"), 1) << name;
  }
}

TEST_F(AnimatorTest, WhoWaitsAlwaysGoesOn) {
  Animator& animator = Animate(R"({"states": [
    {"name": "Idle"},
    {"name": "Nod", "seconds": 0.25},
    {"name": "Spin", "seconds": 0.25, "loops": true},
    {"name": "Freeze", "seconds": 1, "speed": "heat"}]})");
  animator.SetFloat("heat", 0);
  // Counts the frames until the wait is over. The limit of 100 keeps a wait that never ends from
  // hanging the test.
  const auto framesOf = [&](std::string_view state, float longest = 5) {
    const Task<> task = animator.PlayAndWait(state, longest);
    int frames = 0;
    for (; !task.IsDone() && frames < 100; ++frames) Frame();
    return frames;
  };
  // 0.25 seconds need three frames of 0.1. A looping state is waited for through one round, and
  // Freeze, which stands still at speed 0, is given up after 0.75 seconds, in the eighth frame. An
  // unknown state is not waited for at all.
  EXPECT_EQ(framesOf("Nod"), 3);
  EXPECT_EQ(framesOf("Spin"), 3);
  EXPECT_EQ(framesOf("Freeze", 0.75f), 8);
  EXPECT_EQ(framesOf("Dance"), 0);

  Task<> cut = animator.PlayAndWait("Nod");
  animator.Play("Spin");
  EXPECT_TRUE(cut.IsDone());
  cut = animator.PlayAndWait("Nod");
  animator.SetEnabled(false);
  EXPECT_TRUE(cut.IsDone());
  EXPECT_EQ(framesOf("Nod"), 0);  // no object plays it now,
  animator.SetEnabled(true);
  EXPECT_EQ(animator.State(), "Nod");  // but it begins with it

  cut = animator.PlayAndWait("Spin");
  Destroy(object);
  Frame();
  EXPECT_TRUE(cut.Dropped());
}

TEST_F(AnimatorTest, AListenerMayStartTheNextState) {
  Animator& animator = Animate(DoorStates);
  // Runs within the Play that leaves Open. The state started here wins: Idle is never entered, and
  // the wait for it is over at once.
  animator.left.Add(animator, [&](std::string_view state) {
    if (state == "Open") animator.Play("Shut");
  });
  animator.Play("Open");
  Told();
  EXPECT_TRUE(animator.PlayAndWait("Idle").IsDone());
  EXPECT_THAT(told, ElementsAre("Open played", "Open left", "Shut entered"));
}

TEST_F(AnimatorTest, BoolsLetOneStateStandInForAnother) {
  Animator& animator = Animate(R"({
    "states": [{"name": "Idle"}, {"name": "Weak", "loops": true}, {"name": "Hit", "seconds": 0.05, "next": "Idle"}],
    "switches": [{"when": "LowHP", "play": "Weak", "insteadOf": "Idle"}]})");
  animator.SetBool("LowHP", true);
  EXPECT_EQ(animator.State(), "Weak");
  animator.Play("Hit");
  EXPECT_EQ(animator.State(), "Hit");
  // Hit ends within this frame and asks for Idle, for which Weak stands in while the bool is set.
  Frame();
  EXPECT_EQ(animator.State(), "Weak");
  Told();
  animator.SetBool("LowHP", true);
  EXPECT_THAT(told, IsEmpty());
  animator.SetBool("LowHP", false);
  EXPECT_EQ(animator.State(), "Idle");
}

TEST_F(AnimatorTest, IncludedStatesPlayWhereTheSetHasNoneOfThatName) {
  auto own = std::make_shared<AnimationSet>(ReadJson<AnimationSet>(R"({"states": [
    {"name": "Idle"}, {"name": "Shut", "tracks": [{"property": "rotation", "keys": [[0, 45]]}]}]})"));
  own->includes.push_back(std::make_shared<AnimationSet>(ReadJson<AnimationSet>(DoorStates)));
  Animator& animator = object.Add<Animator>();
  animator.set = own;
  animator.Play("Open");
  EXPECT_EQ(object.LocalScale(), Vec3(0, 0, 1));
  animator.Play("Shut");
  EXPECT_EQ(object.LocalRotation(), 45);
}

TEST_F(AnimatorTest, MarksAreToldOnceEachWhateverTheFrames) {
  Lamp& lamp = object.Add<Lamp>();
  Animator& animator = Animate(R"({"states": [
    {"name": "Once", "marks": [{"time": 0, "event": "a"}, {"time": 0.15, "event": "b"}, {"time": 0.3, "event": "c"}]},
    {"name": "Round", "seconds": 0.2, "loops": true, "marks": [{"time": 0.05, "event": "tick"}]}]})");
  // With steps of 0.1 the mark at 0.15 falls between two frames and must still be heard. The
  // second pass also shows that playing the current state starts it afresh.
  for (float step : {0.05f, 0.1f}) {
    animator.Play("Once");
    for (int i = 0; i < 10; ++i) Frame(step);
    EXPECT_THAT(std::exchange(lamp.heard, {}), ElementsAre("a", "b", "c"));
  }
  animator.Play("Round");
  Frames(7);
  // 0.7 seconds hold the ticks at 0.05, 0.25, 0.45 and 0.65.
  EXPECT_EQ(lamp.heard.size(), 4);
}

TEST_F(AnimatorTest, ChangesFieldsAndChildren) {
  // Shade hangs below Arm, yet the tracks find it by its bare name. It also goes inactive with
  // Arm, which is what the last track is checked by.
  SceneObject& shade = CreateObject("Shade", &CreateObject("Arm", &object));
  Lamp& lamp = shade.Add<Lamp>();
  Animator& animator = Animate(R"({"states": [{"name": "Idle"}, {"name": "Shine", "tracks": [
    {"path": "Shade", "property": "Lamp.glow", "ease": "Linear", "keys": [[0.2, 9]]},
    {"path": "Shade", "property": "Lamp.color.g", "keys": [[0, 0]]},
    {"path": "Shade", "property": "Lamp.on", "keys": [[0, 0], [0.2, 1]]},
    {"path": "Arm", "property": "active", "keys": [[0, 1], [0.3, 0]]}]}]})");
  animator.Play("Shine");
  Frame();
  // The single key starts from the authored 5, so halfway to 9 is 7.
  EXPECT_FLOAT_EQ(lamp.glow, 7);
  EXPECT_EQ(lamp.color, Color(1, 0, 1));
  EXPECT_FALSE(lamp.on);
  Frame();
  EXPECT_TRUE(lamp.on);
  EXPECT_TRUE(shade.IsActive());
  Frame();
  EXPECT_FALSE(shade.IsActive());
  animator.Play("Idle");
  EXPECT_TRUE(shade.IsActive());
  EXPECT_FLOAT_EQ(lamp.glow, 5);
  EXPECT_FALSE(lamp.on);
}

TEST_F(AnimatorTest, GoesOnOverAStandingGameOnACanvasOnly) {
  for (bool onCanvas : {false, true}) {
    if (onCanvas) object.Add<Canvas>();
    Animator& animator = Animate(DoorStates);
    animator.Play("Open");
    float way = 0;
    // Needs the namespace, as the fixture's own Animate hides this function.
    Engine::Animate(animator, 0.4f, Ease::Linear, [&](float t) { way = t; });
    const Time::Factor pause(0);
    Frames(2);
    // StateTime is a share of the state's length: 0.2 of 0.4 seconds is 0.5.
    EXPECT_FLOAT_EQ(animator.StateTime(), onCanvas ? 0.5f : 0);
    EXPECT_FLOAT_EQ(way, onCanvas ? 0.5f : 0);
  }
}

TEST_F(AnimatorTest, AnimateEndsExactlyOrWithItsOwner) {
  Lamp& lamp = object.Add<Lamp>();
  std::vector<float> steps;
  const auto note = [&](float t) { steps.push_back(t); };
  Task<> task = Engine::Animate(lamp, 0.25f, Ease::Linear, note);
  Frames(5);
  EXPECT_TRUE(task.IsDone());
  // The first call comes at once with 0. The third frame would reach 1.2 but is held to exactly 1,
  // and the two frames after it add nothing.
  EXPECT_THAT(steps, ElementsAre(0, testing::FloatEq(0.4f), testing::FloatEq(0.8f), 1));

  steps.clear();
  task = Engine::Animate(lamp, 0.25f, Ease::Linear, note);
  Destroy(object);
  Scenes::EndFrame();
  Frames(5);
  EXPECT_TRUE(task.Dropped());
  EXPECT_THAT(steps, ElementsAre(0));
}
