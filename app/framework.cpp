// A scene in which the systems of a small room play by themselves: heroes are thrown at a tower of boxes. Each system
// says in the log when one of its hooks is called first, and again after a pause, so that the log shows their order.
#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/lists.h"
#include "engine/scene/scene-scope.h"
#include "engine/sound/audio.h"
#include "engine/time.h"
#include "gameplay/Runtime/Messages/message-queue.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"

namespace Talvero::Ottrel::Gameplay {

// What stands in the scene.
class FrameworkStage : public Component {
 public:
  // The order of the children matters: the boxes appear in it, and the first child of heroes is
  // the next to be thrown. HitSystem ends the game when heroes has no children left.
  Ref<SceneObject> tower, heroes;  // their children are switched off until it is their turn
  Ref<Text> title;
  std::shared_ptr<Sound> appears, thrown;
  DESCRIBE(FrameworkStage, (Component), tower, heroes, title, appears, thrown)
};

// Holds only the length of the relative velocity, so a listener can't tell from which side the
// blow came.
struct BoxHitContext {
  float speed = 0;
};

class FrameworkBox : public Component {
 public:
  void OnContactBegin(const Contact& contact) override {
    // A contact without a body on the other side sends nothing and so can't become a hit.
    if (!contact.otherBody) return;
    // Slow contacts are sent too, and it is HitSystem that leaves them out. A relative velocity of
    // (3, 4) is sent as speed 5.
    MessageBus<BoxHitContext>::SendMessage({glm::length(contact.relativeVelocity)});
  }
  DESCRIBE(FrameworkBox, (Component))
};

// One wish for a throw. ThrowSystem creates it in Update and uses it up in FixedUpdate.
struct ThrowContext {
  Ref<Body> hero;
  Vec2 velocity{0};
};
using ThrowQueue = ReferenceContextCollectionBase<ThrowContext>;

// A system that overrides one of these hooks must also call the version here, or that hook is
// missing from the log.
class TalkingSystem : public GameplaySystemBase {
 public:
  void Initialize() override { Tell("Initialize"); }
  GameplayTaskPtr OnDisplay() override { return Tell("OnDisplay"), nullptr; }
  void OnDisplayed() override { Tell("OnDisplayed"); }
  GameplayTaskPtr OnGameplayStart() override { return Tell("OnGameplayStart"), nullptr; }
  void OnGameplayStarted() override { Tell("OnGameplayStarted"); }
  void FixedUpdate(float) override { Tell("FixedUpdate"); }
  void Update(float) override { Tell("Update"); }
  void LateUpdate(float) override { Tell("LateUpdate"); }
  void UnscaledUpdate(float) override { Tell("UnscaledUpdate"); }
  void OnPaused(bool paused) override {
    // Emptied before Tell is called, so that this hook is logged at every change and the others
    // speak once more after it.
    told.clear();
    Tell(paused ? "OnPaused" : "OnPaused, goes on");
  }
  void Dispose() override { Tell("Dispose"); }

 private:
  void Tell(std::string_view hook) {
    if (IsIn(hook, told)) return;
    told.push_back(hook);
    // The class is polymorphic, so typeid of the object gives the derived system's type and not
    // TalkingSystem.
    Log::Info("{}: {}", SimpleNameOf(typeid(*this)), hook);
  }
  // These are views and not copies. They stay valid because every hook passed to Tell is a string
  // literal.
  std::vector<std::string_view> told;
};

// The boxes appear one after the other.
class TowerSystem final : public TalkingSystem {
 public:
  // Only builds the tasks; a box is switched on when its own task runs. By then the loop is over,
  // so each lambda keeps its own Ref to its box.
  GameplayTaskPtr OnDisplay() override {
    TalkingSystem::OnDisplay();
    GameplayTasks tasks;
    for (SceneObject* box : stage->tower->Children())
      tasks.push_back(std::make_shared<ActionExecutionTask>([this, box = Ref(box)] { Show(*box); }, 0.12f));
    return std::make_shared<SequentialGameplayTask>(std::move(tasks));
  }

 private:
  void Show(SceneObject& box) {
    box.SetActive(true);
    Audio::Play(stage->appears);
  }
  NeedsRef<FrameworkStage> stage;
};

class CountdownSystem final : public TalkingSystem {
 public:
  // Gives six tasks in a row, a word and then half a second of waiting, three times. The countdown
  // so takes about 1.5 seconds, and the last word also stands for its half second before the
  // sequence ends.
  GameplayTaskPtr OnGameplayStart() override {
    TalkingSystem::OnGameplayStart();
    GameplayTasks tasks;
    for (const char* text : {"Ready", "Steady", "Throw!"}) {
      tasks.push_back(std::make_shared<ActionExecutionTask>([this, text] { stage->title->text = text; }));
      tasks.push_back(std::make_shared<DelayGameplayTask>(0.5f));
    }
    return std::make_shared<SequentialGameplayTask>(std::move(tasks));
  }

 private:
  NeedsRef<FrameworkStage> stage;
};

// Asks for the next throw when the last hero is gone, and throws in the physics step.
class ThrowSystem final : public TalkingSystem {
 public:
  void Update(float deltaTime) override {
    TalkingSystem::Update(deltaTime);
    // Read anew at each update: the code counts on a destroyed hero leaving this list, so that the
    // one behind it moves up to index 0.
    const auto heroes = stage->heroes->Children();
    // An active first hero is still on its way. The look into the queue is needed because several
    // updates can come before the next physics step, and each would ask for the same hero again.
    if (heroes.empty() || heroes[0]->IsActive() || throws->Any()) return;
    throws->Create({heroes[0]->Get<Body>(), {11, 5}});
  }

  void FixedUpdate(float fixedDeltaTime) override {
    TalkingSystem::FixedUpdate(fixedDeltaTime);
    for (const ThrowContext& wanted : throws->Values()) {
      // Being active also keeps Update from asking for this hero again once its request has left
      // the queue.
      wanted.hero->object->SetActive(true);
      wanted.hero->SetVelocity(wanted.velocity);
      Audio::Play(stage->thrown);
      // The lambda copies the Ref to the hero, because the request itself is removed below. The
      // delay sets the pace of the game: the next hero can't be asked for until this one is gone.
      delayed->Create({2.5f, [hero = wanted.hero] { Destroy(*hero->object); }});
      // Must stay last, as wanted refers to an entry of the queue and the lines above still read
      // it.
      throws->SafeRemove(wanted);
    }
  }

 private:
  NeedsRef<FrameworkStage> stage;
  Needs<ThrowQueue> throws;
  Needs<DelayedExecutionQueue> delayed;
};

// Stops the game for a second while the second hero flies.
class BreakSystem final : public TalkingSystem {
 public:
  void Update(float deltaTime) override {
    TalkingSystem::Update(deltaTime);
    played += deltaTime;
    // The flag taken is set in OnPaused and not here, so a pause that came from elsewhere uses up
    // the break as well.
    if (!taken && played > 3) pauses->TogglePause();
  }
  void UnscaledUpdate(float deltaTime) override {
    TalkingSystem::UnscaledUpdate(deltaTime);
    left -= deltaTime;
    if (paused && left <= 0) pauses->TogglePause();
  }
  void OnPaused(bool on) override {
    TalkingSystem::OnPaused(on);
    paused = on;
    taken = true;
    // A factor of 0 holds the game's time and 1 lets it run again. The end of the break is
    // therefore looked for in UnscaledUpdate.
    time.Set(on ? 0 : 1);
    if (on) stage->title->text = "A short break";
  }

 private:
  NeedsRef<FrameworkStage> stage;
  Needs<GameplayStateHandler> pauses;
  float played = 0, left = 1;
  bool paused = false, taken = false;
  Time::Factor time;
};

// Counts what the boxes report, and ends the game after the last hero.
class HitSystem final : public TalkingSystem {
 public:
  void OnGameplayStarted() override {
    TalkingSystem::OnGameplayStarted();
    // Contacts reported before this hook are not counted. The comparison adds 1 or 0: a speed of 1
    // adds nothing, 1.2 adds one hit.
    MessageBus<BoxHitContext>::RegisterListener(*this, [this](const BoxHitContext& hit) { hits += hit.speed > 1; });
  }
  void LateUpdate(float deltaTime) override {
    TalkingSystem::LateUpdate(deltaTime);
    const bool over = stage->heroes->Children().empty();
    // Without a hit the title keeps what other systems wrote. Seven hits read "7 hits", and "7
    // hits, well thrown!" once no hero is left; the text is set before the check below so that the
    // ending shows too.
    if (hits > 0) stage->title->text = fmt::format("{} hits{}", hits, over ? ", well thrown!" : "");
    if (!over) return;
    state->SetState(GameplayState::Completed);
    Log::Info("The game is over");
  }

 private:
  NeedsRef<FrameworkStage> stage;
  Needs<GameplayStateHandler> state;
  int hits = 0;
};

class FrameworkScope : public SceneScope {
 public:
  // Built without a parent, so whatever the systems need has to be registered in Configure.
  void OnStart() override { Build(nullptr); }
  void Configure(Builder& builder) override {
    // The stage is taken from the scope's own object, so both components must sit together.
    builder.RegisterInstance(object->Get<FrameworkStage>());
    builder.RegisterInstance(std::make_shared<ThrowQueue>(2));
    builder.RegisterInstance(std::make_shared<DelayedExecutionQueue>(10));
    builder.Register<MessageBusDispatcher>();
    BindGameplaySystem<MessageQueueConsumptionSystem>(builder);
    BindGameplaySystem<TowerSystem>(builder);
    BindGameplaySystem<CountdownSystem>(builder);
    BindGameplaySystem<ThrowSystem>(builder);
    BindGameplaySystem<HitSystem>(builder);
    BindGameplaySystem<BreakSystem>(builder);
    BindGameplaySystem<DelayedExecutionSystem>(builder);
    CommonGameplayBindings::Configure(builder);
  }
  DESCRIBE(FrameworkScope, (SceneScope))
};

REGISTER(FrameworkStage)
REGISTER(FrameworkBox)
REGISTER(FrameworkScope)

}  // namespace Talvero::Ottrel::Gameplay
