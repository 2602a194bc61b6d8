#include "main-menu/Runtime/Quests/quests-popup.h"

#include "game-commons/Runtime/Quests/achievements.h"
#include "game-commons/Runtime/Quests/login-quests.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

void QuestsPopupPresenter::Prepare() {
  purses->AddRequest(*this, {});
  for (const SceneObject* tab : tabs->Children())
    tab->Get<Toggle>()->changed.Add(*this, [this](bool) { RefreshPips(); });
  const auto isReady = [](const auto& page) { return page->HaveActionableItems(); };
  const auto ready = std::ranges::find_if(pages, isReady);
  tabs->Children()[ready == pages.end() ? 0 : ready - pages.begin()]->Get<Toggle>()->Set(true);
}

// The tab of the open page shows none.
void QuestsPopupPresenter::RefreshPips() {
  for (size_t i = 0; i < pages.size(); ++i)
    tabs->Children()[i]->Child("Pip")->SetActive(pages[i]->HaveActionableItems());
}

void QuestsPopupPresenter::GoTo(QuestType type) {
  Hide();
  focus->Focus(type);
}

PRESENTER(QuestsPopupPresenter, "quests-popup")

// --- the menu's way to it

class QuestsButtonPresenter final : public PipButton {
 public:
  void Prepare() override {
    button->clicked.Add(*this, [this] { Open(); });
    quests->Progress.Add(*this, [this](QuestType, int) { RefreshPip(); });
    PipButton::Prepare();
  }
  bool IsPipActive() const override {
    return timedQuests->AreQuestsActionable() || calendars->AreRewardsClaimable() ||
           achievements->IsAnyAchievementClaimable();
  }

 private:
  Task<> Open() {
    co_await ui->CreateOverlay<QuestsPopupPresenter>()->WaitForCloseAsync();
    RefreshPip();
  }

  Element<Button> button;
  Needs<UiFactory> ui;
  Needs<QuestMessageBus> quests;
  Needs<TimedQuestsController> timedQuests;
  Needs<LoginQuestsController> calendars;
  Needs<AchievementController> achievements;
};
PRESENTER(QuestsButtonPresenter)

}  // namespace Talvero::Ottrel::MainMenu
