// Where files lie, and how to write one so that a crash at any moment leaves the old text or the new one, never half.
// For all else there is std::filesystem.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine::Files {

using Path = std::filesystem::path;

const Path& Content();  // everything authored
const Path& Data();     // everything stored on this machine: the player's own data folder, or the one of --data
Path Private();         // within it, what only the game itself should touch: its records

void SetData(Path folder);

std::optional<std::string> Read(const Path& file);    // nothing when there is no such file
void Write(const Path& file, std::string_view text);  // makes the folders it lies in, too
void SetAside(const Path& file);                      // a damaged file: "coins.json" becomes "coins.json.damaged"

}  // namespace Engine::Files
