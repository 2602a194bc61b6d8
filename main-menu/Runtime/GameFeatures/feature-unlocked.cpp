#include "main-menu/Runtime/GameFeatures/feature-unlocked.h"

#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel::MainMenu {

class GameFeatureUnlockIcon : public Component {
 public:
  Ref<Image> icon, shape;  // before it opens, its shape is seen
  Ref<Text> featureName;
  DESCRIBE(GameFeatureUnlockIcon, (Component), icon, shape, featureName)
};

void GameFeatureUnlockPresenter::Prepare() {
  for (const std::string& id : context->UnlockedFeatures) {
    const GameFeatureVisuals* looks = FindBy(&GameFeatureVisuals::Id, id, settings->visuals);
    if (!looks) continue;
    const auto& added = Clone(Assets::Component<GameFeatureUnlockIcon>("feature-unlocked-icon"), &*container);
    added.icon->sprite = added.shape->sprite = looks->Icon;
    added.featureName->text = looks->Name;
  }
}

REGISTER(GameFeatureVisuals)
REGISTER(GameFeatureVisualSettings)
REGISTER(GameFeatureUnlockIcon)
PRESENTER(GameFeatureUnlockPresenter, "feature-unlocked")

}  // namespace Talvero::Ottrel::MainMenu
