/*
 * Puts together the scene of the ball event, loads it and goes back to the menu. Configure
 * registers the settings, systems and services of the scene, while PlinkoRunLoader adds the balls,
 * progress, event and layout that its caller hands in. The launch queue, the balls in play and the
 * counts are shared instances through which systems and services work together. If the scene is
 * started directly, PlinkoTrial makes up an event and goes through the same loader.
 */
#include "gameplay/Runtime/Plinko/plinko-scope.h"

#include "commons/Runtime/Utilities/Fps/frame-rate.h"
#include "engine/data/describe.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/Runtime/Plinko/plinko-waves.h"
#include "gameplay/announce.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

// The systems are listed as text, so whoever renames one of the classes must change its string
// here as well.
static const SystemList plinkoSystems{
    "MessageQueueConsumptionSystem",

    // the board is built
    "PlinkoBackgroundInitializationSystem",
    "PlinkoShapeInitializationSystem",
    "PlinkoBumperInitializationSystem",
    "PneumaticTubeSystem",
    "PlinkoSlotInitializationSystem",

    // balls are thrown, watched and taken off it
    "PlinkoLaunchSystem",
    "PlinkoSuspenseSystem",
    "PlinkoBallMessagesReceiver",

    // what goes on beside it all
    "DelayedExecutionSystem",
    "PlinkoGameplayAnalyticsSystem",
};

class PlinkoGameplayAnalyticsSystem final : public GameplaySystemBase {
 public:
  // Time is added up in fixed steps, not frames, so a reader of the shared context gets it as of
  // the last step.
  void FixedUpdate(float fixedDeltaTime) override { context->RunAccumulatedTime += fixedDeltaTime; }

 private:
  Needs<PlinkoAnalyticsContext> context;
};

// What only its systems share.
static void BindPlinko(Builder& builder) {
  // These must be single instances: the launcher fills the queue that PlinkoLaunchSystem empties,
  // and a copy for each would never pass a ball on.
  builder.RegisterInstance(std::make_shared<PlinkoShapeContext>());
  builder.RegisterInstance(std::make_shared<PlinkoBallLaunchQueue>());
  builder.RegisterInstance(std::make_shared<ActivePlinkoBalls>());
  builder.RegisterInstance(std::make_shared<PlinkoAnalyticsContext>());
  // PlinkoResourceAccumulator uses this one as the sum of the waves already paid, so it starts
  // empty with each scope.
  builder.RegisterInstance(std::make_shared<EarnedResources>());
  builder.Register<PlinkoResourceAccumulator>();
  builder.Register<PlinkoRewardConsumer>();
  builder.Register<PlinkoBumperController>();
  builder.Register<PlinkoBallLoader>();
  builder.Register<PlinkoBallLauncher>();
  builder.Register<PlinkoWaveController>();
}

void PlinkoGameplayLifetimeScope::Configure(Builder& builder) {
  for (const auto& one : settings) builder.RegisterInstance(one);
  builder.RegisterInstance(renderingStack);
  GameplayFpsBindings::Configure(builder);
  GameplayBindings::Systems(builder, plinkoSystems);
  BindPlinko(builder);
  PlinkoAnalyticsBindings::Configure(builder);
  GameplayBindings::Services(builder);
  ContextQueueBinder::Bind(builder);
}

// --- the way in and out

Task<> PlinkoRunLoader::LoadPlinkoRunAsync(Load load) {
  // The scene has to be there before Find can give its scope.
  co_await scenes->LoadSceneAsync("PlinkoGameplay");
  Find<PlinkoGameplayLifetimeScope>()->Build(Living(root), [&](Builder& scope) {
    const auto balls = std::make_shared<PlinkoLoadedBallsContext>();
    balls->LoadedBalls.resize(load.StartingBalls);
    // When balls are loaded later, this is the most that a wave gets: with 5 here and 3 in the
    // player's store, 3 are loaded.
    balls->MinimumLoad = load.MinimumLoadCount;
    scope.RegisterInstance(balls);
    scope.RegisterInstance(load.Progress);
    scope.RegisterInstance(load.Event);
    scope.RegisterInstance(load.Layout);
  });
  news->Tell(PlinkoRunStarted{});
}

Task<> PlinkoRunLoader::UnloadPlinkoRunAsync() {
  co_await scenes->LoadSceneAsync("Main");
  Find<SceneScope>()->Build(Living(root), [](Builder& menu) {
    menu.RegisterInstance(MainMenuLoadingContext{.Source = MainMenuLoadingContext::Main});
  });
}

// Opened by itself, the scene plays an event that isn't in the menu. The variable BALLS says how many make a wave;
// the player gets what he lacks for ten of them.
class PlinkoTrial : public Component {
 public:
  std::string layoutId;

  void OnStart() override { BeginAlone(); }
  DESCRIBE(PlinkoTrial, (Component), layoutId)

 private:
  Task<> BeginAlone() {
    static bool begins = false;  // a scene that fails doesn't try again and again
    // The frame gives PlinkoRunLoader time to build the scope; if there is one by then, the scene
    // was loaded the usual way and the trial stays out.
    co_await NextFrame();
    // The static flag outlives the scene. At the first start there is no scope and the flag is
    // false, so it turns true and Begin loads the scene again; that time a scope is found, or the
    // flag is still true, and either makes it false.
    begins = !Find<PlinkoGameplayLifetimeScope>()->GetScope() && !begins;
    if (begins) Begin(*Scopes::Root());
  }

  void Begin(Scope& root) const {
    const char* wanted = std::getenv("BALLS");
    const int wave = wanted ? std::atoi(wanted) : 5;
    const auto resources = root.Get<PlayerResourceHandler>();
    // With waves of 5 and 12 balls in the store, 50 - 12 leaves 38 to add. Who has 50 or more gets
    // nothing.
    const int missing = 10 * wave - resources->GetAdjustedResourceAmount("balls");
    if (missing > 0) resources->Update("balls", missing);
    const Events::ActiveEventContext event = MakeEvent();
    root.Get<Events::IPlinkoRunLoader>()->LoadPlinkoRunAsync(
        {.StartingBalls = wave,
         .MinimumLoadCount = wave,
         .Event = event,
         .Layout = root.Get<Events::PlinkoLayouts>()->Get(layoutId),
         .Progress = root.Get<Events::PlinkoEventProgressProvider>()->GetProgress(event)});
  }

  Events::ActiveEventContext MakeEvent() const {
    const auto configuration = std::make_shared<Events::PlinkoEventConfiguration>();
    configuration->LayoutId = layoutId;
    // It is static because the returned context is given its address, which must stay valid after
    // this call.
    static Events::Event event;
    event.Configuration = configuration;
    const auto instance = std::make_shared<Events::ActivePlayerEvent>();
    instance->Id = {"trial", "trial"};
    return {instance, &event};
  }
};

REGISTER(PlinkoGameplayLifetimeScope)
REGISTER(PlinkoTrial)

ROOM_SYSTEMS(PlinkoGameplayAnalyticsSystem)

}  // namespace Talvero::Ottrel::Gameplay
