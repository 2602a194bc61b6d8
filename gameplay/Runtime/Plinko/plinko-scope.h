// The scene "PlinkoGameplay": the ball event, which is played without a run.
#pragma once

#include "commons/Runtime/Engine/scene-loader.h"
#include "commons/Runtime/News/news.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// PlinkoRunLoader adds the balls, the event, its layout and the player's progress when it loads the scene.
class PlinkoGameplayLifetimeScope : public SceneScope {
 public:
  std::vector<std::shared_ptr<Settings>> settings;
  Ref<RenderingStack> renderingStack;

  void Configure(Builder& builder) override;
  DESCRIBE(PlinkoGameplayLifetimeScope, (SceneScope), settings, renderingStack)
};

class PlinkoRunLoader final : public virtual Service, public Events::IPlinkoRunLoader {
 public:
  Task<> LoadPlinkoRunAsync(Load load) override;
  Task<> UnloadPlinkoRunAsync() override;

 private:
  const std::weak_ptr<Scope> root = Arguments::Innermost().scope.weak_from_this();
  Needs<ISceneLoader> scenes;
  Needs<News> news;
};

}  // namespace Talvero::Ottrel::Gameplay
