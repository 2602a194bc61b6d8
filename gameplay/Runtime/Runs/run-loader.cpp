#include "gameplay/Runtime/Runs/run-loader.h"

#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "gameplay/Runtime/Loading/loading-screen.h"
#include "gameplay/Runtime/Plinko/plinko-scope.h"
#include "gameplay/Runtime/Runs/run-progress.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {

// What belongs to the run, and not to the scene.
static void BindRun(Builder& builder, const IRunLoader::Load& load, const RoomBuildContext& room) {
  builder.RegisterInstance(load.run);
  builder.RegisterInstance(load.world);
  builder.RegisterInstance(std::make_shared<std::vector<EnemyDamage>>(load.enemyDamage));
  builder.RegisterInstance(room.RoomRngContext);
  builder.RegisterInstance(room.RoomConfiguration).As<IRoomConfiguration>();
  for (const auto& object : load.injectedRunObjects) builder.RegisterInstance(object);
}

Task<> RunLoader::LoadRunAsync(Load load) {
  co_await scenes->LoadSceneAsync("Gameplay");
  const ActiveRun& run = *load.run;
  for (const auto& keys : crashReports)
    keys->SetKey("world_index", fmt::format("{}_{}_{}_{}_{}", NameOf(run.RunType), run.WorldIndex, run.CurrentRoomIndex,
                                            run.RoomSubIndex, run.TotalRoomCount));
  const RoomBuildContext room = builder->Build(*load.world, run);
  Find<GameplayLifetimeScope>()->Build(Living(root), [&](Builder& scope) {
    BindRun(scope, load, room);
    const int binding = loadingTimer->StartTracking();
    ContextQueueBinder::Bind(scope, load.contextCollections);
    loadingTimer->FinishTracking("context queue binding", binding);
  });
}

Task<> RunLoader::UnloadRunAsync(bool win) {
  MainMenuLoadingContext context{.Source = MainMenuLoadingContext::Main, .Win = win};
  const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
  const bool isBuilt = room && room->GetScope();  // it isn't when the room could not be loaded
  if (const auto event = isBuilt ? room->GetScope()->TryGet<GameplayEventIdContext>() : nullptr) {
    context.Source = MainMenuLoadingContext::Event;
    context.EventId = event->EventId;
  }
  co_await scenes->LoadSceneAsync("Main");
  Find<SceneScope>()->Build(Living(root), [&](Builder& menu) { menu.RegisterInstance(context); });
}

// The menu comes up because the game has started, not after a run.
class PlaceholderPostSplashDecorator final : public virtual Service, public IPostSplashScopeDecorator {
 public:
  void Decorate(Builder& builder) override {
    builder.RegisterInstance(MainMenuLoadingContext{.Source = MainMenuLoadingContext::Splash});
  }
};

void RootGameplayBindings::Configure(Builder& builder) {
  builder.Register<RunLoader>();
  builder.Register<PlinkoRunLoader>();
  builder.Register<RoomBuilder>();
  builder.Register<RunCloser>();
  builder.Register<EnemyDamageProvider>();
  builder.Register<LoadingScreenController>();
  builder.Register<PlaceholderPostSplashDecorator>();
}

}  // namespace Talvero::Ottrel::Gameplay
