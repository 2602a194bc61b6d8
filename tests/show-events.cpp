// Shows what a player's game has told analytics: "show-events FOLDER", with the game's data folder. Fails when an event
// isn't as those who read the reports know it.
#include "tests/event-table.h"

int main(int argumentCount, char** arguments) {
  if (argumentCount != 2) {
    fmt::print(stderr, "show-events FOLDER\n");
    return 2;
  }
  fmt::print("{}", Talvero::Ottrel::EventReport(arguments[1]));
  const std::string unsound = Talvero::Ottrel::UnsoundEvents(arguments[1]);
  if (!unsound.empty()) fmt::print(stderr, "{}\n", unsound);
  return unsound.empty() ? 0 : 1;
}
