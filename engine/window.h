// The window the game is seen in. A headless run has none: it can still draw pictures, and nothing it does reaches the
// desktop of the developer who works there.
#pragma once

#include <string>

#include "engine/math.h"

namespace Engine::Window {

void Show();  // on the desktop; F11 and Alt+Enter switch to the full screen and back
bool IsShown();
bool IsPaused();  // put away: it is only drawn, and only when the desktop asks for it

Vec2 Size();  // in pixels
void SetSize(Vec2 pixels);

void SetFrameRate(int framesPerSecond);  // about as many as this are shown, evenly
void SetRefreshRate(float hertz);        // of the screen itself, while the game fills it; 0: as the desktop has it

void StartDrawing();     // before anything is asked of the graphics library; costs time only once
void Present();          // what was drawn is seen now
bool HasGraphicsCard();  // or the processor draws: in virtual machines, and where drivers are missing

void TakeEvents();  // hands what happened since the last frame to Input and Application; waits while the game is paused

void TellProblem(const std::string& problem);  // in a box of the desktop's own, once the game can't go on

void OpenUrl(const std::string& url);    // a page or a letter ("mailto:"); only when the player clicked for it
void CopyText(const std::string& text);  // to the clipboard

}  // namespace Engine::Window
