// The player's heroes: those who can grow now first, the locked ones last. Their shards come in the packs below.
#pragma once

#include "game-commons/Runtime/Characters/UI/hero-pull.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

struct CollectionCardContext {
  std::string CharacterId;
};

class CharacterCollectionCardPresenter final : public Presenter {
 public:
  void Prepare() override;
  Event<> Selected;

 private:
  const Needs<CollectionCardContext> context;
  Element<Button> button{"Card"};
  Element<TextureImage> portrait{"Portrait"};
  Element<Text> name{"Name"}, level{"Level"};
  Element<StarDisplay> stars{"Stars"};
  Element<GachaProgress> progress{"Progress"};
  Element<SceneObject> pip{"Pip"}, lock{"Lock"}, flat{"Flat"}, plate{"Plate"};
  Needs<CharacterCollection> characters;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<PlayerCharacterRepository> records;
  Needs<HeroPullDefaults> costs;
  Needs<HeroTokenRepository> tokens;
};

// Opens the screen on which heroes grow. All of them can be looked at there.
class CharacterUpgradeScreenRequester final : public virtual Service {
 public:
  // Done when it is closed. Whoever has others open below it tells how they make way for the menu.
  Task<> ShowUpgradeScreenAsync(std::string characterId, std::function<void()> goHome = nullptr);

 private:
  Needs<PlayerCharacterProvider> heroes;
  Needs<UiFactory> ui;
};

class CharacterCollectionScreenPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  void ShowHeroes();
  Task<> Open(std::string characterId);

  Element<SceneObject> cards{"Cards"};
  Needs<UiFactory> ui;
  Needs<CharacterUpgradeScreenRequester> upgrades;
  Needs<PlayerCharacterProvider> heroes;
  Needs<HeroGachaFlow> packs;
  Needs<DynamicResourceWidgets> purses;
  Needs<ResourceSettings> resources;
};

}  // namespace Talvero::Ottrel::MainMenu
