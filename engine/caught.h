// What went wrong though the game went on, for those who tell others.
#pragma once

#include <functional>
#include <string_view>

namespace Engine::Log {

// Each has one listener, which takes the place of the one before.
void TellCaught(std::function<void(std::string_view what)> listener);  // every exception: for a crash reporter
void TellErrors(std::function<void(std::string_view text)> listener);  // those, and all else that is logged as an error

}  // namespace Engine::Log
