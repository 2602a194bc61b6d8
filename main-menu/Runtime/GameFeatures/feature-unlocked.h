// Celebrates what has just opened in the menu.
#pragma once

#include "engine/data/assets.h"
#include "game-commons/names.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {

// How a feature looks where the menu speaks of it.
struct GameFeatureVisuals {
  GameFeatureName Id;
  std::string Name;
  std::shared_ptr<Sprite> Icon;
  DESCRIBE(GameFeatureVisuals, (), Id, Name, Icon)
};
class GameFeatureVisualSettings : public Settings {
 public:
  std::vector<GameFeatureVisuals> visuals;
  DESCRIBE(GameFeatureVisualSettings, (), visuals)
};

struct GameFeatureUnlockContext {
  std::vector<GameFeatureName> UnlockedFeatures;
};

class GameFeatureUnlockPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  Needs<GameFeatureUnlockContext> context;
  Needs<GameFeatureVisualSettings> settings;
  Element<SceneObject> container{"Features"};
};

}  // namespace Talvero::Ottrel::MainMenu
