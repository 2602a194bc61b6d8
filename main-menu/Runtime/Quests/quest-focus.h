// Where a quest can be done: its "Go" leads there. Each part of the game brings the way to its own quests.
#pragma once

#include "game-commons/Runtime/Quests/quest-message-bus.h"

namespace Talvero::Ottrel::MainMenu {

struct IQuestFocusHandler {
  virtual std::vector<QuestType> Types() const = 0;
  virtual bool IsOpen(QuestType) const { return true; }  // to this player, now
  virtual void OnFocus(QuestType type) = 0;
};

class QuestFocusController final : public virtual Service {
 public:
  bool CanFocus(QuestType type) const { return Find(type) != nullptr; }
  void Focus(QuestType type) const;  // does nothing when it can't

 private:
  IQuestFocusHandler* Find(QuestType type) const;  // nullptr for what is done in any run, or is still locked

  NeedsAll<IQuestFocusHandler> handlers;
};

struct MainMenuQuestBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
