// The hero who stands in the menu.
#include "commons/Runtime/Feedback/feedback.h"
#include "engine/random.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "main-menu/Runtime/Characters/character-status.h"
#include "main-menu/Runtime/PlayScreen/menu-stage.h"

namespace Talvero::Ottrel::MainMenu {

// A hero that can grow now, or else any of the player's.
class PlayScreenHeroHighlightPresenter final : public Presenter {
 public:
  void Prepare() override {
    balances->PlayerResourceUpdated.Add(*this, [this](auto&) {
      if (canGrow && !availability->CanGrow(shown)) Refresh();
    });
    controller->CharacterUpgraded.Add(*this, [this](auto&, auto&) { Refresh(); });
    touch->clicked.Add(*this, [this] {
      stage->Cheer();
      feedbacks->PlayFeedback("bounce");
      Open();
    });
    Refresh();
    if (context->Source == MainMenuLoadingContext::Splash || context->Win) Greet();
  }

 private:
  // The hero cheers when the player starts the game or comes back from a victory.
  Task<> Greet() {
    constexpr float secondsToLook = 0.8f;
    co_await RealSeconds(secondsToLook);
    if (!view || shown.empty()) co_return;
    stage->Cheer();
    feedbacks->PlayFeedback(characters->TryGetCharacter(shown)->shoutFeedback);
  }

  Task<> Open() {
    co_await growing->ShowUpgradeScreenAsync(shown);
    Refresh();
  }

  void Refresh() {
    std::vector<std::shared_ptr<PlayerCharacter>> unlocked = heroes->GetSorted();
    std::erase_if(unlocked, [this](const auto& hero) { return !heroes->HasUnlockedCharacter(hero->Id); });
    view->object->SetActive(!unlocked.empty());
    if (unlocked.empty()) return stage->HideHero();
    canGrow = availability->CanGrow(unlocked.front()->Id);
    pip->SetActive(canGrow);
    if (!canGrow) KeepOrChoose(unlocked);
    Present(*unlocked.front());
  }

  // The hero that is shown already stays; without one, chance picks.
  void KeepOrChoose(std::vector<std::shared_ptr<PlayerCharacter>>& all) const {
    auto hero = std::ranges::find_if(all, [this](auto& hero) { return hero->Id == shown; });
    if (hero == all.end()) hero = all.begin() + Random::ForShow().Range(0, static_cast<int>(all.size()));
    std::swap(*hero, all.front());
  }

  void Present(const PlayerCharacter& hero) {
    shown = hero.Id;
    const CharacterConfiguration& configuration = *characters->TryGetCharacter(hero.Id);
    name->text = configuration.characterName;
    level->text = std::to_string(hero.Level + 1);
    stars->SetStars(hero.ConfirmedStars, upgrades->MaxStars());
    stage->ShowHero(configuration);
  }

  Element<Text> name{"Name"}, level{"Level"};
  Element<StarDisplay> stars{"Stars"};
  Element<SceneObject> pip{"Pip"};
  Needs<CharacterUpgradeScreenRequester> growing;
  Element<Button> touch{"Touch"};
  NeedsRef<MenuStage> stage;
  Needs<IFeedbackController> feedbacks;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterCollection> characters;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<CharacterController> controller;
  Needs<PlayerResourceHandler> balances;
  Needs<MainMenuLoadingContext> context;
  std::string shown;
  bool canGrow = false;
};
PRESENTER(PlayScreenHeroHighlightPresenter)

}  // namespace Talvero::Ottrel::MainMenu
