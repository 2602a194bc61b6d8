// The menu's ways to talents and to heroes.
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"

namespace Talvero::Ottrel::MainMenu {

// Each change of a balance may change its pip.
template <class TScreen>
class CollectionButton : public PipButton {
 public:
  void Prepare() override {
    button->clicked.Add(*this, [this] { ui->CreateOverlay<TScreen>(); });
    balances->PlayerResourceUpdated.Add(*this, [this](auto&) { RefreshPip(); });
    PipButton::Prepare();
  }

 protected:
  Needs<PlayerResourceHandler> balances;

 private:
  Element<Button> button;
  Needs<UiFactory> ui;
};

// Its pip tells that there is a key for a pack.
class TalentButtonPresenter final : public CollectionButton<TalentsScreenPresenter> {
  bool IsPipActive() const override {
    return balances->GetAdjustedResourceAmount(resources->talentKeys) > 0 && packs->CanPull();
  }
  Needs<ResourceSettings> resources;
  Needs<TalentGachaController> packs;
};
PRESENTER(TalentButtonPresenter)

// Its pip tells that a hero can grow.
class HeroesButtonPresenter final : public CollectionButton<CharacterCollectionScreenPresenter> {
  bool IsPipActive() const override {
    return std::ranges::any_of(characters->characters, [this](const auto& hero) {
      return heroes->HasUnlockedCharacter(hero->id) && availability->CanGrow(hero->id);
    });
  }
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterUpgradeAvailability> availability;
};
PRESENTER(HeroesButtonPresenter)

}  // namespace Talvero::Ottrel::MainMenu
