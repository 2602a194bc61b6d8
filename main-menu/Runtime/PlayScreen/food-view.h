// The meal that the player earns in a world: one layer after the other falls onto it.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/scene.h"

namespace Talvero::Ottrel::MainMenu {

class PlayScreenFoodView : public Component {
 public:
  std::vector<Ref<SceneObject>> layers;  // the lowest first

  int TopLayer() const { return static_cast<int>(layers.size()); }
  Task<> PlayDrop(int count);  // done when that many lie still
  void PlayFinished();         // nothing is missing

  void OnCreated() override;
  DESCRIBE(PlayScreenFoodView, (Component), layers)
};

}  // namespace Talvero::Ottrel::MainMenu
