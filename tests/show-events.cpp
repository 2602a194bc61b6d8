// Shows what a player's game has told analytics. Fails when an event isn't as those who read the reports know it.
#include "tests/command-line.h"
#include "tests/event-table.h"

int main(int count, char** given) {
  const std::string folder =
      Talvero::ReadArguments(count, given, "(?!--).+", "show-events FOLDER    of the game's data\n").front();
  fmt::print("{}", Talvero::Ottrel::EventReport(folder));
  const std::string unsound = Talvero::Ottrel::UnsoundEvents(folder);
  if (!unsound.empty()) fmt::print(stderr, "{}\n", unsound);
  return unsound.empty() ? 0 : 1;
}
