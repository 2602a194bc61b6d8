// The world behind the menu, with a hero in front of it.
#pragma once

#include "engine/drawing/render.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::MainMenu {

class MenuStage : public Component {
 public:
  Ref<SceneObject> scenery;  // where the world's landscape goes
  Ref<SceneObject> place;    // where the hero stands

  void ShowWorld(const WorldConfiguration& world);
  void ShowHero(const CharacterConfiguration& hero);
  void HideHero();
  void Cheer();  // the hero jumps for joy

  void Update() override;
  DESCRIBE(MenuStage, (Component), scenery, place)

 private:
  Ref<SceneObject> landscape, figure;
};

}  // namespace Talvero::Ottrel::MainMenu
