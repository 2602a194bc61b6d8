// Fingers, the mouse and keys. Elements of the user interface get pointers through their hooks; nothing else should
// need more than a key.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/math.h"

namespace Engine {

enum class PointerChange { Down, Move, Up, Wheel };

// A finger on the screen, or the mouse.
struct Pointer {
  int id = 0;        // the first finger and the mouse are 0; small, and free again after the up
  Vec2 position{0};  // in window pixels from the upper left
  Vec2 start{0};     // where it last went down
  bool pressed = false;
  PointerChange change = PointerChange::Move;
  float wheel = 0;  // turns of the mouse's wheel, away from the player
};

namespace Input {

std::span<const Pointer> Changes();  // what pointers did since the last frame, in that order

bool IsDown(int pointer);
bool Tapped();  // anywhere, since the last frame: who only looks on wants to see what comes next

// Keys by their names: "Space", "Return", "F5", "A".
bool IsHeld(std::string_view key);
bool WasPressed(std::string_view key);  // since the last frame
const std::string& Typed();             // text since the last frame

// --- for what brings input: the window, a recording, a test. It counts in the next frame.

void Point(PointerChange change, Vec2 pixels, int id = 0);
void TurnWheel(float turns);
void Press(std::string_view key);
void Release(std::string_view key);
void Type(std::string_view text);
void ReleaseAll();  // when the window loses them: far from whatever they held, which thereby does nothing

void EndFrame();  // for the main loop: forgets what was new

}  // namespace Input
}  // namespace Engine
