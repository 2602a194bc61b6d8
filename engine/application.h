// The game as a program: how it starts, what a frame does, and how it ends.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/event.h"

namespace Engine::Application {

// Runs the game with the arguments of its program until it quits. Gives the program's exit status.
int Run(int argumentCount, const char* const* arguments, std::string_view firstScene);
void Quit();                     // after this frame
void Quit(std::string problem);  // the same, as a failure that tells why

// The window was minimised or lost the focus, and came back: what happens to a game on a phone that is put away.
extern Event<> paused, resumed, quitting;
void PutAway(bool away);  // for the window: raises the first or the second, and nothing is left to store meanwhile

std::string_view Version();  // "1.5.0"
int VersionCode();           // the same as a number that grows with every version: 10500
constexpr std::string_view Identifier = "drenwick";
constexpr std::string_view Icon = "notifications/ruzadu_raza.svg";  // in the content; also of reminders
int MemoryMegabytes();

constexpr std::array<std::string_view, 2> QualityLevels{"Low", "High"};
int Quality();  // an index into them
void SetQuality(int level);

void TakePicture(std::string file);  // a PNG of this frame as the player sees it

// --- for tests and benchmarks, which turn the game by hand

void StartHeadless();                   // no window, no sound device; the same clocks and the same chance every time
void Frame(double seconds = 1 / 60.0);  // one turn of the game; drawn only when it has a window or for a picture
void Close();                           // nothing of the game is left

}  // namespace Engine::Application
