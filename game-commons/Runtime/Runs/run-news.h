// News of runs, wherever they begin and end.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Commons::inline Runs {

struct RunStarted {
  const ActiveRun& Run;
  const WorldConfiguration& World;
  std::string Area;     // "main", or the event's id
  std::string Catalog;  // "Main", or how analytics know the event
  int LevelIndex;       // within the catalog: the world, or the event's stage
};
struct RunResumed {  // whenever a stored run is played on
  const ActiveRun& Run;
};
struct RunFinished {
  const ActiveRun& Run;  // still in its last room
  std::string Outcome;   // "win", "lose" or "quit"
};
struct ReviveGained {};  // another life, bought or by a skill

}  // namespace Talvero::Ottrel::Commons::inline Runs
