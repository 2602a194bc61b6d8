// The menu's first screen: the player's world, a hero, and the ways to everything else.
#include "engine/random.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "game-commons/Runtime/Worlds/room-list.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/PlayScreen/food-view.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/PlayScreen/menu-stage.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "main-menu/Runtime/PlayScreen/play-screen-initializer.h"
#include "main-menu/Runtime/paid-starter.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Settings/settings-popup.h"

namespace Talvero::Ottrel::MainMenu {

// --- buttons

class PlayRunButtonPresenter final : public Presenter {
 public:
  void Prepare() override {
    cost->text = std::to_string(settings->runEnergyCost);
    pips->changed.Add(*this, [this] { Refresh(); });
    Refresh();
  }

 private:
  void Refresh() { pip->SetActive(!pips->HasVisiblePip()); }

  Element<Text> cost{"Cost"};
  Element<SceneObject> pip{"Pip"};
  Needs<GameplaySettings> settings;
  Needs<PipButtonsHandler> pips;
};
PRESENTER(PlayRunButtonPresenter)

// Opens a screen with packs, and tells when there is a key for one; the heroes' also when one of them can grow.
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
    return PacksButton::IsPipActive() || std::any_of(all.begin(), all.end(), [this](const auto& hero) {
             return heroes->HasUnlockedCharacter(hero->id) && availability->CanGrow(hero->id);
           });
  }

 private:
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterUpgradeAvailability> availability;
};
PRESENTER(HeroesButtonPresenter)

// --- the hero

// Someone who can grow now, or else any of the player's heroes.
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
  // Whoever comes to play, or home from a victory, is expected.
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

  // Who stands there already stays.
  void KeepOrChoose(std::vector<std::shared_ptr<PlayerCharacter>>& all) const {
    auto hero = std::find_if(all.begin(), all.end(), [this](auto& hero) { return hero->Id == shown; });
    if (hero == all.end()) hero = all.begin() + Random::ForShow().Range(0, static_cast<int>(all.size()));
    std::swap(*hero, all.front());
  }

  void Present(const PlayerCharacter& hero) {
    shown = hero.Id;
    const CharacterConfiguration& configuration = *characters->TryGetCharacter(hero.Id);
    name->text = configuration.characterName;
    level->text = fmt::format("Level {}", hero.Level + 1);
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

// --- the screen

class PlayScreenPresenter final : public Presenter {
 public:
  void Prepare() override {
    initializer->InitializePlayScreen(*view->object);
    days->OnDayStarted().Add(*this, [this](DateTime) { initializer->InitializePlayScreen(*view->object); });
    play->clicked.Add(*this, [this] { runs->PlayRunAsync(); });
    settings->clicked.Add(*this, [this] { ui->CreateOverlay<SettingsPopupPresenter>(); });
    BeginMusic();
    purses->AddRequest(*this, {resources->energyResourceId, resources->goldResourceId, resources->gemsResourceId});
    introFlows->RunAsync();
    ShowWorld();
  }

 private:
  // A lost run ends in silence. Who plays on at once hears the next world's tune, not the first notes of the menu's.
  Task<> BeginMusic() {
    constexpr float Silence = 2.5f;  // seconds
    if (context->Source != MainMenuLoadingContext::Splash && !context->Win) {
      music->PlayMusic(Feedback::MusicType::None);
      co_await RealSeconds(Silence);
      co_await Until([this] { return !view || !runs->IsStarting(); });
    }
    if (view) music->PlayMusic(Feedback::MusicType::Menu);
  }

  void ShowWorld() {
    const int index = progress->GetCurrentWorldIndex();
    const std::shared_ptr<WorldConfiguration> world = worlds->GetWorld(index).Get();
    const int room = std::min(progress->GetRoomInWorld(), world->RoomCount() - 1);
    const int shown = RoomConfigurationProvider::GetRoomVisualIndex(*world, room);
    title->text = world->displayName;
    number->text = fmt::format("{}.", index + 1);
    const int all = world->VisualRoomCount();
    rooms->text = shown > 0 ? fmt::format("Best: room {} of {}", shown, all) : fmt::format("{} rooms", all);
    way->fillAmount = static_cast<float>(shown) / static_cast<float>(all);
    if (world->mainMenuMechanicGraphic) mechanic->sprite = world->mainMenuMechanicGraphic.Get();
    stage->ShowWorld(*world);
    ServeFood(way->fillAmount);
  }

  // As much of it as of the world is won. It is all there before the last room.
  Task<> ServeFood(float share) {
    const int count = static_cast<int>(std::ceil(share * static_cast<float>(food->TopLayer())));
    co_await food->PlayDrop(count);
    if (food && count == food->TopLayer()) food->PlayFinished();
  }

  Element<Button> play{"Play"}, settings{"Settings"};
  Element<Text> title{"World/Title"}, number{"World/Number"}, rooms{"World/Way/Label"};
  Element<Image> way{"World/Way/Fill"}, mechanic{"World/Mechanic"};
  Element<PlayScreenFoodView> food{"World/Food"};
  NeedsRef<MenuStage> stage;
  Needs<IGameProgressController> progress;
  Needs<WorldProvider> worlds;
  Needs<PaidStarter> runs;
  Needs<DynamicResourceWidgets> purses;
  Needs<ResourceSettings> resources;
  Needs<IntroFlows> introFlows;
  Needs<UiFactory> ui;
  Needs<Feedback::IMusicManager> music;
  Needs<MainMenuLoadingContext> context;
  Needs<PlayScreenInitializer> initializer;
  Needs<DailyTimerService> days;  // one may begin while the menu is open
};
PRESENTER(PlayScreenPresenter)

}  // namespace Talvero::Ottrel::MainMenu
