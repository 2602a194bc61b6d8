// What a room brings for quests. It counts once the room is decided, and is stored together with the run: if the game
// ends before that, the player plays another room in its place, and nothing counts twice.
#pragma once

#include <map>

#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Gameplay {

class RoomQuests final : public virtual Service, public IDisposable {
 public:
  void SendProgress(Commons::QuestType type, int progress) { collected[type] += progress; }
  void Count();
  void Dispose() override;

 private:
  Needs<Commons::QuestMessageBus> quests;
  Needs<Commons::ActiveRun> run;
  Needs<Commons::IActiveRunRepository> runs;
  std::map<Commons::QuestType, int> collected;
};

}  // namespace Talvero::Ottrel::Gameplay
