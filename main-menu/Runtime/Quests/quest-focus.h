// Where a quest can be done: its "Go" leads there. Each part of the game brings the way to its own quests.
#pragma once

#include "game-commons/Runtime/Quests/quest-message-bus.h"

namespace Talvero::Ottrel::MainMenu {

struct IQuestFocusHandler {
  virtual std::vector<QuestType> Types() const = 0;
  virtual void OnFocus(QuestType type) = 0;
  virtual bool IsOpen(QuestType) const { return true; }  // to this player, now
};

class QuestFocusController final : public virtual Service {
 public:
  bool Leads(QuestType type) const;  // some quests have no place of their own, or one that is still locked
  void Focus(QuestType type) const;

 private:
  NeedsAll<IQuestFocusHandler> handlers;
};

struct MainMenuQuestBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
