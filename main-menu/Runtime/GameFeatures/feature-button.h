// A way of the menu to something that opens later: not there at first, then quiet behind a lock that tells which world
// to beat, then open. The templates "menu-button", "menu-gift" and "event-ticket" have one; where such a button stands
// in the menu, its feature is named, and `play-screen-settings` tells when that opens.
#pragma once

#include "engine/event.h"
#include "engine/ui/ui.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"

namespace Talvero::Ottrel::MainMenu {

class GameFeatureButton : public Component, public IGameFeatureButton {
 public:
  GameFeatureName featureId;  // none: it is always open
  Ref<Button> button;
  std::vector<Ref<SceneObject>> lockedObjects, unlockedObjects;
  Ref<Text> lockedText;
  Ref<Image> icon, lockedShape;  // the lock's dark shape is that of the icon

  const std::string& FeatureId() const override { return featureId; }
  void SetState(GameFeatureState state, int unlocksAtWorld) override;
  bool IsOpen() const { return isOpen; }
  Event<> changed;
  DESCRIBE(GameFeatureButton, (Component), featureId, button, lockedObjects, unlockedObjects, lockedText, icon,
           lockedShape)

 private:
  bool isOpen = true;
};

}  // namespace Talvero::Ottrel::MainMenu
