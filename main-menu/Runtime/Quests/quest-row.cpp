#include "main-menu/Runtime/Quests/quest-row.h"

#include "game-commons/currency-formatter.h"

namespace Talvero::Ottrel::MainMenu {

void QuestRowPresenter::Prepare() {
  claim->clicked.Add(*this, [this] { Claim(); });
  go->clicked.Add(*this, [this] { popup->GoTo(type); });
}

void QuestRowPresenter::Fill(const QuestContext& quest) {
  type = quest.Type;
  ShowState(*view->object, quest.State);
  go->object->SetActive(focus->CanFocus(type));
  description->text = quest.Description;
  way->fillAmount = static_cast<float>(quest.CurrentProgress) / static_cast<float>(quest.RequiredProgress);
  count->text =
      fmt::format("{}/{}", FormatShortAmount(quest.CurrentProgress), FormatShortAmount(quest.RequiredProgress));
}

}  // namespace Talvero::Ottrel::MainMenu
