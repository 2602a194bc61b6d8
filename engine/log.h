// What the game tells its developers. A headless run that logged an error ends with a failure.
#pragma once

#include <fmt/core.h>

#include <functional>
#include <string_view>

namespace Engine::Log {

void Write(int level, std::string_view text);  // 0 info, 1 warning, 2 error

template <class... Args>
void Info(fmt::format_string<Args...> format, Args&&... args) {
  Write(0, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(fmt::format_string<Args...> format, Args&&... args) {
  Write(1, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Error(fmt::format_string<Args...> format, Args&&... args) {
  Write(2, fmt::format(format, std::forward<Args>(args)...));
}

int ErrorCount();

// For those who tell others. Each has one listener, which takes the place of the one before.
void TellErrors(std::function<void(std::string_view text)> listener);  // all that is logged as an error
void TellCaught(std::function<void(std::string_view what)> listener);  // only the exceptions, for a crash reporter

// Logs the exception being handled, with the place it came out of. For catch blocks.
void Caught(std::string_view place);

// Runs a callback of the game; what it throws is logged and the game goes on.
template <class Callback>
void Guarded(std::string_view place, Callback&& callback) {
  try {
    callback();
  } catch (...) {
    Caught(place);
  }
}

}  // namespace Engine::Log
