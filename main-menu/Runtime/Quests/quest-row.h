// A row with something to be done: how far it is, and the buttons that claim it or lead to where it is done.
#pragma once

#include "game-commons/Runtime/Quests/quest-controller-base.h"
#include "main-menu/Runtime/Quests/quests-popup.h"

namespace Talvero::Ottrel::MainMenu {

class QuestRowPresenter : public Presenter {
 public:
  void Prepare() override;

 protected:
  void Fill(const QuestContext& quest);
  virtual void Claim() = 0;

 private:
  Element<Button> claim{"Claim"}, go{"Go"};
  Element<Text> description{"Description"}, count{"Way/Label"};
  Element<Image> way{"Way/Fill"};
  Lazy<QuestsPopupPresenter> popup;
  Needs<QuestFocusController> focus;
  QuestType type{};
};

// What can be claimed comes first, then what is nearly done, and at last what is done.
template <class TQuest>
std::vector<TQuest> Sorted(std::vector<TQuest> quests) {
  const auto placeOf = [](const QuestContext& quest) {
    if (quest.State == QuestState::Claimable) return 0.f;
    if (quest.State == QuestState::Claimed) return 1000.f;
    return 2 - static_cast<float>(quest.CurrentProgress) / static_cast<float>(quest.RequiredProgress);
  };
  std::ranges::stable_sort(quests, [&](auto& a, auto& b) { return placeOf(a) < placeOf(b); });
  return quests;
}

}  // namespace Talvero::Ottrel::MainMenu
