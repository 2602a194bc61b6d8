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

void SetData(Path folder);  // an empty one: records are kept in memory alone

// One game at a time plays with what is stored there: fails when another one does already.
void LockData();

std::optional<std::string> Read(const Path& file);    // nothing when there is no such file
void Write(const Path& file, std::string_view text);  // makes the folders it lies in, too

// --- what the player owns and chose, which changes often and must never be lost

// Writes each file once a frame, before that is shown. However the game ends, all files of a frame are there or none.
// What can't be written is tried again in every frame.
void WriteSoon(const Path& file, std::string text);
bool WriteDue();  // for the main loop, and before anybody outside is told what happened: whether all of it is stored

// Ends the game when the file is there and can't be read: starting anew would lose what it holds.
std::optional<std::string> ReadStored(const Path& file);
// A file whose text makes no sense: "coins.json" becomes "coins.json.damaged", the next one "coins.json.damaged2".
void SetAside(const Path& file);

}  // namespace Engine::Files
