// For a crash reporter: it hears of everything that went wrong though the game went on.
#pragma once

#include <functional>
#include <string_view>

namespace Engine::Log {

void TellCaught(std::function<void(std::string_view what)> listener);  // in place of the one before

}  // namespace Engine::Log
