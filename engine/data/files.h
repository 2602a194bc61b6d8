// Where files lie, and how to write one so that a crash at any moment leaves the old text or the new one, never half.
// For all else there is std::filesystem.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine::Files {

using Path = std::filesystem::path;

const Path& Content();  // everything authored
const Path& Data();     // everything stored on this machine: the player's own data folder, or the one of --data
Path Private();         // within it, what only the game itself should touch: its records
Path Public();          // and the records that the player may copy

void SetData(Path folder);  // an empty one: records are kept in memory alone

// One game at a time plays with what is stored there: fails when another one does already.
void LockData();

std::optional<std::string> Read(const Path& file);    // nothing when there is no such file
void Write(const Path& file, std::string_view text);  // makes the folders it lies in, too

// --- what the player owns and chose, which changes often and must never be lost

// Writes each file once a frame, before that is shown. However the game ends, all files of a frame are there or none.
// What can't be written is tried again in every frame.
void WriteSoon(const Path& file, std::string text);
bool WriteDue();  // for the main loop, and before a service outside the game is told what happened: whether all of it
                  // is stored

// Ends the game when the file is there and can't be read: starting anew would lose what it holds.
std::optional<std::string> ReadStored(const Path& file);

// The same for a text that may be damaged: `read` fails when it makes no sense of it. Then the file is set aside
// ("coins.json" becomes "coins.json.damaged", the next one "coins.json.damaged2") and the copy beside it is read.
// Whether anything was.
bool ReadStored(const Path& file, const std::function<void(std::string_view text)>& read);

// Deletes all that the player owns and chose. What the running game stores from now on is dropped: the next start is
// the first one again. What belongs to others stays, such as the trial store's book.
void DeleteStored();

// --- what the player should know of it

const std::string& WhyNothingIsStored();  // empty: all is

// Files that were damaged, and so were their copies: "coins.json". They are remembered until he was told, however often
// the game ends before that.
std::vector<std::string> LostFiles();
void ForgetLostFiles();

}  // namespace Engine::Files
