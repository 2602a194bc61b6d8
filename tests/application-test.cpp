/*
 * Checks the program's frame from outside: the order in which it calls flows, components and
 * physics steps, how recorded input is played into it, and how it refuses bad arguments.
 * Components and a flow write what happens to them into lists at file level, and the tests compare
 * these after calling Application::Frame with a chosen length. Input stays in Input::Changes until
 * a frame has passed, so tests read it before the next Frame.
 */
#include "engine/application.h"

#include <gmock/gmock.h>

#include "engine/data/describe.h"
#include "engine/data/files.h"
#include "engine/input.h"
#include "engine/physics/physics.h"
#include "engine/recording.h"
#include "engine/scene/scene.h"
#include "engine/time.h"
#include "engine/ui/ui.h"
#include "engine/window.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> told;

class Clerk : public Component {
 public:
  void FixedUpdate() override { told.push_back("step"); }
  void Update() override {
    told.push_back("update");
    if (Input::WasPressed("Space")) told.push_back("space");
  }
  void LateUpdate() override { told.push_back("late update"); }
  DESCRIBE(Clerk, (Component))
};
REGISTER(Clerk)

std::vector<float> seen;

// Notes where its object is drawn, after the updates of the frame are done. SetUp does not clear
// this list, so a second test using it would have to.
class Follower : public Component {
 public:
  void LateUpdate() override { seen.push_back(object->Drawn().origin.x); }
  DESCRIBE(Follower, (Component))
};
REGISTER(Follower)

Task<> TellFrames() {
  co_await NextFrame();
  told.push_back("flow");
  co_await EndOfFrame();
  told.push_back("end of frame");
}

class Program : public testing::Test {
 protected:
  void SetUp() override {
    // A frame without length lets go of input and destroyed objects from the test before. The list
    // is cleared after it, as that frame may still write to it.
    Application::Frame(0);
    told.clear();
  }
  Recording Record(std::string_view lines) {
    Files::Write(file, lines);
    return Recording(file);
  }
  const Files::Path file = Files::Data() / "input.jsonl";
};

}  // namespace

TEST_F(Program, TurnsTheGameInOrder) {
  SceneObject& object = CreateObject("clerk");
  object.Add<Clerk>();
  // Runs up to its first wait right here and writes nothing until the next frame.
  TellFrames();
  Input::Press("Space");
  Application::Frame(2 * Time::FixedDelta);
  EXPECT_THAT(told, ElementsAre("flow", "step", "step", "update", "space", "late update", "end of frame"));

  told.clear();
  // No time has passed, so there is no physics step, but the updates still run. Space no longer
  // counts as pressed.
  Application::Frame(0);
  EXPECT_THAT(told, ElementsAre("update", "late update"));
  Destroy(object);
}

TEST_F(Program, LetsTrailsFollowABodySmoothly) {
  SceneObject& object = CreateObject("runner");
  object.Add<Body>().SetType(BodyType::Kinematic);
  object.Get<Body>()->SetVelocity({6, 0});
  object.Add<Follower>();
  for (int i = 0; i < 30; ++i) Application::Frame(1.0 / 60);
  // 6 units a second are 0.1 in a frame of 1/60 second. The drawn place has to advance evenly even
  // if a frame holds no physics step or more than one. The first few frames are left out.
  for (size_t i = 5; i < seen.size(); ++i) EXPECT_NEAR(seen[i] - seen[i - 1], 0.1f, 1e-3f) << i;
  Destroy(object);
}

TEST_F(Program, PlaysRecordedInput) {
  Window::SetSize({1000, 500});
  // The lines are out of order and one is blank: input is played by its time, not by its place in
  // the file.
  Recording input = Record(
      "{\"at\": 2, \"up\": [0.5, 0.5], \"id\": 1}\n"
      "\n"
      "{\"at\": 1, \"down\": [0.25, 0.5], \"id\": 1}\n"
      "{\"at\": 1, \"key\": \"A\"}\n");
  input.Play(0.9);
  EXPECT_TRUE(Input::Changes().empty());

  input.Play(1);
  ASSERT_EQ(Input::Changes().size(), 1u);
  // Places are shares of the window: 0.25 * 1000 and 0.5 * 500.
  EXPECT_EQ(Input::Changes()[0].position, Vec2(250, 250));
  EXPECT_TRUE(Input::Changes()[0].pressed);
  EXPECT_EQ(Input::Typed(), "a");
  // A recorded key is pressed and let go again, so it types without staying held.
  EXPECT_FALSE(Input::IsHeld("A"));

  // Clears the changes; otherwise the press would still be listed next to the release.
  Application::Frame(0);
  input.Play(2);
  ASSERT_EQ(Input::Changes().size(), 1u);
  EXPECT_EQ(Input::Changes()[0].id, 1);
  // The release still knows where the pointer with this id went down.
  EXPECT_EQ(Input::Changes()[0].start, Vec2(250, 250));
  EXPECT_FALSE(Input::Changes()[0].pressed);
  EXPECT_TRUE(input.IsOver());
}

TEST_F(Program, WaitsForAButtonToTap) {
  Recording input = Record("{\"at\": 1, \"tap\": \"Go\"}\n{\"at\": 2, \"key\": \"A\"}\n");
  SceneObject& screen = CreateObject("screen");
  screen.Add<Canvas>().camera = &CreateObject("camera", &screen).Add<Camera>();
  SceneObject& go = CreateObject("Go", &screen);
  go.Add<Rect>().SetSize({200, 100});
  go.Add<Graphic>();
  Button& button = go.Add<Button>();
  int taps = 0;
  button.clicked.Add(button, [&] { ++taps; });
  button.interactable = false;
  // Plays the recording and then turns a frame, so that the button can answer each input before
  // more follows. Successive calls continue one clock.
  const auto play = [&](double from, double to) {
    for (double now = from; now < to; now += 0.05) {
      input.Play(now);
      Application::Frame(0.05f);
    }
  };
  play(0, 5);
  EXPECT_EQ(taps, 0);
  button.interactable = true;
  play(5, 5.5);
  EXPECT_EQ(taps, 1);
  // The key was due one second after the tap. As the tap was held up until about 5, the key comes
  // at about 6, which the next call covers.
  EXPECT_FALSE(input.IsOver()) << "what follows waits as long";
  play(5.5, 6.5);
  EXPECT_TRUE(input.IsOver());
  Destroy(screen);
}

TEST_F(Program, TellsWhatIsWrongWithRecordedInput) {
  const std::pair<const char*, const char*> cases[] = {
      {"{\"at\": 1}", "when"},
      {"{\"quit\": true}", "when"},
      {"{\"at\": 1, \"jump\": true}", "\"jump\""},
      {"{\"at\": 1, \"key\": \"Spaec\"}", "\"Spaec\""},
      {"{\"at\": 1, \"down\": [0.5]}", "1"},
      {"{\"at\": 1, \"down\": [0.5, 0.5], \"quit\": true}", "a line each"},
      {"{\"at\": 1, \"down\"", "parse error"},
  };
  for (const auto& [line, problem] : cases) {
    try {
      Record(std::string("{\"at\": 0, \"quit\": true}\n") + line);
      ADD_FAILURE() << line;
    } catch (const std::exception& error) {
      EXPECT_THAT(error.what(), testing::AllOf(HasSubstr("input.jsonl:2: "), HasSubstr(problem))) << line;
    }
  }
}

TEST_F(Program, RefusesWrongArguments) {
  const std::pair<std::vector<const char*>, const char*> cases[] = {
      {{"--fullscreen"}, "--fullscreen"},       {{"--size"}, "--size needs a value"},
      {{"--size", "100"}, "\"100\""},           {{"--size", "100x"}, "\"100x\""},
      {{"--size", "0x100"}, "\"0x100\""},       {{"--input", "nowhere"}, "nowhere"},
      {{"--data", ""}, "--data needs a value"},
  };
  // Takes a copy, because the program's name has to be put in front of the arguments.
  for (auto [arguments, problem] : cases) {
    arguments.insert(arguments.begin(), "drenwick");
    testing::internal::CaptureStderr();
    EXPECT_EQ(Application::Run(int(arguments.size()), arguments.data(), "Nowhere"), 2);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr(problem));
  }
}

TEST_F(Program, LetsGoOfPointersAndKeysItLoses) {
  Input::Point(PointerChange::Down, {10, 10});
  Input::Press("Space");
  Application::Frame(0);
  Input::Point(PointerChange::Move, {20, 10});
  Input::Point(PointerChange::Move, {30, 10});
  Input::ReleaseAll();
  // Both moves have become one change that holds the latest place, and the release is added behind
  // it.
  ASSERT_EQ(Input::Changes().size(), 2u);
  EXPECT_EQ(Input::Changes()[0].position, Vec2(30, 10));
  EXPECT_EQ(Input::Changes()[1].change, PointerChange::Up);
  EXPECT_FALSE(Input::IsHeld("Space"));
}
