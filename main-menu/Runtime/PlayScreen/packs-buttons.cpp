// The menu's ways to talents and to heroes. Their packs lie there, too.
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"

namespace Talvero::Ottrel::MainMenu {

// Its pip tells that there is a key for a pack.
template <class TScreen>
class PacksButton : public PipButton {
 public:
  explicit PacksButton(std::string keyId) : keyId(std::move(keyId)) {}
  void Prepare() override {
    button->clicked.Add(*this, [this] { ui->CreateOverlay<TScreen>(); });
    balances->PlayerResourceUpdated.Add(*this, [this](auto&) { RefreshPip(); });
    PipButton::Prepare();
  }
  bool IsPipActive() const override { return balances->GetAdjustedResourceAmount(keyId) > 0; }

 private:
  const std::string keyId;
  Element<Button> button;
  Needs<UiFactory> ui;
  Needs<PlayerResourceHandler> balances;
};

class TalentButtonPresenter final : public PacksButton<TalentsScreenPresenter> {
 public:
  explicit TalentButtonPresenter(std::shared_ptr<ResourceSettings> resources) : PacksButton(resources->talentKeys) {}
};
PRESENTER(TalentButtonPresenter)

// One of them may also be ready to grow: then the first one is.
class HeroesButtonPresenter final : public PacksButton<CharacterCollectionScreenPresenter> {
 public:
  explicit HeroesButtonPresenter(std::shared_ptr<ResourceSettings> resources) : PacksButton(resources->heroKeys) {}
  bool IsPipActive() const override {
    const auto& all = characters->characters;
    return PacksButton::IsPipActive() || std::ranges::any_of(all, [this](const auto& hero) {
             return heroes->HasUnlockedCharacter(hero->id) && availability->CanGrow(hero->id);
           });
  }

 private:
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterUpgradeAvailability> availability;
};
PRESENTER(HeroesButtonPresenter)

}  // namespace Talvero::Ottrel::MainMenu
