#include "engine/log.h"

#include <cstdio>

namespace Engine::Log {

static int errors = 0;
static std::function<void(std::string_view)> caughtListener, errorListener;
void TellCaught(std::function<void(std::string_view what)> listener) { caughtListener = std::move(listener); }
void TellErrors(std::function<void(std::string_view text)> listener) { errorListener = std::move(listener); }

void Write(int level, std::string_view text) {
  static constexpr std::string_view labels[] = {"", "warning: ", "error: "};
  fmt::print(stderr, "{}{}\n", labels[level], text);
  if (level != 2) return;
  ++errors;
  if (errorListener) errorListener(text);
}

int ErrorCount() { return errors; }

static void Tell(std::string_view place, std::string_view what) {
  const std::string text = fmt::format("{}: {}", place, what);
  Write(2, text);
  if (caughtListener) caughtListener(text);
}

void Caught(std::string_view place) {
  try {
    throw;
  } catch (const std::exception& exception) {
    Tell(place, exception.what());
  } catch (...) {
    Tell(place, "something was thrown that is no exception");
  }
}

}  // namespace Engine::Log
