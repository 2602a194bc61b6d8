// Where a quest can be done: its "Go" leads there. Each part of the game brings the way to its own quests.
#pragma once

#include "game-commons/Runtime/Quests/quest-message-bus.h"

namespace Talvero::Ottrel::MainMenu {

struct IQuestFocusHandler {
  virtual std::vector<QuestType> Types() const = 0;
  virtual void OnFocus(QuestType type) = 0;
};

class QuestFocusController final : public virtual Service {
 public:
  void Focus(QuestType type) const;  // does nothing for quests that have no place of their own

 private:
  NeedsAll<IQuestFocusHandler> handlers;
};

struct MainMenuQuestBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
