#include "main-menu/Runtime/Characters/character-status.h"

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/Characters/character-page.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"

namespace Talvero::Ottrel::MainMenu {

struct CharacterSelectionContext {
  std::vector<std::string> Characters;  // their ids
  int SelectionIndex = 0;
};

// Its pages are turned by fingers, or by the arrows beside a hero's name.
class CharacterStatusScreenPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {resources->goldResourceId});
    previous->clicked.Add(*this, [this] { Turn(-1); });
    next->clicked.Add(*this, [this] { Turn(1); });
    home->clicked.Add(*this, [this] { Hide(); });
    back->clicked.Add(*this, [this] { ui->CreateOverlay<CharacterCollectionScreenPresenter>(); });
    for (const std::string& id : context->Characters) {
      pages.push_back(ui->Create<CharacterStatusPresenter>(&*all, CharacterStatusContext{id}));
      pages.back()->Celebrating.Add(*this, [this](bool on) {
        isCelebrating = on;
        scroll->interactable = !on;
      });
    }
  }

  // Pages have their places once they are on the screen.
  Task<> Show() override {
    const Task<> shown = view->Show();
    scroll->JumpToPage(context->SelectionIndex);
    Tick();
    return shown;
  }

  // While one page makes room for the next, both are seen.
  void Tick() override {
    const float place = scroll->Normalized().x * static_cast<float>(pages.size() - 1);
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetSeen(std::abs(static_cast<float>(i) - place) < 0.99f);
    const int nearest = RoundToInt(place);
    const bool rests = std::abs(static_cast<float>(nearest) - place) < 0.01f;
    turning->SetActive(rests && !isCelebrating);
    if (rests && nearest != index) RestOn(nearest);
  }

  // What was still on its way counts in the menu.
  void OnClosed() override {
    for (const auto stat : {StatIds::ATTACK_POWER, StatIds::MAX_HEALTH}) widgets->Refresh(stat);
  }

 private:
  void Turn(int step) {
    if (!scroll->InTransition()) scroll->ScrollToPage(index + step);
  }
  void RestOn(int page) {
    index = page;
    previous->object->SetActive(index > 0);
    next->object->SetActive(index + 1 < static_cast<int>(pages.size()));
    news->Tell(ScreenPresented{fmt::format("hero_{}_screen", HeroAnalyticsName(context->Characters.at(index)))});
  }

  const Needs<CharacterSelectionContext> context;
  int index = -1;  // of the page that it rests on
  bool isCelebrating = false;
  std::vector<std::shared_ptr<CharacterStatusPresenter>> pages;

  Element<ScrollView> scroll{"Pages"};
  Element<SceneObject> all{"Pages/All"}, turning{"Turning"};
  Element<Button> previous{"Previous"}, next{"Next"}, home{"Home"}, back{"Back"};
  Needs<UiFactory> ui;
  Needs<News> news;
  Needs<DynamicResourceWidgets> purses;
  Needs<StatWidgetHandler> widgets;
  Needs<ResourceSettings> resources;
};
PRESENTER(CharacterStatusScreenPresenter, "hero-status", ScreenPresented{"hero_upgrades"})

Task<> CharacterUpgradeScreenRequester::ShowUpgradeScreenAsync(std::string characterId) {
  CharacterSelectionContext selection;
  for (const auto& hero : heroes->GetSorted()) {
    if (hero->Id == characterId) selection.SelectionIndex = static_cast<int>(selection.Characters.size());
    selection.Characters.push_back(hero->Id);
  }
  return ui->CreateOverlay<CharacterStatusScreenPresenter>(selection)->WaitForCloseAsync();
}

}  // namespace Talvero::Ottrel::MainMenu
