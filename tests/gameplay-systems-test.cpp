#include "commons/Runtime/Gameplay/gameplay-systems.h"

#include <gmock/gmock.h>

#include "engine/application.h"
#include "tests/errors.h"

namespace Talvero::Commons {
namespace {

using testing::ElementsAre;

std::vector<std::string> calls;
std::function<void()> whenDisplayed;

template <int number>
class Witness : public GameplaySystemBase {
 public:
  void Initialize() override { Note("initialize"); }
  GameplayTaskPtr OnDisplay() override { return number == 1 ? Two("shows") : nullptr; }
  void OnDisplayed() override {
    Note("displayed");
    if (whenDisplayed) whenDisplayed();
  }
  GameplayTaskPtr OnGameplayStart() override { return number == 2 ? Two("starts") : nullptr; }
  void OnGameplayStarted() override { Note("started"); }
  void Update(float) override {
    Note("update");
    if (number == 1) throw std::runtime_error("a system that fails");
  }
  void UnscaledUpdate(float) override { Note("unscaled"); }
  void OnPaused(bool paused) override { Note(paused ? "paused" : "resumed"); }
  void Dispose() override { Note("dispose"); }

 private:
  static void Note(std::string what) { calls.push_back(std::to_string(number) + " " + what); }
  static GameplayTaskPtr Two(std::string what) {
    auto once = [=] { return std::make_shared<ActionExecutionTask>([=] { Note(what); }); };
    return std::make_shared<SequentialGameplayTask>(GameplayTasks{once(), once()});
  }
};

struct GameplaySystemsTest : testing::Test {
  GameplaySystemsTest() {
    calls.clear();
    scope = Scope::Build(nullptr, [](Builder& builder) {
      BindGameplaySystem<Witness<1>>(builder);
      BindGameplaySystem<Witness<2>>(builder);
      CommonGameplayBindings::Configure(builder);
    });
    manager = scope->Get<GameplaySystemsManager>();
    state = scope->Get<GameplayStateHandler>();
  }
  ~GameplaySystemsTest() override { scope->Dispose(); }

  std::vector<std::string> Tick() {
    calls.clear();
    manager->Tick();
    return calls;
  }

  std::shared_ptr<Scope> scope;
  std::shared_ptr<GameplaySystemsManager> manager;
  std::shared_ptr<GameplayStateHandler> state;
};

TEST_F(GameplaySystemsTest, GoThroughAllPhases) {
  EXPECT_THAT(calls, ElementsAre("1 initialize", "2 initialize"));
  EXPECT_THROW(state->TogglePause(), std::logic_error);
  manager->Start();
  EXPECT_THROW(manager->Start(), std::logic_error);

  EXPECT_THAT(Tick(), ElementsAre("1 shows"));
  state->TogglePause();
  EXPECT_THAT(Tick(), ElementsAre("1 unscaled", "2 unscaled"));
  state->TogglePause();
  EXPECT_THAT(Tick(), ElementsAre("1 shows", "1 displayed", "2 displayed"));
  EXPECT_THAT(Tick(), ElementsAre("2 starts"));
  EXPECT_THAT(Tick(), ElementsAre("2 starts", "1 started", "2 started"));
  EXPECT_EQ(state->State(), GameplayState::Active);
  EXPECT_THAT(Tick(), ElementsAre("1 update", "2 update")) << "one that fails doesn't stop the others";

  calls.clear();
  state->TogglePause();
  EXPECT_THAT(calls, ElementsAre("1 paused", "2 paused"));
  state->TogglePause();
  state->SetState(GameplayState::Completed);
  EXPECT_THROW(state->TogglePause(), std::logic_error);
  EXPECT_THAT(Tick(), ElementsAre("1 unscaled", "2 unscaled"));
  EXPECT_EQ(TakeErrors(), 1);
}

TEST_F(GameplaySystemsTest, APauseAtTheEndOfAPhaseIsKept) {
  manager->Start();
  whenDisplayed = [this] { state->TogglePause(), whenDisplayed = nullptr; };
  Tick();
  EXPECT_THAT(Tick(), ElementsAre("1 shows", "1 displayed", "1 paused", "2 paused", "2 displayed"));
  EXPECT_EQ(state->State(), GameplayState::Paused);
  state->TogglePause();
  EXPECT_THAT(Tick(), ElementsAre()) << "everyone knows already that everything is shown";
  EXPECT_THAT(Tick(), ElementsAre("2 starts"));
}

// What the scene tells, shortened: a hook's name stands for all its systems in their order.
std::vector<std::string> HooksIn(std::istringstream log) {
  const std::vector<std::string> order{"Tower", "Countdown", "Throw", "Hit", "Break"};
  std::vector<std::string> hooks;
  std::map<std::string, size_t> told;
  for (std::string line; std::getline(log, line);) {
    const size_t colon = line.find("System: ");
    if (colon == std::string::npos) {
      hooks.push_back(line);
      continue;
    }
    const std::string hook = line.substr(colon + 8);
    size_t& count = told[hook];
    EXPECT_EQ(line.substr(0, colon), order[count++ % order.size()]) << hook;
    if (count % order.size() == 0) hooks.push_back(hook);
  }
  return hooks;
}

TEST(FrameworkScene, GoesThroughAllPhases) {
  Application::StartHeadless();  // physics steps come in the same frames whatever ran before
  testing::internal::CaptureStderr();
  Scenes::Load("Framework");
  for (int i = 0; i < 60 * 13; ++i) Application::Frame();
  Application::Close();
  EXPECT_THAT(HooksIn(std::istringstream(testing::internal::GetCapturedStderr())),
              ElementsAre("Initialize", "OnDisplay", "OnDisplayed", "OnGameplayStart", "OnGameplayStarted",  //
                          "LateUpdate", "FixedUpdate", "Update", "OnPaused", "UnscaledUpdate",               //
                          "OnPaused, goes on", "LateUpdate", "FixedUpdate", "Update",                        //
                          "The game is over", "UnscaledUpdate", "Dispose"));
}

TEST(GameplayTasks, TakeTheirTime) {
  DelayGameplayTask wait(1);
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(wait.IsDone());
    wait.Process(0.4f);
  }
  EXPECT_TRUE(wait.IsDone());

  std::vector<float> told;
  FloatActionTask rise(
      0, 10, 1, [&](float value) { told.push_back(value); }, 0.5f);
  for (int i = 0; i < 3; ++i) rise.Process(0.5f);
  EXPECT_THAT(told, ElementsAre(5, 10));
  EXPECT_TRUE(rise.IsDone());

  std::vector<Vec3> places;
  VectorUpdateTaskWithSpeed walk(Vec3(0), {3, 4, 0}, 10, [&](Vec3 place) { places.push_back(place); });
  walk.Process(0.25f);
  walk.Process(0.25f);
  EXPECT_THAT(places, ElementsAre(Vec3(1.5f, 2, 0), Vec3(3, 4, 0)));
  EXPECT_TRUE(walk.IsDone());

  Time::Factor still(0);
  Time::BeginFrame(0.1);
  float lift = 0, glow = 0;
  TweenGameplayTask waits(0.1f, Ease::OutQuad, [&](float t) { lift = t; });
  TweenGameplayTask goesOn(
      0.2f, Ease::OutQuad, [&](float t) { glow = t; }, true);
  waits.Process(Time::Delta());
  goesOn.Process(Time::Delta());
  EXPECT_EQ(lift, 0);
  EXPECT_FLOAT_EQ(glow, 0.75f) << "game time stands still, the screen doesn't";
  EXPECT_FALSE(goesOn.IsDone());
}

TEST(GameplayTasks, OneThatFailsDoesNotKeepTheOthersWaiting) {
  int done = 0;
  auto fails = [] {
    return std::make_shared<ActionExecutionTask>([] { throw std::runtime_error("a task that fails"); });
  };
  auto works = [&] { return std::make_shared<ActionExecutionTask>([&] { ++done; }); };
  auto neverTells = std::make_shared<PredicateGameplayTask>([]() -> bool { throw std::runtime_error("no answer"); });
  SequentialGameplayTask sequence({neverTells, fails(), works()});
  ParallelGameplayTask both({fails(), works()});
  sequence.Process(0);
  both.Process(0);
  EXPECT_EQ(done, 1);
  sequence.Process(0);
  sequence.Process(0);
  EXPECT_EQ(done, 2);
  EXPECT_TRUE(sequence.IsDone() && both.IsDone());
  EXPECT_EQ(TakeErrors(), 3);
}

TEST(GameplayTasks, AFlowThatFailsIsDone) {
  auto task = std::make_unique<AsyncGameplayTask>([]() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("a flow that fails");
  });
  task->Process(0);
  EXPECT_FALSE(task->IsDone());
  Application::StartHeadless();
  Application::Frame();
  EXPECT_TRUE(task->IsDone());
  Application::Close();
  task = nullptr;
  EXPECT_EQ(TakeErrors(), 1);
}

}  // namespace
}  // namespace Talvero::Commons
