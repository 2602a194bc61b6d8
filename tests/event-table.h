// All events of analytics with their parameters in order, as those who read the reports know them.
#pragma once

#include <string>

#include "commons/talvero.h"
#include "engine/data/files.h"

namespace Talvero::Ottrel {

// What is wrong with the events that a game has written into its data folder, one line each; nothing: they are sound.
std::string UnsoundEvents(const Files::Path& folder);

// Every event there is with what the game has told last, or why it can't be seen by somebody who only plays.
std::string EventReport(const Files::Path& folder);

}  // namespace Talvero::Ottrel
