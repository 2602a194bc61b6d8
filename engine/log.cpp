#include "engine/log.h"

#include <cstdio>

namespace Engine::Log {

static int errors = 0;

void Write(int level, std::string_view text) {
  static constexpr std::string_view labels[] = {"", "warning: ", "error: "};
  fmt::print(stderr, "{}{}\n", labels[level], text);
  if (level == 2) ++errors;
}

int ErrorCount() { return errors; }

void Caught(std::string_view place) {
  try {
    throw;
  } catch (const std::exception& exception) {
    Error("{}: {}", place, exception.what());
  } catch (...) {
    Error("{}: something was thrown that is no exception", place);
  }
}

}  // namespace Engine::Log
