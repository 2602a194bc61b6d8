// The player's heroes: those who can grow now first, the locked ones last. Their shards come in the packs below.
#pragma once

#include "game-commons/Runtime/Characters/UI/hero-pull.h"
#include "main-menu/Runtime/Characters/character-status.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

class CharacterCollectionScreenPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  void ShowHeroes();
  void Open(const std::string& characterId);  // in its place

  Element<SceneObject> cards{"Cards"};
  Needs<UiFactory> ui;
  Needs<CharacterUpgradeScreenRequester> upgrades;
  Needs<PlayerCharacterProvider> heroes;
  Needs<HeroGachaFlow> packs;
  Needs<DynamicResourceWidgets> purses;
};

}  // namespace Talvero::Ottrel::MainMenu
