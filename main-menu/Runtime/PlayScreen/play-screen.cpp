// The menu's first screen: the player's world, and the way into it.
#include "game-commons/Runtime/Worlds/room-list.h"
#include "main-menu/Runtime/PlayScreen/food-view.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/PlayScreen/menu-stage.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "main-menu/Runtime/PlayScreen/play-screen-initializer.h"
#include "main-menu/Runtime/paid-starter.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Settings/settings-popup.h"

namespace Talvero::Ottrel::MainMenu {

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

class PlayScreenView : public Component {
 public:
  std::vector<ResourceName> visibleResources;  // the purses that hang above it
  DESCRIBE(PlayScreenView, (Component), visibleResources)
};
REGISTER(PlayScreenView)

class PlayScreenPresenter final : public Presenter {
 public:
  void Prepare() override {
    initializer->InitializePlayScreen(*view->object);
    days->OnDayStarted().Add(*this, [this](DateTime) { initializer->InitializePlayScreen(*view->object); });
    play->clicked.Add(*this, [this] { runs->PlayRunAsync(); });
    settings->clicked.Add(*this, [this] { ui->CreateOverlay<SettingsPopupPresenter>(); });
    music->PlayMusic(Feedback::MusicType::Menu);
    ShowWorld();
  }
  Task<> Show() override {
    purses->AddRequest(*this, {look->visibleResources.begin(), look->visibleResources.end()});
    introFlows->RunAsync();  // what they open lies above the purses
    return Presenter::Show();
  }

 private:
  void ShowWorld() {
    const int index = progress->GetCurrentWorldIndex();
    const std::shared_ptr<WorldConfiguration> world = worlds->GetWorld(index).Get();
    const int room = std::min(progress->GetRoomInWorld(), world->RoomCount() - 1);
    const int shown = RoomConfigurationProvider::GetRoomVisualIndex(*world, room);
    title->text = world->displayName;
    number->text = fmt::format("{}.", index + 1);
    const int all = world->VisualRoomCount();
    const bool isAllWon = index == worlds->WorldCount() - 1 && features->HasSeenFtue("all_worlds_won");
    rooms->text = isAllWon    ? "All worlds won!"
                  : shown > 0 ? fmt::format("Best: room {} of {}", shown, all)
                              : fmt::format("{} rooms", all);
    way->fillAmount = isAllWon ? 1 : static_cast<float>(shown) / static_cast<float>(all);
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

  Element<PlayScreenView> look;
  Element<Button> play{"Play"}, settings{"Settings"};
  Element<Text> title{"World/Title"}, number{"World/Number"}, rooms{"World/Way/Label"};
  Element<Image> way{"World/Way/Fill"}, mechanic{"World/Mechanic"};
  Element<PlayScreenFoodView> food{"World/Food"};
  NeedsRef<MenuStage> stage;
  Needs<IGameProgressController> progress;
  Needs<FeatureAccessTracker> features;
  Needs<WorldProvider> worlds;
  Needs<PaidStarter> runs;
  Needs<DynamicResourceWidgets> purses;
  Needs<IntroFlows> introFlows;
  Needs<UiFactory> ui;
  Needs<Feedback::IMusicManager> music;
  Needs<PlayScreenInitializer> initializer;
  Needs<DailyTimerService> days;  // one may begin while the menu is open
};
PRESENTER(PlayScreenPresenter)

}  // namespace Talvero::Ottrel::MainMenu
